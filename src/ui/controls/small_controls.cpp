#include "ui/controls/small_controls.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SelfDestructor);
REGISTER_COMPONENT(HapticSupportToggleController);

void HapticSupportToggleController::OnStart() {
    const IHapticFeedbackService* service = m_hapticFeedbackService.Find();
    if (service && service->IsSupported()) return;
    // The player's choice stays as it is, for his next device.
    if (m_toggle) m_toggle->SetInteractable(false);
    if (m_image) m_image->SetSprite(m_sprite);
}

}  // namespace Velmora::UI
