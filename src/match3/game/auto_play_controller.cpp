/*
 * Makes moves by itself while the settings allow it. Update waits for the delay and for a board at
 * rest, then PerformMove draws a special or a valid swap at random and passes it to the game
 * controller as a double tap or a drag.
 */
#include "match3/game/auto_play_controller.h"

#include <limits>

#include "board/rules/swaps.h"
#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

using namespace Grid;

void AutoPlayController::Update() {
    if (!m_settings.enabled) return;
    m_timer += engine::Time::Delta();
    // The board must not be read while it is at work.
    if (m_timer < m_settings.delayBetweenMoves || !m_matchGameController.IsAtRest()) return;
    // The timer runs on while the board is busy, so a move that is overdue comes as soon as the
    // board rests. Starting again from 0 drops the surplus.
    m_timer = 0;
    PerformMove();
}

void AutoPlayController::PerformMove() {
    const GridResolver& resolver = *m_matchGameController.Resolver();
    RandomNumberProvider& random = resolver.CurrentResolutionStage().Random();
    const auto specials =
        resolver.RuleContainer().GetEntitiesWithRule(GridEntityRuleID::Activatable, resolver.CurrentModel());
    const auto swaps = GridRuleUtils::GetValidSwapActions(resolver, std::numeric_limits<int>::max());
    // With both kinds at hand, a draw of 0 takes a special and 1 a swap. With only one kind,
    // nothing is drawn for this choice.
    if (!specials.empty() && (swaps.empty() || random.Next(0, 2) == 0)) {
        const auto number = static_cast<std::size_t>(random.Next(0, static_cast<std::int32_t>(specials.size())));
        m_matchGameController.OnDoubleTapped({specials[number]->Origin()});
        return;
    }
    // With neither, the next try comes after another delay.
    if (swaps.empty()) return;
    const EntityMovementData& swap =
        *swaps[static_cast<std::size_t>(random.Next(0, static_cast<std::int32_t>(swaps.size())))];
    const GridIndex from = swap.entity->Origin(), to = from + swap.offset;
    m_matchGameController.OnDragged({.StartIndex = from,
                                     .AdjacentIndex = to,
                                     .TargetIndex = to,
                                     .Direction = resolver.Layout().GetDirectionFromCoordinateOffset(swap.offset)});
}

}  // namespace Velmora::MatchThree
