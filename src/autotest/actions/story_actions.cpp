/*
 * Carries out the steps around the match-three levels: gifts and tasks at home, tutorials, scene
 * changes, dialogues and cinematics. Most either call one game method by key or wait for one
 * event, and the few longer ones chain such calls, each awaited before the next. Buttons are
 * pressed through PressButtonAction, which is told the button's key as a property.
 */
#include "autotest/actions/story_actions.h"

#include "autotest/actions/general_actions.h"
#include "autotest/framework/rivet_method_consts.h"

namespace Velmora::Rivet::TestActions {

using General::PressButtonAction;

namespace WorldBuilder {

// The macro pastes the class name into the name of a constant, so it cannot take a qualified name
// and has to stand inside the namespace of the class.
REGISTER_TEST_ACTION(AcceptGiftAwardAction);
REGISTER_TEST_ACTION(OpenTaskListAction);

engine::Task<> AcceptGiftAwardAction::Invoke() {
    const auto waiting = ExpectEvent<RivetEventDefs::WorldBuilder::GiftAwardPopup::ReadyForTapEvent>();
    co_await waiting;
    const auto opening = InvokeTestMethod(RivetMethodConsts::Velmora_GiftAwardController_OnSkipButtonPressed);
    co_await opening;
    // The claim button goes by the key BtnPlay, which PlayNextM3Level presses for its own purpose,
    // so this press must come after the gift has been opened.
    const TestActionProperties claim{{"ObjectIdentifierKey", "BtnPlay"}};
    const auto claiming = InvokeTestAction<PressButtonAction>(claim);
    co_await claiming;
}

engine::Task<> OpenTaskListAction::Invoke() {
    const TestActionProperties tasks{{"ObjectIdentifierKey", "BtnTaskList"}};
    const auto pressing = InvokeTestAction<PressButtonAction>(tasks);
    co_await pressing;
    using Shown = RivetEventDefs::WorldBuilder::TabulatedPopupTabShownEvent;
    // The event carries the ID of the tab that was shown, so its type alone does not tell that it
    // was the task list. The policy stays at the default FailOnFalse, whereas ExpectEventNotifier
    // asks for FilterOnFalse.
    const std::function<bool(const Shown&)> isTaskList = [](const Shown& tab) { return tab.tabID == "taskList"; };
    const auto opening = ExpectEvent<Shown>(isTaskList);
    co_await opening;
    // The tab being shown is not the end: the step goes on until the menu has settled, so that the
    // next step finds it at rest.
    const auto settling = ExpectEventNotifier("OnTaskMenuSettled");
    co_await settling;
}

}  // namespace WorldBuilder

namespace Tutorial {

REGISTER_TEST_ACTION(DisableTutorialAction);
REGISTER_TEST_ACTION(TapScreenCoveringAction);
REGISTER_TEST_ACTION(WaitForTutorialStarted);

engine::Task<> DisableTutorialAction::Invoke() {
    // The 0 takes away the second that otherwise passes before a call; the timeout stays the usual
    // one.
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_Tutorial_TutorialController_DisableTutorials, -1, 0));
}

engine::Task<> TapScreenCoveringAction::Invoke() {
    const auto tapping =
        InvokeTestMethod(RivetMethodConsts::Velmora_UI_ScreenCoveringController_OnInvisibleButtonClick);
    co_await tapping;
    const engine::Task<> pausing = Wait(0.2f);
    co_await pausing;
}

engine::Task<> WaitForTutorialStarted::Invoke() {
    const auto starting = ExpectEvent<RivetEventDefs::Tutorial::TutorialStarted>();
    co_await starting;
    const engine::Task<> pausing = Wait(0.5f);
    co_await pausing;
}

}  // namespace Tutorial

namespace Transition {

REGISTER_TEST_ACTION(WaitForWorldBuilderAction);
REGISTER_TEST_ACTION(WaitForHiddenObjectAction);

using Complete = RivetEventDefs::Transitions::TransitionCompleteEvent;

engine::Task<> WaitForWorldBuilderAction::Invoke() {
    // Invoke returns before the event comes, so the predicate must not refer to its locals. It
    // captures nothing and is passed on by value.
    const std::function<bool(const Complete&)> isHome = [](const Complete& way) {
        return way.SceneName == "WorldBuilderScene";
    };
    return Just(ExpectEvent<Complete>(isHome));
}

engine::Task<> WaitForHiddenObjectAction::Invoke() {
    const std::function<bool(const Complete&)> isThere = [](const Complete& way) {
        return way.SceneName == "HiddenObjectScene";
    };
    return Just(ExpectEvent<Complete>(isThere));
}

}  // namespace Transition

namespace Dialogue {

REGISTER_TEST_ACTION(WaitForDialogueStarted);
REGISTER_TEST_ACTION(SkipDialogue);

engine::Task<> WaitForDialogueStarted::Invoke() { return ExpectEventNotifierAndWait("OnDialogueStarted", 0.5f); }

engine::Task<> SkipDialogue::Invoke() {
    // Waits 1.5 seconds before the call instead of the default one, stretched by BaseTimeScale.
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_DialogueSystem_CutSceneDirector_SkipScene, -1, 1.5f));
}

}  // namespace Dialogue

namespace Cinematics {

REGISTER_TEST_ACTION(SkipCinematics);

engine::Task<> SkipCinematics::Invoke() {
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_CinematicEngine_CinematicPlayer_SkipAll));
}

}  // namespace Cinematics

}  // namespace Velmora::Rivet::TestActions
