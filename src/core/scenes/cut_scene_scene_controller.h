#pragma once

#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"

namespace Velmora {

// Runs the cinematic scene, whose back button leads to the main menu.
class CutSceneSceneController : public engine::Component {
public:
    void OnBackButtonClicked();

private:
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_settings;
    DESCRIBE(CutSceneSceneController, (engine::Component), OnBackButtonClicked)
};

// Stands between two steps of a story while an animated scene plays.
class AnimatedSceneController : public engine::Component {
public:
    static engine::Routine PlayAnimatedSceneRoutine(std::function<void()> onComplete);
    DESCRIBE(AnimatedSceneController, (engine::Component))
};

}  // namespace Velmora
