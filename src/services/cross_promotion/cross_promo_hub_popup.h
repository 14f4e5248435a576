/*
 * A popup around the browser of other games, which ties their closing together: it can close only
 * when the browser, if there is one, can be dismissed, and it dismisses the browser's view along
 * with itself. CrossPromoFlowController sets the type before it pushes or queues the popup.
 */
#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "services/cross_promotion/cross_promo_browser.h"

namespace Velmora {

// The popup in which the player sees other games of the house.
class CrossPromoHubPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/CrossPromoBrowser/CrossPromoHub";

    // Why it opens.
    void SetPromoType(CrossPromoSignal::PromotionType type) { m_promoType = type; }

    void Launch() override;
    bool IsPossibleToClosePopup() const override {
        return AbstractPopupController::IsPossibleToClosePopup() && (!m_browser || m_browser->IsDismissable());
    }

protected:
    void OnBeginDismissing() override {
        // The browser may be null here, just as in the test above.
        if (m_browser) m_browser->DismissView(false, {});
    }

private:
    engine::TemplateLink m_browserTemplate;
    engine::Ref<engine::Object> m_contentRoot;
    engine::Ref<CrossPromoBrowserViewController> m_browser;
    CrossPromoSignal::PromotionType m_promoType = CrossPromoSignal::PromotionType::Manual;
    engine::Inject<CrossPromoFlowController> m_flow;
    DESCRIBE(CrossPromoHubPopup, (AbstractPopupController), m_browserTemplate, m_contentRoot)
};

}  // namespace Velmora
