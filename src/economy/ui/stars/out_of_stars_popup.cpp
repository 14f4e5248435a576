/*
 * Runs a popup whose primary button plays a sound, calls the action handed in beforehand and then
 * dismisses the popup, with listeners told by name at launch.
 */
#include "economy/ui/stars/out_of_stars_popup.h"

namespace Velmora {

REGISTER_COMPONENT(OutOfStarsPopup);

OutOfStarsPopup& OutOfStarsPopup::SetPrimaryButtonAction(std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

void OutOfStarsPopup::Launch() {
    AbstractPopupController::Launch();
    m_eventNotifier->NotifyListeners("OnOutOfStarsPopupLaunched");
}

void OutOfStarsPopup::OnStart() {
    AbstractPopupController::OnStart();
    if (m_isOutOfContent && m_buttonText) m_buttonText->SetKey("B[OK]");
}

void OutOfStarsPopup::PrimaryButtonCallback() {
    // Without this, a press while the popup closes would run the action again.
    if (IsDismissing()) return;
    PlaySound(m_primaryButtonSoundKey);
    if (m_primaryAction) m_primaryAction();
    SetConsumeContext("play_match");
    Dismiss();
}

}  // namespace Velmora
