/*
 * Writes a price with the pattern and number format of the culture found for its currency, or as
 * the bare decimal.
 */
#include "store/purchase/iap_tier_utils.h"

#include "services/localisation/culture_info.h"

namespace Velmora {

std::string IAPTierUtils::FormatPriceForCurrency(Decimal price, const std::string& currencyCode) {
    const auto culture = Core::Localisation::CultureInfo::FindForCurrency(currencyCode);
    return culture ? FormatText(culture->PricePattern, {price.ToDouble()}, culture->Numbers) : price.ToText();
}

}  // namespace Velmora
