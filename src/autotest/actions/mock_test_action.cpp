/*
 * Plays one long sample test, from the launcher through the intro film and a dialogue to a forced
 * win and the touch that closes the level. Each stage is awaited before the next begins, and a
 * throw ends the run, save in the first step, whose failure is ignored. Other steps, direct method
 * calls, events and notices all take their turn.
 */
#include "autotest/actions/mock_test_action.h"

#include "autotest/actions/game_start_actions.h"
#include "autotest/framework/rivet_method_consts.h"
#include "board/resolution/player_input.h"

namespace Velmora::Rivet::TestActions {

REGISTER_TEST_ACTION(MockTestAction);

engine::Task<> MockTestAction::Invoke() {
    // It has no such properties, and fails before it does anything.
    const TestActionProperties unknown{
        {"TestStringProperty", "HELLO!"}, {"TestFloatProperty", 0.69}, {"TestIntProperty", 420}};
    // IgnoreFail makes InvokeAction log the error and return nothing; with the default ThrowFail
    // the sample would end here.
    const auto failing = InvokeTestAction<GameStart::AcceptGDPRAction>(unknown, TestActionFailurePolicy::IgnoreFail);
    co_await failing;
    const auto starting = InvokeTestAction<GameStart::PressPlayButtonOnLauncherAction>();
    co_await starting;
    const auto skippingFilm = InvokeTestAction<GameStart::SkipGameIntroCinematicAction>();
    co_await skippingFilm;
    const auto talking = ExpectEventNotifier("OnDialogueStarted");
    co_await talking;
    const auto skippingTalk = InvokeTestMethod(RivetMethodConsts::Velmora_DialogueSystem_CutSceneDirector_SkipScene);
    co_await skippingTalk;
    const auto beginning = ExpectEventNotifier("OnMatchGameGameplayBegan");
    co_await beginning;
    // RealSeconds takes its number as it is: at a BaseTimeScale of 2, Wait(1) would last two
    // seconds, but this pause stays at one.
    co_await engine::RealSeconds(1);
    // What the first lesson shows.
    const Grid::GridDragActionData drag{
        .StartIndex = {4, 3}, .AdjacentIndex = {4, 2}, .TargetIndex = {4, 2}, .Direction = Grid::Direction::Down};
    // Unlike DragAction, the direction is written out by hand and must fit the cells: from {4, 3}
    // to {4, 2} the second index falls by one, which is Down here.
    const auto dragging =
        InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_MatchGameController_OnDragged, -1, -1, drag);
    co_await dragging;
    const auto tapping =
        InvokeTestMethod(RivetMethodConsts::Velmora_UI_ScreenCoveringController_OnInvisibleButtonClick);
    co_await tapping;
    co_await engine::RealSeconds(1);
    const auto winning = InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_MatchGameSceneController_ForceLevelWin);
    co_await winning;
    const auto feasting = ExpectEvent<RivetEventDefs::MatchThree::LevelComplete::WaitForTapEvent>();
    co_await feasting;
    const auto leaving = InvokeTestMethod(RivetMethodConsts::Velmora_MatchThree_LevelCompletePopup_OnTouched);
    co_await leaving;
}

}  // namespace Velmora::Rivet::TestActions
