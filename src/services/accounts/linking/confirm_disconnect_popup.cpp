/*
 * Warns by what is linked at the moment, which the bridge is asked once on awaking, and then runs
 * the action behind whichever button is pressed. Both buttons end in Press, so a second tap while
 * the popup closes does nothing.
 */
#include "services/accounts/linking/confirm_disconnect_popup.h"

namespace Velmora {

REGISTER_COMPONENT(ConfirmDisconnectPopup);

// Without a connection the template's own texts stay.
void ConfirmDisconnectPopup::OnAwake() {
    // With both accounts linked the texts speak of both, whichever one the player came to
    // disconnect.
    const bool isFacebook = m_gmBridge->IsFacebookLinked(), isApple = m_gmBridge->IsAppleIDLinked();
    if (isFacebook && isApple) {
        DescriptionTextTop->Populate("L[DISCONNECT_WARNING_CURRENT_FB_AND_SIWA]");
        DescriptionTextBottom->Populate("L[DISCONNECT_WARNING_WILL_STOP_FB_AND_SIWA]");
    } else if (isApple) {
        DescriptionTextTop->Populate("L[DISCONNECT_WARNING_CURRENT_SIWA]");
        DescriptionTextBottom->Populate("L[DISCONNECT_WARNING_WILL_STOP_SIWA]");
    } else if (isFacebook) {
        DescriptionTextTop->Populate("L[DISCONNECT_WARNING_CURRENT_FB]");
        DescriptionTextBottom->Populate("L[DISCONNECT_WARNING_WILL_STOP_FB]");
    }
}

ConfirmDisconnectPopup& ConfirmDisconnectPopup::SetPrimaryButtonAction(std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

ConfirmDisconnectPopup& ConfirmDisconnectPopup::SetCloseButtonAction(std::function<void()> action) {
    m_closeAction = std::move(action);
    return *this;
}

void ConfirmDisconnectPopup::Press(const std::function<void()>& action) {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    // The action runs while the popup is still open. An empty one is allowed, and the button then
    // only closes.
    if (action) action();
    Dismiss();
}

}  // namespace Velmora
