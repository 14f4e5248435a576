#pragma once

#include "store/offers/special_offer_controller.h"
#include "store/purchase/price_point_extrapolator.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

// What an offer says more than other things for sale: how long it lasts, how much cheaper it is, and what it would cost
// otherwise.
class SpecialOfferDetails : public engine::Component {
public:
    // The player wants to see at home what is in it.
    engine::Event<> OnPreviewRequestedEvent;

    void Show(const SpecialOffer& offer);
    void OnPreviewButtonPressed() { OnPreviewRequestedEvent.Raise(); }

private:
    std::string OriginalPriceOf(const SpecialOffer& offer) const;

    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<UI::LocalisedText> m_saleSticker;
    engine::Ref<UI::LocalisedText> m_originalPrice;
    engine::Ref<engine::Object> m_previewButton;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_world;  // only at home
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<KZRIAPPricePointExtrapolator> m_pricePoints;
    DESCRIBE(SpecialOfferDetails, (engine::Component), m_timer, m_saleSticker, m_originalPrice, m_previewButton,
             OnPreviewButtonPressed)
};

}  // namespace Velmora
