#include "ui/masks/darkening_input_blocker_controller.h"

#include "engine/scene/drawable.h"

namespace Velmora::UI {

REGISTER_COMPONENT(DarkeningInputBlockerController);

void DarkeningInputBlockerController::SetDarkening(bool isActive) {
    if (m_animator) m_animator->SetBool("Active", isActive);
    // At once, while the darkness has yet to grow.
    if (auto* group = Get<engine::CanvasGroup>()) group->SetBlocksTouches(isActive);
}

}  // namespace Velmora::UI
