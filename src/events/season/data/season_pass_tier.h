#pragma once

#include <string>
#include <vector>

#include "events/season/data/season_pass_files.h"

namespace Velmora {

// The two rows of gifts: one for everybody, one for who has the pass.
enum class TierRewardType { Free, Premium };
DESCRIBE_ENUM(TierRewardType, Free, Premium)
enum class TierRewardState { Locked, Unlocked, Collected };
DESCRIBE_ENUM(TierRewardState, Locked, Unlocked, Collected)
// How a gift is shown; it follows from what is in it.
enum class TierRewardViewType {
    NoRewards,
    WorldBuilderItem,
    HOGUnlocked,
    SingleBasicReward,
    DoubleBasicReward,
    FreeRewardChest,
    PremiumRewardChest,
    GrandPrizeRewardChest
};
DESCRIBE_ENUM(TierRewardViewType, NoRewards, WorldBuilderItem, HOGUnlocked, SingleBasicReward, DoubleBasicReward,
              FreeRewardChest, PremiumRewardChest, GrandPrizeRewardChest)

// The gift of one tier in one of the rows.
struct SeasonPassTierReward {
    TierRewardType TierType = TierRewardType::Free;
    int TierIndex = 0;
    std::string TierID;  // stays the same when other tiers come before it
    std::vector<ItemInformation> ItemRewards;
    bool IsGiftbox = false;
    std::string HOGMasteryID, WBUnlockableID, Series;

    // "Premium_3", by which the save knows it.
    std::string ID() const;
    // The small story that comes before the gift. Only free ones may have one.
    std::string TaskID() const;
    bool HasRewards() const { return !WBUnlockableID.empty() || !HOGMasteryID.empty() || !ItemRewards.empty(); }
    // Things for the world and scenes too, each as one item.
    std::vector<ItemInformation> AllRewards() const;
    // What can't be shown counts as no reward; the log says so if it is to.
    TierRewardViewType ViewType(bool reportsErrors = true) const;
    std::string ToString(TierRewardState state) const;
};

struct SeasonPassTier {
    int Index = 0;
    int TokensNeeded = 0;       // from the tier before it
    int TotalTokensNeeded = 0;  // from the season's beginning
    SeasonPassTierReward FreeReward, PremiumReward;
    SeasonPassDependencyData Dependencies;

    // What its gifts need, and what the files say besides.
    SeasonPassDependencyData CombinedDependencyData() const;
};

// The order in which the offer in mid-season shows what the player has missed.
class SeasonPassEventUtils {
public:
    static constexpr float k_HOGScenePriority = 1;
    static constexpr float k_WBItemPriority = 2;
    static constexpr float k_boostsPriority = 3;
    static constexpr float k_coinsPriority = 4;
    static constexpr float k_unlimitedBoostsPriority = 5;
    static constexpr float k_giftBoxPriority = 6;
    static constexpr float k_fallbackPriority = 7;

    static float CalculateSeasonPassRewardPriorityForMidEventPurchasePopup(const SeasonPassTierReward& reward);
    static void SortRewardListForMidEventPurchasePopup(std::vector<SeasonPassTierReward>& rewards);
};

}  // namespace Velmora
