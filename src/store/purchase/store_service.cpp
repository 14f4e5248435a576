/*
 * Chooses the shop's content by what the player has spent, and records new purchases for that
 * choice. AddToPurchaseHistory stores each cost in dollars, GetTierValue weighs the stored
 * history, and GetStoreContent picks the tier that fits the value. As amounts are stored in
 * dollars, purchases in different currencies can be weighed together.
 */
#include "store/purchase/store_service.h"

#include <algorithm>

#include "core/purchasing/purchase_platform.h"
#include "core/utils/log_utils.h"
#include "economy/player/economy_models.h"
#include "engine/base/resources.h"
#include "store/purchase/spending_utils.h"

namespace Velmora {

namespace {

std::optional<double> PriceInDollars(const std::string& productId, Decimal price, const std::string& currencyCode,
                                     const StoreSettingsModel* settings, const CurrencyConversionService* currencies) {
    constexpr const char* k_dollars = CurrencyConversionService::CurrencyCode_USD;
    // A price fixed in the settings wins over everything, even over a price that was paid in
    // dollars.
    if (const double* fixed = settings ? settings->pricePointUSD.Find(productId) : nullptr) return *fixed;
    if (currencyCode == k_dollars) return price.ToDouble();
    if (const auto converted =
            currencies ? currencies->ConvertCurrency(currencyCode, price.ToDouble(), k_dollars) : std::nullopt)
        return converted->Value;
    // Without a table of rates, what it costs in dollars is near enough.
    const auto catalogue = engine::Resources::Record<PurchaseCatalogue>(PurchaseCatalogue::k_path);
    const auto listed = std::ranges::find(catalogue->products, productId, &CatalogueProduct::id);
    // A listed price of zero counts as none, so that an unknown price isn't recorded as a free
    // purchase.
    const bool hasPrice = listed != catalogue->products.end() && listed->price > Decimal();
    return hasPrice ? std::optional(listed->price.ToDouble()) : std::nullopt;
}

}  // namespace

Decimal StoreService::GetTierValue() const {
    const auto settings = m_settings.GetDataModelCopy<StoreSettingsModel>();
    const auto* purchases = m_dataModels.TryGetForCurrentPlayer<IAPUserData>();
    // Without settings or purchase data the value is zero, the same as for a player who has spent
    // nothing.
    if (!settings || !purchases) return {};
    return SpendingUtils::TierValue(settings->algorithmIdentifier, settings->algorithmSettings,
                                    purchases->purchaseHistory)
        .value_or(Decimal());
}

std::vector<std::string> StoreService::GetStoreContent() const {
    const auto settings = m_settings.GetDataModelCopy<StoreSettingsModel>();
    if (!settings) return {};
    const auto value = static_cast<float>(GetTierValue().ToDouble());
    std::vector<std::string> content;
    for (auto& tier : settings->tiers) {
        // Stops at the first tier that is too high, so tiers must be listed by ascending minimum.
        // With minimums 0, 5 and 20, a value of 12 gets the content of the second. A value below
        // the first minimum gets none.
        if (tier.minimum > value) break;
        // The content can be moved out because the settings are a copy made for this call.
        content = std::move(tier.content);
    }
    return content;
}

void StoreService::AddToPurchaseHistory(const std::string& productId, Decimal localizedPrice,
                                        const std::string& currencyCode) {
    auto* purchases = m_dataModels.GetForCurrentPlayer<IAPUserData>();
    if (!purchases) return;
    // Done before the price is looked up, so the time of the purchase is kept even when no dollar
    // price is found and the history stays as it was.
    purchases->UpdateLastPurchased(m_clock.UtcNow());
    const auto settings = m_settings.GetDataModelCopy<StoreSettingsModel>();
    const auto dollars = PriceInDollars(productId, localizedPrice, currencyCode, settings.get(), m_currencies);
    if (!dollars) {
        return LogUtils::WarningLog(fmt::format("{} was bought in {}, and {} has no price in dollars for it", productId,
                                                currencyCode, PurchaseCatalogue::k_path));
    }
    purchases->purchaseHistory.AddPurchase(Decimal::From(*dollars));
    // Comes after the new purchase is added, so that the limit on days holds for the history that
    // includes it.
    PurchaseHistory::ClampHistoryDays(purchases->purchaseHistory);
}

}  // namespace Velmora
