#include "app/popups/app_update_popup.h"

#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(AppUpdatePopup);

void AppUpdatePopup::Setup(bool isForced) {
    if (m_forcedUpdateRoot) m_forcedUpdateRoot->SetActive(isForced);
    if (m_softUpdateRoot) m_softUpdateRoot->SetActive(!isForced);
}

AppUpdatePopup& AppUpdatePopup::SetPrimaryButtonAction(std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

AppUpdatePopup& AppUpdatePopup::SetSecondaryButtonAction(std::function<void()> action) {
    m_secondaryAction = std::move(action);
    return *this;
}

// The popup stays: the player comes back to it from the store.
void AppUpdatePopup::OnPrimaryButtonPressed() {
    PlaySound("ui_select");
    if (m_primaryAction) m_primaryAction();
}

void AppUpdatePopup::OnSecondaryButtonPressed() {
    PlaySound("ui_select");
    if (m_secondaryAction) m_secondaryAction();
    Dismiss();
}

}  // namespace Velmora
