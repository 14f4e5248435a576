#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// What the shop shows first to who has spent at least so many dollars.
struct SpendingTierSettingsModel {
    float minimum = 0;
    std::vector<std::string> content;  // identifiers of purchasables
    DESCRIBE(SpendingTierSettingsModel, (), minimum, content)
};

// At how much of the player's history a spending algorithm looks.
struct AlgorithmSettingsModel {
    int focusedNumberOfPurchases = 0;
    int focusedNumberOfDays = 0;
    DESCRIBE(AlgorithmSettingsModel, (), focusedNumberOfPurchases, focusedNumberOfDays)
};
using AlgorithmSettings = engine::OrderedMap<std::string, AlgorithmSettingsModel>;  // by the algorithm's name

// Chooses what the shop offers to whom.
struct StoreSettingsModel : SettingsModel<StoreSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.store-settings-model.v1";

    std::vector<SpendingTierSettingsModel> tiers;           // the lowest first
    engine::OrderedMap<std::string, double> pricePointUSD;  // by product; others are converted
    AlgorithmSettings algorithmSettings;
    std::string algorithmIdentifier;  // one of SpendingUtils

    DESCRIBE(StoreSettingsModel, (GameSettingsDataModel), tiers, pricePointUSD, algorithmSettings, algorithmIdentifier)
};

}  // namespace Velmora
