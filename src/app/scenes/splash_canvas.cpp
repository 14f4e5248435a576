/*
 * Keeps the canvas, with the menu under it, above the next scene until the reveal begins; then the
 * "Leave" animation starts, and OnGone destroys the object.
 */
#include "app/scenes/splash_canvas.h"

#include "engine/animation/animator.h"

namespace Velmora {

REGISTER_COMPONENT(SplashCanvas);

void SplashCanvas::StayUntilNextScene(engine::Object& menu) {
    menu.SetParent(&GetObject(), true);
    Get<engine::Canvas>()->SetLayer("Overlay");
    GetObject().KeepAcrossScenes();
    m_transitionService->TransitionRevealBeginning.Add(
        this, [this](const std::string&) { Get<engine::Animator>()->SetTrigger("Leave"); });
}

}  // namespace Velmora
