#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/toggle.h"
#include "services/consent/gdpr_service.h"
#include "store/purchase/restore/restore_purchases_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// The game's version, what the player agreed to, the one consent that can be taken back, and the way to what he has
// bought before.
class AboutInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/AboutInfoPopup";

    void Launch() override;
    bool IsClosableByUser() const override { return true; }
    std::string TryGetReasonForPopup() const override { return "launched_from_settings"; }

    void OnTermsPressed();
    void OnPrivacyPolicyPressed();
    void OnTargetedAdsChanged(bool isOn);
    void OnRestorePurchasesPressed();

private:
    engine::Ref<UI::LocalisedText> m_versionText;
    engine::Ref<engine::Toggle> m_targetedAdsSwitch;
    engine::Inject<GdprService> m_gdprService;
    engine::Inject<RestorePurchasesController> m_restorePurchasesController;
    DESCRIBE(AboutInfoPopup, (AbstractPopupController), m_versionText, m_targetedAdsSwitch, OnTermsPressed,
             OnPrivacyPolicyPressed, OnTargetedAdsChanged, OnRestorePurchasesPressed)
};

}  // namespace Velmora
