#pragma once

#include "store/offers/special_offer_controller.h"
#include "store/purchase/price_point_extrapolator.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

// What an offer says more than other things for sale: how long it lasts, how much cheaper it is, and what it would cost
// otherwise.
class SpecialOfferDetails : public engine::Component {
public:
    void Show(const SpecialOffer& offer);

private:
    std::string OriginalPriceOf(const SpecialOffer& offer) const;

    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<UI::LocalisedText> m_saleSticker;
    engine::Ref<UI::LocalisedText> m_originalPrice;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<KZRIAPPricePointExtrapolator> m_pricePoints;
    DESCRIBE(SpecialOfferDetails, (engine::Component), m_timer, m_saleSticker, m_originalPrice)
};

}  // namespace Velmora
