/*
 * Ties the tabs to the popup around them: their comings and goings switch the popup's touches off
 * and on, and the open tab has a say in whether the popup may close.
 */
#include "world/ui/hub/world_builder_hub_popup.h"

namespace Velmora {

REGISTER_COMPONENT(WorldBuilderHubPopup);

void WorldBuilderHubPopup::Launch() {
    AbstractPopupController::Launch();
    if (!m_tabs) return;
    // What is on its way in or out takes no touches.
    m_tabs->PresentingStateChanged.Add(this, [this](bool isPresenting) { SetIsInteractive(!isPresenting); });
    m_tabs->DismissingStateChanged.Add(this, [this](bool isDismissing) { SetIsInteractive(!isDismissing); });
    // Comes last, because Open already raises PresentingStateChanged for the first tab, and the
    // handlers above must hear it.
    m_tabs->Open(*this, m_launchParameters);
}

bool WorldBuilderHubPopup::IsPossibleToClosePopup() const {
    return AbstractPopupController::IsPossibleToClosePopup() && (!m_tabs || m_tabs->IsCurrentTabDismissable());
}

void WorldBuilderHubPopup::HideControls() {
    HideCloseButton();
    SetTabSwitchesVisible(false);
}

void WorldBuilderHubPopup::SetTabSwitchesVisible(bool isVisible) {
    if (m_tabSwitches) m_tabSwitches->SetActive(isVisible);
}

void WorldBuilderHubPopup::OnBackButtonPressed() {
    const ITutorialWatch* tutorials = m_tutorials.Find();
    // Where no tutorial watch is found, the flag alone decides.
    if (IsBackButtonEnabled && !(tutorials && tutorials->HasActiveTutorial()))
        AbstractPopupController::OnBackButtonPressed();
}

}  // namespace Velmora
