/*
 * Chooses a move by giving points to what the board offers. PlayMove has ValueOf rate each swap
 * that it doesn't overlook; ValueOf adds up ValueOfCell over the matched cells and their
 * neighbours, and IsWanted ties those points to the goals. The best swap then competes with a
 * fixed value for setting off a bomb. Rating only reads the resolver, and the game changes through
 * the one DoubleTap or Swap at the end.
 */
#include "attentive_hand.h"

#include <unordered_set>

#include "board/rules/objective_lookups.h"
#include "board/rules/swaps.h"

namespace Velmora::Grid {

void AttentiveHand::PlayMove() {
    constexpr int k_overlooked = 4;  // one move of so many
    constexpr int k_valueOfBomb = 9;
    const GridResolver& resolver = m_game.Resolver();
    const auto swaps = GridRuleUtils::GetValidSwapActions(resolver, 1000);
    // Points into swaps, which has to live until the move is played.
    const EntityMovementData* best = nullptr;
    int bestValue = 0;
    for (const auto& swap : swaps) {
        if (m_random.Next(k_overlooked) == 0) continue;
        const int value = ValueOf(*swap);
        // The first swap seen is taken whatever its value, since values can be below 0. Among
        // equals the earlier one stays.
        if (!best || value > bestValue) {
            best = swap.get();
            bestValue = value;
        }
    }
    const GridEntityList bombs = GridRuleUtils::GetActivatableEntities(resolver);
    // A row of four with one wanted piece is worth 4 + 2 = 6, so a bomb goes first; a row of five
    // with one is worth 8 + 2 = 10 and is played instead.
    if (!bombs.empty() && (!best || bestValue < k_valueOfBomb)) {
        m_game.DoubleTap(bombs[static_cast<std::size_t>(m_random.Next(static_cast<int>(bombs.size())))]->Origin());
        return;
    }
    // Every swap may have been overlooked. The first is played then, so that a turn passes without
    // a move only if there are neither swaps nor bombs.
    if (!best && !swaps.empty()) best = swaps.front().get();
    if (best) m_game.Swap(best->entity->Origin(), resolver.Layout().GetDirectionFromCoordinateOffset(best->offset));
}

int AttentiveHand::ValueOf(const EntityMovementData& swap) const {
    constexpr int k_twoBombs = 20, k_longRow = 4;
    const GridResolver& resolver = m_game.Resolver();
    const GridEntity* partner = nullptr;
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(swap.entity->Origin() + swap.offset)) {
        if (resolver.RuleContainer().GridEntityHasRule(*entity, GridEntityRuleID::Swappable)) partner = entity;
    }
    if (!partner) return 0;
    const auto isBomb = [&resolver](const GridEntity& entity) {
        return resolver.RuleContainer().GridEntityHasRule(entity, GridEntityRuleID::Activatable);
    };
    if (isBomb(*swap.entity) && isBomb(*partner)) return k_twoBombs;

    std::unordered_set<GridIndex> cells;
    // The partner moves the opposite way, so that matches on both sides of the swap are found.
    const GridRuleUtils::Movements moves{
        std::make_shared<EntityMovementData>(swap.entity.get(), swap.offset, EntityMovementCause::PlayerInput),
        std::make_shared<EntityMovementData>(partner, -swap.offset, EntityMovementCause::DisplacedByInput)};
    // A set counts a cell once even if two matches share it: two rows of three that cross make 5
    // cells.
    for (const MatchData& match : GridRuleUtils::GetMatchesCreatedByMoveAction(resolver, moves))
        cells.insert(match.matchedIndices.begin(), match.matchedIndices.end());
    // Three cells give 0 and five give 8. Without a match this is -12, so such a swap loses to
    // those that match.
    int value = k_longRow * (static_cast<int>(cells.size()) - 3);
    // A copy, because adding neighbours to the set being walked would also reach the neighbours of
    // neighbours.
    std::unordered_set<GridIndex> touched = cells;
    for (const GridIndex index : cells) {
        for (const GridIndex neighbour : GridLayoutUtils::GetAdjacentGridIndices(resolver.Layout(), index))
            touched.insert(neighbour);
    }
    for (const GridIndex index : touched) value += ValueOfCell(index, cells.contains(index));
    return value;
}

// Blockers also break when something is matched beside them.
int AttentiveHand::ValueOfCell(GridIndex index, bool isMatched) const {
    const GridResolver& resolver = m_game.Resolver();
    int value = 0;
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(index)) {
        // In a matched cell every entity counts; beside it, only those that can't be matched
        // themselves, as ordinary pieces there stay where they are.
        if (isMatched || !resolver.RuleContainer().GridEntityHasRule(*entity, GridEntityRuleID::Matchable))
            value += 2 * IsWanted(*entity);
    }
    return value;
}

// Asks only for goals still unmet, so a piece stops adding value once its goal is reached.
bool AttentiveHand::IsWanted(const GridEntity& entity) const {
    const GridResolver& resolver = m_game.Resolver();
    return !GridRuleUtils::GetUnmetRemoveObjectiveForGridEntity(resolver, entity).empty() ||
           GridRuleUtils::GetUnmetCollectableObjectiveForGridEntity(resolver, entity) ||
           GridRuleUtils::GetUnmetPermanentCollectableObjectiveForGridEntity(resolver, entity);
}

}  // namespace Velmora::Grid
