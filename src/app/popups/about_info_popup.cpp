/*
 * Fills in the version and the consent switch at launch, and passes what the player presses on to
 * the consent and restore services. It keeps no copy of the consent: the switch is read from
 * GdprService, and each change goes straight back there.
 */
#include "app/popups/about_info_popup.h"

#include "core/popups/popup_manager.h"
#include "core/utils/build_info.h"

namespace Velmora {

REGISTER_COMPONENT(AboutInfoPopup);

void AboutInfoPopup::Launch() {
    AbstractPopupController::Launch();
    if (m_versionText)
        m_versionText->Populate("H[VERSION_NO]", {{{"VERSION", BuildManager::Data().ApplicationVersion}}});
    // Set silently, so that showing the stored answer isn't taken for a new one by
    // OnTargetedAdsChanged.
    if (m_targetedAdsSwitch) m_targetedAdsSwitch->SetOnSilently(m_gdprService->GetTargetedAdsConsentGiven());
}

void AboutInfoPopup::OnTermsPressed() {
    PlaySound("ui_select");
    // Without a popup manager the press only makes its sound.
    if (manager) m_gdprService->ShowTermsOfService(*manager);
}

void AboutInfoPopup::OnPrivacyPolicyPressed() {
    PlaySound("ui_select");
    if (manager) m_gdprService->ShowPrivacyPolicy(*manager);
}

void AboutInfoPopup::OnTargetedAdsChanged(bool isOn) {
    m_gdprService->SetConsent("targeted-ads", isOn ? ConsentType::Given : ConsentType::Denied);
}

void AboutInfoPopup::OnRestorePurchasesPressed() {
    PlaySound("ui_select");
    if (manager) m_restorePurchasesController->RequestRestorePurchases(*manager);
}

}  // namespace Velmora
