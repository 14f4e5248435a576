#include "story/story_bindings.h"

#include "content/content_abstraction_system.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/conversation_localisation_utils.h"
#include "story/dialogue/dialogue_signals.h"
#include "story/dialogue/script/cut_scene_parser.h"

namespace Velmora {

void BindStory(engine::Container& container) {
    container.Single<DialogueSystem::DialogueCharacterLibrary>();
    container.Single<DialogueSystem::DialogueCommandFactory>();
    container.Single<DialogueSystem::CutSceneParser>();
    container.Single<DialogueSystem::ConversationLocalisationUtils>();
    using CinematicEngine::CinematicPlayer;
    container.Single<CinematicPlayer::CustomFactory>().As<CinematicPlayer::Factory>();

    auto& signals = container.Get<engine::SignalBus>();
    signals.Declare<DialogueSystem::DialogueStartedSignal>();
    signals.Declare<DialogueSystem::DialogueSegmentStartSignal>();
    signals.Declare<DialogueSystem::DialogueSegmentEndSignal>();
    signals.Declare<DialogueSystem::DialogueEndedSignal>();
}

}  // namespace Velmora
