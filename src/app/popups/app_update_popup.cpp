/*
 * Chooses one of four layouts from two facts, whether the update is forced and whether the game
 * has a store page, and runs the caller's actions on the buttons. Both setters return the popup,
 * so that they can be chained.
 */
#include "app/popups/app_update_popup.h"

#include "core/services/app_store_utils.h"
#include "engine/app/main_loop.h"
#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(AppUpdatePopup);

// Exactly one root ends up active: a forced update without a page, for instance, shows only
// m_forcedWithoutPageRoot.
void AppUpdatePopup::Setup(bool isForced) {
    const bool hasPage = AppStoreUtils::HasPage();
    m_forcedUpdateRoot->SetActive(isForced && hasPage);
    m_softUpdateRoot->SetActive(!isForced && hasPage);
    m_forcedWithoutPageRoot->SetActive(isForced && !hasPage);
    m_softWithoutPageRoot->SetActive(!isForced && !hasPage);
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

// Closes the popup after the action has run, and also when no action was set.
void AppUpdatePopup::OnSecondaryButtonPressed() {
    PlaySound("ui_select");
    if (m_secondaryAction) m_secondaryAction();
    Dismiss();
}

void AppUpdatePopup::OnQuitPressed() {
    PlaySound("ui_select");
    engine::MainLoop::Quit();
}

}  // namespace Velmora
