#pragma once

#include "core/camera/camera_controller.h"

namespace Velmora {

class StoryProgressionManager;
class WorldStage;
struct WorldBuilderSessionState;
struct WorldBuilderSettings;

// Lets the player come home to the view that he left. The first time, the story says where there is something to see.
class CameraPositionInitializer : public engine::Tracked {
public:
    CameraPositionInitializer(WorldStage& stage, const StoryProgressionManager& storyProgression,
                              WorldBuilderSessionState& sessionState, const WorldBuilderSettings& settings);
};

// Nails a camera to the view with which its scene begins. Stands beside its CameraController.
class CameraBoundsConstrainer : public engine::Component {
protected:
    void OnStart() override {
        if (auto* controller = Get<CameraController>()) controller->ConstrainBoundsToCamera();
    }
};

}  // namespace Velmora
