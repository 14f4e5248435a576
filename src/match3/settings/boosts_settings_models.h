#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/settings/purchasable_models.h"

namespace Velmora {

// The boosts that are used on the board, by their item ids.
struct BoostSettingsModel {
    int UnlockLevel = 0;  // from this level on it can be used
    std::string NameLocaKey;
    std::string DescLocaKey;
    std::string GridActionID;
    std::vector<PurchasePair> UnlockRewards;  // for winning that level
    DESCRIBE(BoostSettingsModel, (), UnlockLevel, NameLocaKey, DescLocaKey, GridActionID, UnlockRewards)
};

struct BoostsSettingsModel : SettingsModel<BoostsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.boosts-settings-model.v2";
    // In the order of their places on the screen.
    static constexpr std::array k_boostIdentifiers{ItemBankTypes::k_boostM3InGameRemoveOne,
                                                   ItemBankTypes::k_boostM3InGameRemoveMultiple,
                                                   ItemBankTypes::k_boostM3InGameFreeSwap};

    engine::OrderedMap<std::string, BoostSettingsModel> Boosts;

    // None for a boost without settings.
    const BoostSettingsModel* TryGet(const std::string& boostID) const { return Boosts.Find(boostID); }
    // Under which the economy sells a boost of either kind.
    static std::string GetBundleID(const std::string& boostID) { return "Hud" + boostID; }

    DESCRIBE(BoostsSettingsModel, (GameSettingsDataModel), Boosts)
};

// The boosts that are chosen before a level.
struct PreGameBoostSettingModel {
    std::string BoostType;
    std::string NameLocalisationKey;
    std::string DescriptionLocalisationKey;
    int UnlockLevel = 0;  // from the level behind this one on it can be used
    std::vector<PurchasePair> UnlockRewards;
    DESCRIBE(PreGameBoostSettingModel, (), BoostType, NameLocalisationKey, DescriptionLocalisationKey, UnlockLevel,
             UnlockRewards)
};

struct PreGameBoostsSettingsModel : SettingsModel<PreGameBoostsSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.pre-game-boosts-settings-model.v5";
    // In the order of their places on the screen.
    static constexpr std::array k_boostIds{ItemBankTypes::k_boostM3PreGameDoubleRocket,
                                           ItemBankTypes::k_boostM3PreGameAreaBomb,
                                           ItemBankTypes::k_boostM3PreGameColourBomb};

    engine::OrderedMap<std::string, PreGameBoostSettingModel> Boosts;
    std::vector<int> AdsLevelBlacklist;  // levels that are played without these boosts

    const PreGameBoostSettingModel* TryGet(const std::string& boostID) const { return Boosts.Find(boostID); }
    static std::string GetUnlimitedItemKey(const std::string& boostID) { return boostID + "Unlimited"; }

    DESCRIBE(PreGameBoostsSettingsModel, (GameSettingsDataModel), Boosts, AdsLevelBlacklist)
};

// How any boost is called and what it does, by the keys of the texts. Empty for unknown ones.
struct BoostTexts {
    std::string titleKey;
    std::string descriptionKey;

    template <class RemoteSettings>
    static BoostTexts Find(const RemoteSettings& settings, const std::string& boostID) {
        const auto onBoard = settings.template GetDataModelCopy<BoostsSettingsModel>();
        if (const auto* boost = onBoard ? onBoard->TryGet(boostID) : nullptr)
            return {boost->NameLocaKey, boost->DescLocaKey};
        const auto beforeLevel = settings.template GetDataModelCopy<PreGameBoostsSettingsModel>();
        if (const auto* boost = beforeLevel ? beforeLevel->TryGet(boostID) : nullptr)
            return {boost->NameLocalisationKey, boost->DescriptionLocalisationKey};
        return {};
    }
};

}  // namespace Velmora
