/*
 * Puts the world's camera in place when its scene is set up: at the position kept in the session
 * state, or else at the settings' place for the current episode and chapter. When the camera is
 * destroyed, its last position goes into the session state for the next visit.
 */
#include "world/camera/camera_position_initializer.h"

#include "core/scenes/world_builder_session_state.h"
#include "world/scene/world_builder_settings.h"
#include "world/story/story_progression_manager.h"
#include "world/view/world_stage.h"

namespace Velmora {

REGISTER_COMPONENT(CameraBoundsConstrainer);

namespace {

// The settings' first place is for all chapters that have none of their own.
std::optional<engine::Vec3> FindStart(const WorldBuilderSettings& settings, int episode, int chapter) {
    const auto& places = settings.worldBuilderCameraSettings;
    if (places.empty()) return std::nullopt;
    // Both ranges include their ends and both must fit; the first fit in the list wins. A place
    // for episode 1, chapters 1 to 3, fits chapter 3 of episode 1 but not of episode 2.
    const auto found = std::find_if(places.begin(), places.end(), [&](const WorldBuilderCameraSettings& place) {
        return place.minChapter <= chapter && chapter <= place.maxChapter && place.minEpisode <= episode &&
               episode <= place.maxEpisode;
    });
    return engine::Vec3((found == places.end() ? places.front() : *found).position, settings.cameraZPosition);
}

}  // namespace

CameraPositionInitializer::CameraPositionInitializer(WorldStage& stage, const StoryProgressionManager& storyProgression,
                                                     WorldBuilderSessionState& sessionState,
                                                     const WorldBuilderSettings& settings) {
    CameraController& camera = stage.Camera();
    // The session state is captured by reference, so it has to outlive the camera.
    camera.OnDestroyEvent.Add(this, [&sessionState, camera = &camera] {
        sessionState.LastCameraPosition = camera->GetObject().LocalPosition();
    });
    const auto information = storyProgression.GetCurrentEpisodeInformation();
    const auto start = sessionState.LastCameraPosition
                           ? sessionState.LastCameraPosition
                           : FindStart(settings, information.currentEpisode, information.currentChapter);
    // With neither a kept position nor any configured place, the camera stays where it is.
    if (start) camera.GetObject().SetLocalPosition(*start);
}

}  // namespace Velmora
