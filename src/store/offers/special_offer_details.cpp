/*
 * Fills in what an offer shows beyond its pack; parts that have nothing to say are switched off,
 * such as the timer without a closing time or the original price when none can be worked out.
 */
#include "store/offers/special_offer_details.h"

#include "store/purchase/iap_tier_utils.h"

namespace Velmora {

REGISTER_COMPONENT(SpecialOfferDetails);

void SpecialOfferDetails::Show(const SpecialOffer& offer) {
    m_timer->GetObject().SetActive(offer.closingTime.has_value());
    if (offer.closingTime) m_timer->Setup(*offer.closingTime, "I[LAST_CHANCE]");
    m_saleSticker->Populate("L[SALE_PERCENT]", {{{"PERCENT", std::to_string(offer.percentageDiscount)}}});
    m_previewButton->SetActive(m_world && offer.CanBePreviewed());
    const std::string price = OriginalPriceOf(offer);
    m_originalPrice->GetObject().SetActive(!price.empty());
    m_originalPrice->SetText(price);
}

// Nobody has ever sold it at this price, so it is one that a shop would ask.
std::string SpecialOfferDetails::OriginalPriceOf(const SpecialOffer& offer) const {
    const std::string productID = offer.purchasable.storeIDs.IdFor(k_currentStore);
    const Decimal price = m_purchases->GetProductPrice(productID);
    const int share = 100 - offer.percentageDiscount;
    // Only a discount from 1 to 99 gives a price: 0 would change nothing and 100 would divide by
    // zero. With a discount of 75, a price of 5 is divided by 0.25, and a price point is sought
    // for 20.
    if (share <= 0 || share >= 100 || price == Decimal()) return {};
    const std::string currency = m_purchases->GetProductISOCurrencyCode(productID);
    const Decimal original = m_pricePoints->GetBestPricePoint(price / (Decimal(share) / Decimal(100)), currency);
    return original == Decimal() ? std::string() : IAPTierUtils::FormatPriceForCurrency(original, currency);
}

}  // namespace Velmora
