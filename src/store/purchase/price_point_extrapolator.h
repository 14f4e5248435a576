#pragma once

#include <map>

#include "content/content_abstraction_system.h"
#include "store/purchase/game_iap_service.h"
#include "store/purchase/price_points.h"

namespace Velmora {

// Finds a believable price for what was never sold at it, such as an offer's price without the offer. For a currency
// whose price points don't lie in content (DATA/IAPTiers), it learns from the prices of what the game sells.
class KZRIAPPricePointExtrapolator {
public:
    KZRIAPPricePointExtrapolator(Content::ContentAbstractionSystem& content, GameIapService& purchases)
        : m_content(content), m_purchases(purchases) {}

    Decimal GetBestPricePoint(Decimal speculativePrice, const std::string& currencyCode) {
        return GetTierSetForCurrencyCode(currencyCode).GetBestTier(speculativePrice);
    }
    // The same one for the whole run, whatever becomes of the prices.
    const IAPTierSet& GetTierSetForCurrencyCode(const std::string& currencyCode);

private:
    std::unique_ptr<IAPTierSet> MakeTierSet(const std::string& currencyCode);
    // By a file's name in DATA/IAPTiers; none when it is missing or broken.
    std::optional<std::vector<Decimal>> TryGetPricePoints(const std::string& name);

    Content::ContentAbstractionSystem& m_content;
    GameIapService& m_purchases;
    std::map<std::string, std::unique_ptr<IAPTierSet>> m_tierSets;
};

}  // namespace Velmora
