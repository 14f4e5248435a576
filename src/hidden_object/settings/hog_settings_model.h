#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/inventory/item_information.h"
#include "progression/raw_prerequisite.h"

namespace Velmora::HiddenObject {

// Fewer missed taps, more points.
struct AccuracyBonusConfig {
    int BaseScore = 2000;
    int LossPerMiss = 250;
    int MaxTapsMissed = 0;  // that still count as perfect
    DESCRIBE(AccuracyBonusConfig, (), BaseScore, LossPerMiss, MaxTapsMissed)
};

// Every find counts, and more in a row count more.
struct ComboBonusConfig {
    int BaseScore = 1000;
    int MaxStreak = 12;
    int MaxMultiplier = 10;  // of longer streaks
    float Timeout = 3;       // seconds between two finds of a streak
    std::map<int, int> ComboMultipliers{{0, 1}, {1, 1}, {2, 2}, {3, 3},   {4, 5},   {5, 5},  {6, 6},
                                        {7, 7}, {8, 8}, {9, 9}, {10, 10}, {11, 10}, {12, 10}};
    DESCRIBE(ComboBonusConfig, (), BaseScore, MaxStreak, MaxMultiplier, Timeout, ComboMultipliers)
};

// Who needs no help gets the most.
struct HintsBonusConfig {
    int BaseScore = 1000;
    int DefaultMultiplier = 0;  // for more hints than the table has
    std::map<int, int> HintsToMultipliers{{0, 4}, {1, 2}, {2, 1}};
    DESCRIBE(HintsBonusConfig, (), BaseScore, DefaultMultiplier, HintsToMultipliers)
};

struct TimeBonusConfig {
    int TimeBaseScore = 5000;
    int TimeLossPerSecond = 100;
    float PerfectTime = 30;  // seconds
    DESCRIBE(TimeBonusConfig, (), TimeBaseScore, TimeLossPerSecond, PerfectTime)
};

// How many things a replay asks for, and how many of them the player has not looked for before.
struct ItemsPickingConfig {
    int NumPickUnused = 0;     // of earlier mastery levels
    int NumPickNewUnused = 0;  // that this mastery level brings
    int NumPickTotal = 0;
    DESCRIBE(ItemsPickingConfig, (), NumPickUnused, NumPickNewUnused, NumPickTotal)
};

struct RewardConfig {
    std::vector<std::vector<ItemInformation>> RewardsForMasteryLevels;  // the first for mastery level 1
    DESCRIBE(RewardConfig, (), RewardsForMasteryLevels)
};

struct LevelConfig {
    HiddenObject::RewardConfig RewardConfig;
    DESCRIBE(LevelConfig, (), RewardConfig)
};

// Everything that operators may tune in hidden-object scenes.
struct HOGSettingsModel : SettingsModel<HOGSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.hog-settings-model.v1";

    std::vector<TypedPrerequisite> UnlockPrerequisites;  // of the replay list
    int InitialRevealedLevels = 2;
    // How an amount of energy is split into icons that fly.
    int MaxAmountOfCurrencies = 5;
    int MinValuePerCurrency = 5;
    float TimeBetweenCurrencies = 0.5f;  // seconds
    float TravelDuration = 0.25f;        // seconds
    // By mastery level; the last entry counts for all further ones.
    std::vector<std::vector<ItemInformation>> ReplayPrices{
        {{"Energy", 10}}, {{"Energy", 10}}, {{"Energy", 15}}, {{"Energy", 15}}, {{"Energy", 20}}};
    AccuracyBonusConfig AccuracyBonus;
    ComboBonusConfig ComboBonus;
    HintsBonusConfig HintsBonus;
    TimeBonusConfig TimeBonus;
    std::vector<ItemsPickingConfig> ItemsPicking{{0, 1, 8}};
    LevelConfig DefaultLevelConfig{{{{{"Coin", 100}},
                                     {{"BoostM3InGameFreeSwap", 3}},
                                     {{"BoostM3InGameRemoveOne", 3}},
                                     {{"BoostM3InGameRemoveMultiple", 3}},
                                     {{"Coin", 1000}}}}};
    std::map<std::string, LevelConfig> LevelConfigs;

    const std::vector<ItemInformation>& PricesFor(int masteryLevel) const;
    const ItemsPickingConfig& PickingFor(int masteryLevel) const;
    // None when the level has no config of its own.
    const LevelConfig* FindLevelConfig(const std::string& levelId) const;

    DESCRIBE(HOGSettingsModel, (GameSettingsDataModel), UnlockPrerequisites, InitialRevealedLevels,
             MaxAmountOfCurrencies, MinValuePerCurrency, TimeBetweenCurrencies, TravelDuration, ReplayPrices,
             AccuracyBonus, ComboBonus, HintsBonus, TimeBonus, ItemsPicking, DefaultLevelConfig, LevelConfigs)
};

// The amount of energy in a price; 0 when it holds none.
int EnergyIn(const std::vector<ItemInformation>& price);

}  // namespace Velmora::HiddenObject
