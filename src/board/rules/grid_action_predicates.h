#pragma once

#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_entity_library.h"
#include "board/rules/transform_behavior.h"

namespace Velmora::Grid {

// The test behind a predicate's name in the rule library.
GridActionRulePredicate FindRulePredicate(GridEntityRulePredicateType type);

}  // namespace Velmora::Grid

// Tests that the rules themselves don't name.
namespace Velmora::MatchThree::GridActionPredicates {

// Something at the entity's origin keeps matches there from reaching their neighbours.
bool IsAdjacentRuleBlocked(const Grid::GridEntity& entity, const Grid::GridResolver& resolver);
// Whether a random transform may choose this for the target.
bool IsValidOption(const TransformRandomOption& option, const Grid::GridResolver& resolver,
                   const Grid::GridEntity& target);

}  // namespace Velmora::MatchThree::GridActionPredicates
