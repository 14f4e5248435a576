#pragma once

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/settings/purchasable_models.h"

namespace Velmora {

// What can be bought with items and what is in each bundle.
struct EconomySettingsModel : SettingsModel<EconomySettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.economy-settings-model.v3";
    static constexpr const char* k_currencyCodeUSD = "USD";

    engine::OrderedMap<std::string, GameCurrencyPurchasableModel> gameCurrencyPurchaseable;
    engine::OrderedMap<std::string, PurchasableBundleModel> purchasebaleBundles;  // stored blocks spell it so

    // None for an unknown identifier.
    const PurchasableBundleModel* TryGetBundle(const std::string& identifier) const {
        return purchasebaleBundles.Find(identifier);
    }
    const GameCurrencyPurchasableModel* TryGet(const std::string& identifier) const {
        return gameCurrencyPurchaseable.Find(identifier);
    }

    DESCRIBE(EconomySettingsModel, (GameSettingsDataModel), gameCurrencyPurchaseable, purchasebaleBundles)
};

}  // namespace Velmora
