#include "store/purchase/store_service.h"

#include "economy/player/economy_models.h"
#include "store/purchase/spending_utils.h"

namespace Velmora {

Decimal StoreService::GetTierValue() const {
    const auto settings = m_settings.GetDataModelCopy<StoreSettingsModel>();
    const auto* purchases = m_dataModels.TryGetForCurrentPlayer<IAPUserData>();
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
        if (tier.minimum > value) break;
        content = std::move(tier.content);
    }
    return content;
}

void StoreService::AddToPurchaseHistory(const std::string& productId, Decimal localizedPrice,
                                        const std::string& currencyCode) {
    auto* purchases = m_dataModels.GetForCurrentPlayer<IAPUserData>();
    if (!purchases) return;
    const auto settings = m_settings.GetDataModelCopy<StoreSettingsModel>();
    std::optional<double> dollars;
    if (const double* fixed = settings ? settings->pricePointUSD.Find(productId) : nullptr) {
        dollars = *fixed;
    } else if (currencyCode == CurrencyConversionService::CurrencyCode_USD) {
        dollars = localizedPrice.ToDouble();
    } else if (m_currencies) {
        const auto converted = m_currencies->ConvertCurrency(currencyCode, localizedPrice.ToDouble(),
                                                             CurrencyConversionService::CurrencyCode_USD);
        if (converted) dollars = converted->Value;
    }
    if (!dollars) return;
    purchases->purchaseHistory.AddPurchase(Decimal::From(*dollars));
    purchases->UpdateLastPurchased(m_clock.UtcNow());
    PurchaseHistory::ClampHistoryDays(purchases->purchaseHistory);
}

}  // namespace Velmora
