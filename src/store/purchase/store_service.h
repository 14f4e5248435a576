#pragma once

#include <string>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/decimal.h"
#include "economy/settings/currency_conversion_service.h"
#include "store/purchase/store_settings_model.h"

namespace Velmora {

// Knows what the player has spent, and what the shop shows him first for it.
class StoreService {
public:
    StoreService(GlobalRemoteSettingsProvider& settings, GameDataModelProvider& dataModels,
                 ServerSyncedTimeService& clock, CurrencyConversionService* currencies)
        : m_settings(settings), m_dataModels(dataModels), m_clock(clock), m_currencies(currencies) {}

    // What the player has spent, in dollars, as the shop's algorithm weighs it.
    Decimal GetTierValue() const;
    // Identifiers of purchasables in their order; none when the settings have nothing for this player.
    std::vector<std::string> GetStoreContent() const;
    // A price that nobody can turn into dollars is left out.
    void AddToPurchaseHistory(const std::string& productId, Decimal localizedPrice, const std::string& currencyCode);

private:
    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_dataModels;
    ServerSyncedTimeService& m_clock;
    CurrencyConversionService* m_currencies;
};

}  // namespace Velmora
