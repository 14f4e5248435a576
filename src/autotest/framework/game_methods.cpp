/*
 * Publishes chosen game methods to tests under fixed text names, and passes game notices on to
 * them. During static initialisation AddAll fills TestModule::Default() with classes, names and
 * member pointers; later RivetTestRunner scans that module into its registrar, so the names have
 * to be there by then. A name alone is not enough to call a non-static method: it also needs a
 * living instance, and Connect registers four of these from the container. Connect also turns two
 * game signals into posted Rivet events, which RivetExecutioner hands to whoever expects them.
 */
#include "autotest/framework/game_methods.h"

#include "app/scenes/gdpr_scene_controller.h"
#include "app/scenes/social_login_scene_controller.h"
#include "app/startup/initialisation_controller.h"
#include "autotest/hooks/rivet_event_defs.h"
#include "autotest/hooks/rivet_registrar.h"
#include "core/finder/object_finder_system.h"
#include "core/input/input_service.h"
#include "core/popups/screen_covering_controller.h"
#include "core/scenes/transition_service.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/hidden_object_game_outro_popup.h"
#include "match3/flow/level_complete_popup.h"
#include "match3/game/match_game_controller.h"
#include "match3/view/match_game_scene_controller.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora::Rivet {

namespace {

using Core::Initialisation::InitialisationController;
using ::Velmora::Tutorial::TutorialController;

// Suites and generated constants know these names; the classes may move on.
bool AddAll(TestModule& module) {
    // Class text, a dot and method text form the key, here Velmora.ObjectFinderSystem.AddRequest,
    // the same string that rivet_method_consts.h holds. Changing either text changes the checksum,
    // and tests that use the old key no longer find the method.
    module.Add<ObjectFinderSystem>("Velmora.ObjectFinderSystem").Method("AddRequest", &ObjectFinderSystem::AddRequest);
    // The key says OnSkipButtonPressed while the call goes to OnTapped: when a method is renamed,
    // only the pointer has to follow.
    module.Add<GiftAwardController>("Velmora.GiftAwardController")
        .Method("OnSkipButtonPressed", &GiftAwardController::OnTapped);
    module.Add<SocialLoginSceneController>("Velmora.Social.SocialLoginSceneController")
        .Method("Launch", &SocialLoginSceneController::Launch);
    module.Add<GdprSceneController>("Velmora.Scenes.GDPR.GdprSceneController")
        .Method("OnAccept", &GdprSceneController::OnAccept);
    module.Add<DialogueSystem::CutSceneDirector>("Velmora.DialogueSystem.CutSceneDirector")
        .Method("SkipScene", &DialogueSystem::CutSceneDirector::SkipScene);
    module.Add<InputService>("Velmora.CoreFramework.InputService")
        .Method("SpoofPinchZoom", &InputService::SpoofPinchZoom);
    module.Add<CinematicEngine::CinematicPlayer>("Velmora.CinematicEngine.CinematicPlayer")
        .Method("SkipAll", &CinematicEngine::CinematicPlayer::SkipAll);
    module.Add<TutorialController>("Velmora.Tutorial.TutorialController")
        .Method("DisableTutorials", &TutorialController::DisableTutorials);
    module.Add<ScreenCoveringController>("Velmora.UI.ScreenCoveringController")
        .Method("OnInvisibleButtonClick", &ScreenCoveringController::OnInvisibleButtonClick);
    module.Add<HiddenObject::HiddenObjectGameController>("Velmora.HiddenObject.HiddenObjectGameController")
        .Method("ClaimItemByName", &HiddenObject::HiddenObjectGameController::ClaimItemByName);
    // Here too key and method differ: InvokeTap calls OnTap.
    module.Add<HiddenObject::HiddenObjectGameOutroPopup>("Velmora.HiddenObject.HiddenObjectGameOutroPopup")
        .Method("InvokeTap", &HiddenObject::HiddenObjectGameOutroPopup::OnTap);
    // Several methods may hang on one class, so the 16 classes here yield 17 names.
    module.Add<MatchThree::MatchGameController>("Velmora.MatchThree.MatchGameController")
        .Method("OnDragged", &MatchThree::MatchGameController::OnDragged)
        .Method("OnDoubleTapped", &MatchThree::MatchGameController::OnDoubleTapped);
    module.Add<MatchThree::MatchGameSceneController>("Velmora.MatchThree.MatchGameSceneController")
        .Method("ForceLevelWin", &MatchThree::MatchGameSceneController::ForceLevelWin);
    module.Add<MatchThree::LevelCompletePopup>("Velmora.MatchThree.LevelCompletePopup")
        .Method("OnTouched", &MatchThree::LevelCompletePopup::OnTouched);
    module.Add<WorldBuilderUIController>("Velmora.WorldBuilder.WorldBuilderUIController")
        .Method("PresentTaskList", &WorldBuilderUIController::PresentTaskList);
    module.Add<InitialisationController>("Velmora.Core.Initialisation.InitialisationController")
        .Method("ForceNoHeadless", &InitialisationController::ForceNoHeadless);
    return true;
}
// It exists for the side effect of its initialiser; nobody reads the value, hence maybe_unused.
[[maybe_unused]] const bool k_areAdded = AddAll(TestModule::Default());

}  // namespace

// Relies on the registrar and the event sink being set up, so the runner calls it only after its
// Initialize has succeeded.
void GameMethods::Connect(engine::Container& container, engine::Tracked& listener) {
    RivetRegistrar::RegisterInstance(&container.Get<ObjectFinderSystem>());
    RivetRegistrar::RegisterInstance(&container.Get<InputService>());
    RivetRegistrar::RegisterInstance(&container.Get<TutorialController>());
    RivetRegistrar::RegisterInstance(&container.Get<InitialisationController>());
    // Neither lambda here captures anything, so no GameMethods object has to exist; `listener` is
    // what the subscriptions are tied to.
    container.Get<EventNotifier>().AddListener(&listener, [](const EventNotifierArgs& notice) {
        using RivetEventDefs::EventNotifier::EventNotifierReceivedEvent;
        RivetEvents::PostEvent(EventNotifierReceivedEvent{.EventID = notice.EventID, .Parameters = notice.Parameters});
    });
    // The scene's name goes along as SceneName, so a test can wait for one particular scene with a
    // predicate on it.
    container.Get<TransitionService>().TransitionCompleteEvent.Add(&listener, [](const std::string& scene) {
        RivetEvents::PostEvent(RivetEventDefs::Transitions::TransitionCompleteEvent{.SceneName = scene});
    });
}

}  // namespace Velmora::Rivet
