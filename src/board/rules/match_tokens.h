#pragma once

#include <cstdint>
#include <string_view>

#include "board/resolution/grid_resolver.h"

namespace Velmora::MatchThree {

namespace MatchTokenUtils {
// Whether the game has tokens of this colour.
bool IsKnownTokenColour(std::string_view colour);
}  // namespace MatchTokenUtils

// Chargers fill up with every hit and go off when they are full.
namespace MatchChargerUtils {
Grid::GridEntityList GetAllFullChargers(Grid::GridResolver& resolver);
// The same, and they are empty afterwards.
Grid::GridEntityList GetAndConsumeAllFullChargers(Grid::GridResolver& resolver);
}  // namespace MatchChargerUtils

// A creator is a charger that turns tokens of other colours into tokens of its own.
namespace MatchTokenCreatorUtils {

// Up to so many tokens that may be turned, chosen at random.
Grid::GridEntityList GetReplaceTargetsForCreator(Grid::GridResolver& resolver, Grid::SharedText ignoreMatchCategory,
                                                 std::int32_t numberToCreate);
void AddTransformItemsActionToCurrentResolutionStage(Grid::GridResolver& resolver,
                                                     const Grid::GridEntity& entityToConvert,
                                                     Grid::SharedText templateID, Grid::SharedText matchCategoryColour);
// Begins to charge from 0 again.
void GenerateResolutionActionResettingCharge(Grid::GridResolver& resolver, const Grid::GridEntity& creator,
                                             Grid::SharedText matchCategoryColour,
                                             Grid::SharedText createdEntityTemplateID, std::int32_t maxCharge,
                                             bool chargeRequiresMatchOfMyColour);

}  // namespace MatchTokenCreatorUtils

}  // namespace Velmora::MatchThree
