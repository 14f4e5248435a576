#pragma once

#include <string>
#include <vector>

#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// One size of a vault. Tiers count from 1.
struct VaultTierSettingsModel {
    std::string TierIdentifier;
    int TierIndex = 0;
    std::string PurchaseableIdentifier;  // what opens it, among the IAPData
    int StartingCoins = 0;
    int MinCoins = 0;                                         // with so many it can be opened
    int MaxCoins = 0;                                         // it holds no more
    float CoinMultiplier = 0;                                 // the share of a level's coins that goes in
    std::vector<RawPrerequisite> TierSelectionPrerequisites;  // to begin with it
    std::vector<RawPrerequisite> TierPromotionPrerequisites;  // to go on from it, once it was bought

    DESCRIBE(VaultTierSettingsModel, (), TierIdentifier, TierIndex, PurchaseableIdentifier, StartingCoins, MinCoins,
             MaxCoins, CoinMultiplier, TierSelectionPrerequisites, TierPromotionPrerequisites)
};

struct SingleVaultEventSettingsModel {
    std::string VaultIdentifier;
    Nullable<TimeSpan> TimeLeftBeforeWarning;  // from then on its icon says that it closes soon
    bool EndVaultOnLastTierPurchase = false;
    std::vector<VaultTierSettingsModel> Tiers;
    int Priority = 0;

    // The first of this number, or none.
    const VaultTierSettingsModel* TryGetTier(int tierIndex) const {
        const auto found = std::ranges::find(Tiers, tierIndex, &VaultTierSettingsModel::TierIndex);
        return found == Tiers.end() ? nullptr : &*found;
    }

    DESCRIBE(SingleVaultEventSettingsModel, (), VaultIdentifier, TimeLeftBeforeWarning, EndVaultOnLastTierPurchase,
             Tiers, Priority)
};

// All vaults, by the ids that timed items give them. When one is on stands with the other timed items.
struct VaultEventSettingsModel : SettingsModel<VaultEventSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.vault-event-settings-model.v3";

    int MaxActiveVaults = 1;  // below 0: as many as there are
    engine::OrderedMap<std::string, SingleVaultEventSettingsModel> VaultEventData;

    DESCRIBE(VaultEventSettingsModel, (GameSettingsDataModel), MaxActiveVaults, VaultEventData)
};

}  // namespace Velmora
