/*
 * Plays match-three levels for tests by calling the game's controllers through method keys and
 * waiting for what the game tells. Steps with a single call hand their task to Just, which drops
 * the result; longer ones await one task after another, so that a throw ends the step at that
 * point. ForceLevelWinAndContinue and PlayNextM3Level are built from other steps through
 * InvokeTestAction, which finds them by type name and so needs them registered.
 */
#include "autotest/actions/match_three_actions.h"

#include "autotest/actions/general_actions.h"
#include "autotest/framework/rivet_method_consts.h"
#include "board/model/grid_layout.h"
#include "board/resolution/player_input.h"

namespace Velmora::Rivet::TestActions::MatchThree {

REGISTER_TEST_ACTION(DoubleTapAction);
REGISTER_TEST_ACTION(DragAction);
REGISTER_TEST_ACTION(ForceLevelWin);
REGISTER_TEST_ACTION(ForceLevelWinAndContinue);
REGISTER_TEST_ACTION(PlayNextM3Level);
REGISTER_TEST_ACTION(WaitForBoardSettled);
REGISTER_TEST_ACTION(WaitForMatchThreeStart);
REGISTER_TEST_ACTION(WaitForNewGrid);

engine::Task<> DoubleTapAction::Invoke() {
    const Grid::GridTapActionData tap{.gridIndex = {X, Y}};
    // The first -1 picks the usual timeout of 60 seconds. The second is the wait before the call,
    // which is only multiplied by BaseTimeScale and so goes on as a negative number, not as the
    // default second.
    return Just(
        InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_MatchGameController_OnDoubleTapped, -1, -1, tap));
}

engine::Task<> DragAction::Invoke() {
    const Grid::GridIndex from{srcX, srcY}, to{dstX, dstY};
    // This layout serves only to work out the direction. The end cell is sent as both
    // AdjacentIndex and TargetIndex, so a test should name neighbouring cells.
    const Grid::Direction direction = Grid::GridLayoutSquare(0, 0).GetDirectionOfGridIndex(from, to);
    const Grid::GridDragActionData drag{
        .StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction};
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_MatchGameController_OnDragged, -1, -1, drag));
}

engine::Task<> ForceLevelWin::Invoke() {
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_MatchGameSceneController_ForceLevelWin));
}

engine::Task<> ForceLevelWinAndContinue::Invoke() {
    const auto winning = InvokeTestAction<ForceLevelWin>();
    co_await winning;
    // ExpectEvent also looks back half a second, so an event that came just before this line still
    // counts.
    const auto waiting = ExpectEvent<RivetEventDefs::MatchThree::LevelComplete::WaitForTapEvent>();
    co_await waiting;
    const auto tapping = InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_LevelCompletePopup_OnTouched);
    co_await tapping;
}

engine::Task<> PlayNextM3Level::Invoke() {
    const TestActionProperties next{{"ObjectIdentifierKey", "BtnNextLevel"}};
    const auto choosing = InvokeTestAction<General::PressButtonAction>(next);
    co_await choosing;
    const engine::Task<> pausing = Wait(0.5f);
    co_await pausing;
    const TestActionProperties play{{"ObjectIdentifierKey", "BtnPlay"}};
    const auto starting = InvokeTestAction<General::PressButtonAction>(play);
    co_await starting;
    const auto waiting = InvokeTestAction<WaitForMatchThreeStart>();
    co_await waiting;
}

engine::Task<> WaitForBoardSettled::Invoke() { return ExpectEventNotifierAndWait("OnMatchThreeBoardSettle", 0.5f); }

engine::Task<> WaitForMatchThreeStart::Invoke() { return ExpectEventNotifierAndWait("OnMatchGameGameplayBegan", 1); }

engine::Task<> WaitForNewGrid::Invoke() { return ExpectEventNotifierAndWait("OnNewGrid", 0.5f); }

}  // namespace Velmora::Rivet::TestActions::MatchThree
