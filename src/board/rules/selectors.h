#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

// Further inputs of a selector, by name.
class SelectorParams : public engine::OrderedMap<std::string, std::string> {};

enum class FilterType : std::int32_t {
    ExcludeWhenInSameIndicesOf,
    ExcludeWhenInSameIndicesOfRule,
    ExcludeWhenInSameIndicesOfRuleOrTemplateID,
    ExcludeInAreaPatternOf,
    MatchTemplateID,
};
DESCRIBE_ENUM(FilterType, ExcludeWhenInSameIndicesOf, ExcludeWhenInSameIndicesOfRule,
              ExcludeWhenInSameIndicesOfRuleOrTemplateID, ExcludeInAreaPatternOf, MatchTemplateID)

// Thins out what a selector found. The values are template ids, names of rules, or the name of an area pattern.
struct FilterData {
    FilterType type{};
    std::vector<std::string> values;

    DESCRIBE(FilterData, (), type, values)
};

// How a rule action says on whom or where it acts: the name of a selector and what completes it.
struct Selection {
    std::string_view selector;
    const SelectorParams* params = nullptr;
    const FilterData* filter = nullptr;
};

using EntitiesWithIndices = std::vector<GridEntityWithIndex>;

// Rule actions name their targets by selectors: texts such as "Self" or "Intersecting", seen from the entity whose rule
// runs. Everything found is in an order that is part of how boards resolve.
//
// These find entities. Where cells are asked for, they give the cells of those:
//   Self                            the entity itself
//   All                             everything on the board
//   AllButSelf                      everything else
//   AllMatchingTemplateID           all of self's template, self too
//   AllMatchingParamTemplateID      all of the template that the parameter "templateID" names
//   Intersecting                    what shares a cell with self
//   IntersectsRule                  the same, if it has the "rule" of the parameters
//   MatchCategory                   the colour that self was swapped with, or else the most frequent one
//   MatchCategoryOnlyWCages         the same, but only those in cages
//   MatchCategoryAndMostNumerous    that colour and the next most frequent one
//   LowestGroupIDAndOrderWithHealthMatchingParamTemplateID
//                                   the next piece of a group ("templateID") that nothing of "sourceTemplateID" has hit
//   FindRandomObjective             something that brings a goal nearer when it is hit, or else anything
//   SelfBlockedDirectionalDamage    self, if it has stopped a blast that went in this "direction"
// These find cells:
//   FindDamagedCellsIntersectingWithSelf     cells of self that were hit
//   FindRemovedEntitiesIntersectingWithSelf  cells of self from which something goes
//   FindAdjacentMatchedCells                 cells next to self that were matched
//   FindAdjacentDamagedCells                 cells next to self that were hit
//   IntersectingAdjacentToMatch              cells of self that lie next to a match
//   IntersectingAdjacentToDamage             cells of self that lie next to a hit
//   FindDamagedCellsToSpread                 cells that self grows over, since a match or blast reached both
//   FindReplacedEntitiesToSpread             the same, since something there was changed into something else
// And these stand alone, each for the actions that ask for it:
//   FindPlayerMovedEntitiesToSpread          what the player's move has taken off self (SpreadWithMove)
//   RemovedEntity                            self's own removal, which others follow (RemoveEntities)
namespace GridRuleUtils {

inline constexpr const char* k_ruleStringParam = "rule";
inline constexpr const char* k_directionStringParam = "direction";
inline constexpr const char* k_templateStringParam = "templateID";
inline constexpr const char* k_sourceTemplateStringParam = "sourceTemplateID";

// False when there is no such selector or it has nothing to go by; then the result is empty.
bool TryGetGridEntityListFromSelector(GridResolver& resolver, const Selection& selection, const GridEntity& self,
                                      EntitiesWithIndices& result);
// The same for cells. Selectors of entities give the cells of those.
bool TryGetGridIndexListFromSelector(GridResolver& resolver, const Selection& selection, const GridEntity& self,
                                     std::vector<GridIndex>& result);
// Movements of the step before; false when there is none.
bool TryGetMovementDataFromSelector(const GridResolver& resolver, std::string_view selector, const GridEntity& self,
                                    std::vector<std::shared_ptr<EntityMovementData>>& result);
// The removal that "RemovedEntity" names: self's own.
bool TryGetSourceIndex(std::string_view selector, const GridResolver& resolver, const GridEntity& self,
                       GridEntityWithIndex& result);

// What the player's move itself moved; false without a move that succeeded.
bool TryGetPlayerInputMovementData(const GridResolver& resolver,
                                   std::vector<std::shared_ptr<EntityMovementData>>& movementData);
bool WasMovedByPlayerOrCombined(const EntityMovementData& movement);

// Those of a colour that can be targets, with their origins, appended to the result.
void FindAllTargetableEntitiesByMatchCategory(const GridRuleContainer& ruleContainer,
                                              const GridEntityModel& entityModel, SharedText matchCategory,
                                              EntitiesWithIndices& result);
void FindAllTargetableEntitiesByMatchCategoryWCages(const GridRuleContainer& ruleContainer,
                                                    const GridEntityModel& entityModel, SharedText matchCategory,
                                                    EntitiesWithIndices& result);
// The others that share a cell with self.
GridEntityList FindIntersectingEntities(const GridEntity& self, const GridEntityModel& entityModel);

// The first in the cell's order, or none. Things that stand between cells, such as walls, are passed over if asked for.
const GridEntity* GetFirstGridEntityAtIndexWithRule(const GridEntityModel& entityModel,
                                                    const IGridRuleContainer& ruleContainer, GridIndex index,
                                                    GridEntityRuleID ruleID,
                                                    bool excludingEntitiesBetweenIndices = true);
inline const GridEntity* GetFirstGridEntityAtOrBetweenIndexWithRule(const GridEntityModel& entityModel,
                                                                    const IGridRuleContainer& ruleContainer,
                                                                    GridIndex index, GridEntityRuleID ruleID) {
    return GetFirstGridEntityAtIndexWithRule(entityModel, ruleContainer, index, ruleID, false);
}
bool EntityWithTemplateIDExistsAtGridIndex(const GridResolver& resolver, SharedText templateID, GridIndex index);
// The test that actions make on cells: "NotCaged", or none for any cell.
bool IndexMeetsPredicate(GridIndex index, const GridResolver& resolver, const std::optional<std::string>& predicate);

// In the order in which the values were set.
template <class T>
GridEntityList GetAllEntitiesWithProperty(const GridEntityModel& entityModel, const PropertyTracker<T>* tracker,
                                          const T& value) {
    GridEntityList entities;
    if (!tracker) return entities;
    for (const auto& [id, entry] : tracker->Entries()) {
        if (entry != value) continue;
        if (const GridEntity* entity = entityModel.Get(id)) entities.push_back(entity);
    }
    return entities;
}

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
