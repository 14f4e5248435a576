/*
 * Registers the services of dialogues, cinematics and tutorials as singletons in the game's
 * container. A few get their own factory function, and some can also be reached through an
 * interface. Both functions fetch something from the container while they run: BindStory takes the
 * SignalBus to declare its signals, and BindTutorials takes the PrerequisiteProvider to add to it.
 * Those two must therefore be obtainable before these functions are called.
 */
#include "story/story_bindings.h"

#include "content/content_abstraction_system.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "progression/prerequisite_provider.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "story/dialogue/dialogue_signals.h"
#include "story/dialogue/script/cut_scene_parser.h"
#include "story/tutorials/button_visibility_service.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/guidance/tutorial_arrow_controller.h"
#include "story/tutorials/guidance/tutorial_camera_controller.h"
#include "story/tutorials/guidance/tutorial_dialogue_controller.h"
#include "story/tutorials/guidance/tutorial_pointer_controller.h"
#include "story/tutorials/guidance/tutorial_screen_text.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_prerequisites.h"
#include "story/tutorials/tutorial_state_providers.h"

namespace Velmora {

void BindStory(engine::Container& container) {
    container.Single<DialogueSystem::DialogueCharacterLibrary>();
    container.Single<DialogueSystem::DialogueCommandFactory>();
    container.Single<DialogueSystem::CutSceneParser>();
    container.Single<DialogueSystem::ConversationLocalisationUtils>();
    using CinematicEngine::CinematicPlayer;
    // Bound under the base type, which is the one that DialogueTestScene looks for when it wants
    // to play a film.
    container.Single<CinematicPlayer::CustomFactory>().As<CinematicPlayer::Factory>();

    // Resolved during binding, so the bus has to be bound by now.
    auto& signals = container.Get<engine::SignalBus>();
    signals.Declare<DialogueSystem::DialogueStartedSignal>();
    signals.Declare<DialogueSystem::DialogueSegmentStartSignal>();
    signals.Declare<DialogueSystem::DialogueSegmentEndSignal>();
    signals.Declare<DialogueSystem::DialogueEndedSignal>();
}

void BindTutorials(engine::Container& container) {
    using namespace Tutorial;
    container.Single<TutorialProgressDataStore>();
    container.Single<TutorialMatchThreeStateProvider>().AtStart();
    container.Single<TutorialTaskStateProvider>().AtStart();
    container.Single<GlobalFlags>([](engine::Container&) { return std::make_unique<GlobalFlags>(); });
    container.Single<GlobalFlagsListener>().AtStart();
    container.Single<TutorialRestraints>([](engine::Container&) { return std::make_unique<TutorialRestraints>(); });
    container.Single<ButtonVisibilityService>();

    container.Single<TutorialArrowController>();
    container.Single<TutorialPointerController>();
    container.Single<TutorialCameraController>();
    container.Single<TutorialScreenTextService>(
        [](engine::Container&) { return std::make_unique<TutorialScreenTextService>(); });
    container.Single<TutorialDialogueController>();
    // ScreenMaskingSystem stays reachable by its own type too: the highlight steps inject the
    // class, not the interface.
    container.Single<ScreenMaskingSystem>().As<UI::IScreenMaskingSystem>();

    // Runs at once, not when a tutorial service is first made, and so needs a provider that can
    // already be had.
    AddTutorialPrerequisites(container.Get<PrerequisiteProvider>());
    // The provider takes the container itself as an argument, hence the function.
    // IPrerequisiteProvider is looked up when that function runs, not here.
    container.Single<TutorialPrerequisiteAndActionProvider>([](engine::Container& project) {
        return std::make_unique<TutorialPrerequisiteAndActionProvider>(project, project.Get<IPrerequisiteProvider>());
    });
    container.Single<TutorialLibraryLoader>();
    container.Single<TutorialController>().As<ITutorialWatch>();
}

}  // namespace Velmora
