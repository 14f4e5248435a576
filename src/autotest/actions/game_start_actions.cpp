/*
 * Carries automated tests from the launcher into the game. Each action is a coroutine that awaits
 * test methods, events or other registered actions one after the other, so a step begins only when
 * the one before has ended. FreshStartIntoWBAction is built from the consent and launcher actions
 * here and from others that clear the save data, turn off the tutorial and wait for WorldBuilder.
 */
#include "autotest/actions/game_start_actions.h"

#include "autotest/actions/general_actions.h"
#include "autotest/actions/story_actions.h"
#include "autotest/framework/rivet_method_consts.h"
#include "autotest/hooks/rivet_exceptions.h"

namespace Velmora::Rivet::TestActions::GameStart {

REGISTER_TEST_ACTION(AcceptGDPRAction);
REGISTER_TEST_ACTION(FreshStartIntoWBAction);
REGISTER_TEST_ACTION(PressPlayButtonOnLauncherAction);
REGISTER_TEST_ACTION(SkipGameIntroCinematicAction);

engine::Task<> AcceptGDPRAction::Invoke() {
    return Just(InvokeTestMethod(RivetMethodConsts::Velmora_Scenes_GDPR_GdprSceneController_OnAccept, 60));
}

engine::Task<> FreshStartIntoWBAction::Invoke() {
    // Must come first: clearing fails once the player state can be saved. It also deletes the
    // consent records, so consent is given again further down.
    const auto clearing = InvokeTestAction<General::ClearSaveDataAction>();
    co_await clearing;
    const auto forcing =
        InvokeTestMethod(RivetMethodConsts::Velmora_Core_Initialisation_InitialisationController_ForceNoHeadless);
    co_await forcing;
    const auto accepting = InvokeTestAction<AcceptGDPRAction>();
    co_await accepting;
    const auto pressing = InvokeTestAction<PressPlayButtonOnLauncherAction>();
    co_await pressing;
    const auto disabling = InvokeTestAction<Tutorial::DisableTutorialAction>();
    co_await disabling;
    const auto entering = InvokeTestAction<Transition::WaitForWorldBuilderAction>();
    co_await entering;
}

engine::Task<> PressPlayButtonOnLauncherAction::Invoke() {
    const char* key = RivetMethodConsts::Velmora_Social_SocialLoginSceneController_Launch;
    const TestMethodMeta* launch = Registrar().TryGetTestMethod(key);
    // The next line dereferences launch, so an unknown key has to end the action here.
    if (!launch) Fail("There is no test method " + std::string(key));
    // The method needs a living object to be called on, so this waits for the launcher's
    // controller to exist, and then 1.5 seconds more before pressing.
    const auto waiting = Executioner().WaitForInstance(*launch->TestableInstance, TestActionTimeout());
    co_await waiting;
    const engine::Task<> pausing = Wait(1.5f);
    co_await pausing;
    const auto pressing = InvokeTestMethod(key);
    co_await pressing;
}

engine::Task<> SkipGameIntroCinematicAction::Invoke() {
    using Started = RivetEventDefs::Cinematics::CinematicsStartedEvent;
    // Other films may start too; only the one whose scene is 000_Intro ends the wait, so no other
    // is skipped in its place.
    const std::function<bool(const Started&)> isIntro = [](const Started& film) {
        return film.SceneName == "000_Intro";
    };
    const auto starting = ExpectEvent<Started>(isIntro);
    co_await starting;
    const auto skipping = InvokeTestAction<Cinematics::SkipCinematics>();
    co_await skipping;
}

}  // namespace Velmora::Rivet::TestActions::GameStart
