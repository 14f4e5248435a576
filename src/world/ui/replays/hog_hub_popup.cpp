/*
 * Puts a list made from a template into a popup and hands the popup's steps on to it, from launch
 * to dismissal. Without a list the popup still opens, so every later step checks m_list first.
 */
#include "world/ui/replays/hog_hub_popup.h"

namespace Velmora {

REGISTER_COMPONENT(HOGHubPopup);

void HOGHubPopup::Launch() {
    AbstractPopupController::Launch();
    m_list = m_listTemplate.Instantiate(m_listRoot).Get<HOGListViewController>();
    if (!m_list) return;
    m_list->rootPopup = this;
    m_list->OnCrossFeatureActionEvent.Add(this, [this] { Dismiss(true); });  // what comes next waits
    m_list->ShowView([this] { m_eventNotifier->NotifyListeners("OnHOGHubPopupShown"); },
                     {"hogBrowser", m_focusedLevel});
}

// Whatever lay over it has closed.
void HOGHubPopup::Show(AnimationCallback onViewShown) {
    AbstractPopupController::Show(std::move(onViewShown));
    if (m_list) m_list->SetIsInteractive(true);
}

bool HOGHubPopup::IsPossibleToClosePopup() const {
    // The list can hold the popup open, as it does while a purchase is shown.
    return AbstractPopupController::IsPossibleToClosePopup() && (!m_list || m_list->IsDismissable());
}

void HOGHubPopup::OnInfoPressed() {
    if (m_list) m_list->ShowMasteryInfoPopup();
}

void HOGHubPopup::OnBeginDismissing() {
    if (m_list) m_list->DismissView(false, {});
}

}  // namespace Velmora
