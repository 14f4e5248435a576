/*
 * Starts the transition to the settings' main menu scene on the back button, and passes an
 * animated scene's completion callback on to CoroutineUtils::WaitFor.
 */
#include "core/scenes/cut_scene_scene_controller.h"

#include "core/animation/coroutine_utils.h"

namespace Velmora {

REGISTER_COMPONENT(CutSceneSceneController);
REGISTER_COMPONENT(AnimatedSceneController);

void CutSceneSceneController::OnBackButtonClicked() {
    m_transitionService->StartTransition({.targetScene = m_settings->mainMenuScene});
}

engine::Routine AnimatedSceneController::PlayAnimatedSceneRoutine(std::function<void()> onComplete) {
    return CoroutineUtils::WaitFor(1, std::move(onComplete));
}

}  // namespace Velmora
