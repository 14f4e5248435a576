#include "ui/masks/darkening_input_blocker_controller.h"

namespace Velmora::UI {

REGISTER_COMPONENT(DarkeningInputBlockerController);

void DarkeningInputBlockerController::SetDarkening(bool isActive) {
    if (m_animator) m_animator->SetBool("Active", isActive);
}

}  // namespace Velmora::UI
