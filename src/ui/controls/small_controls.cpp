/*
 * Three independent components, each tied to its object's life: one ends it, one adapts a toggle
 * at the start, one listens for the back key while enabled.
 */
#include "ui/controls/small_controls.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SelfDestructor);
REGISTER_COMPONENT(HapticSupportToggleController);
REGISTER_COMPONENT(BackKeyButton);

void HapticSupportToggleController::OnStart() {
    const IHapticFeedbackService* service = m_hapticFeedbackService.Find();
    // A scene without the service counts as a device without support.
    if (service && service->IsSupported()) return;
    // The player's choice stays as it is, for his next device.
    if (m_toggle) m_toggle->SetInteractable(false);
    if (m_image) m_image->SetSprite(m_sprite);
}

void BackKeyButton::OnEnabled() {
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.Add(this, &BackKeyButton::OnBackButtonPressed);
}

void BackKeyButton::OnDisabled() {
    // Pairs with OnEnabled; otherwise a hidden button would still answer, and enabling it again
    // would add a second call.
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
}

void BackKeyButton::OnBackButtonPressed() {
    const auto isInFront = [](const PopupManager* popups) { return popups && !popups->HasNoActivePopup(); };
    // Either manager can block the key; a missing one counts as having no popup.
    if (isInFront(m_popupManager.Get()) || isInFront(m_scenePopupManager.Find())) return;
    if (auto* button = Get<engine::Button>()) button->Click();
}

}  // namespace Velmora::UI
