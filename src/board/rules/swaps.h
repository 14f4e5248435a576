#pragma once

#include <memory>
#include <string>
#include <vector>

#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"
#include "board/solvers/pattern_matcher.h"

namespace Velmora::Grid {

// The player's moves: which there are, what they would match, and which one was made.
// Looking ahead works on a copy of the board, so that whoever shows the current step is not disturbed.
namespace GridRuleUtils {

using Movements = std::vector<std::shared_ptr<EntityMovementData>>;

// The swaps that make a match, each as the movement of its first entity. The same swap may come several times.
Movements GetValidSwapActions(const GridResolver& resolver, int maxActionsToCapture);
Movements GetValidSwapActionsForSubset(const GridResolver& resolver, const GridEntityList& entities,
                                       int maxActionsToCapture);
bool AnyValidSwappables(const GridResolver& resolver);
bool AreAnyValidMovesAvailableWithGridResolver(const GridResolver& resolver);

// Whether the moves make a match that one of the moved entities is part of.
bool WillMoveActionsCreateMatch(const GridResolver& resolver, const Movements& moves);
// All matches on the board after the moves.
std::vector<MatchData> GetMatchesCreatedByMoveAction(const GridResolver& resolver, const Movements& moves);

bool CanSwapEntities(const GridEntity& a, const GridEntity& b, const GridResolver& resolver);

// The entity's colour; none without one.
std::optional<SharedText> TryGetMatchCategoryForEntity(const GridEntity* entity, const GridResolver& resolver);
// In the order in which the board met them.
std::vector<SharedText> GetDistinctMatchCategories(const GridResolver& resolver);
// The most numerous first.
std::vector<SharedText> GetOrderedMatchCategoriesByFrequency(const GridResolver& resolver);

// The swap that the player made, as the board was before it. B is none for a move into a free cell.
struct SwappedEntities {
    const GridEntity* a = nullptr;
    const GridEntity* b = nullptr;
    CoordinateOffset offset;  // of a's move
    GridIndex target;         // b's origin, or the free cell
};
bool TryRetrieveSwappedEntities(GridResolver& resolver, GridEntityRuleID ruleID, SwappedEntities& swapped);
bool DidSwapWithDragAction(GridResolver& resolver, GridEntityRuleID ruleID, SwappedEntities& swapped);
// Keeps only the last tapped entity when the last two don't make a swap.
bool DidSwapSelectedEntities(GridResolver& resolver, SwappedEntities& swapped);
// Whether nothing stands in the target cell or on the way there.
bool IsSwapFree(const GridResolver& resolver, const SwappedEntities& swapped);
// The colour that decides for a special token that was swapped: that of the first of the two that has one.
std::optional<SharedText> FindSwappedWithMatchCategory(GridResolver& resolver, const GridEntity& self);

bool IsAdjacent(const GridEntity& a, const GridEntity& b, const IGridLayout& layout);
// Self's cells next to the other.
std::vector<GridIndex> GetAdjacentIndices(const GridEntity& self, const GridEntity& other, const IGridLayout& layout);
// Moves the entities on the map as the movements say; the entities themselves stay.
void UpdateGridIndicesAfterMovement(MappedGridEntities& mappedEntities, const Movements& movements);

// Special tokens that can be set off by a double tap.
bool AnyValidActivatables(const GridResolver& resolver);
GridEntityList GetActivatableEntities(const GridResolver& resolver);
bool CanActivatableEntityBeActivated(const GridEntity& entity, const GridResolver& resolver);
bool CanGridEntityBeDoubleTapped(const GridEntity& entity, const GridResolver& resolver);

// Lets the boost act on the entity; the player's move tells whether it did.
void TryInvokeBoostAction(const std::string& boostIdentifier, const GridEntity& self, GridResolver& resolver);
void RemoveInGameSwapBoostSelection(GridResolver& resolver);

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
