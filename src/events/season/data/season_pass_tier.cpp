/*
 * Describes the gifts of a season's tiers and decides how each is shown. ViewType derives the look
 * from a gift's contents, and the priority for the mid-season offer builds on that result before
 * it looks at single items. ToString writes a gift out for the log, and a tier gathers from both
 * its gifts what must be loaded for them.
 */
#include "events/season/data/season_pass_tier.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "hidden_object/replay/hog_replayable_reward.h"

namespace Velmora {

std::string SeasonPassTierReward::ID() const { return fmt::format("{}_{}", engine::EnumName(TierType), TierID); }

std::string SeasonPassTierReward::TaskID() const {
    return TierType == TierRewardType::Free ? fmt::format("T[TIER_{}]", TierID) : std::string();
}

std::vector<ItemInformation> SeasonPassTierReward::AllRewards() const {
    std::vector<ItemInformation> all;
    // The world item comes first, then the scene, then the plain items in their own order.
    if (!WBUnlockableID.empty()) all.push_back({WBUnlockableID, 1});
    if (!HOGMasteryID.empty())
        all.push_back({HiddenObject::HOGReplayableRewardUtils::EncodeHOGReplayableInItemID(HOGMasteryID), 1});
    all.insert(all.end(), ItemRewards.begin(), ItemRewards.end());
    return all;
}

// The first match wins, so a gift box with one item is a chest, not a single reward. An empty box
// has no rewards. Three plain items without a box fit nothing and end in the log.
TierRewardViewType SeasonPassTierReward::ViewType(bool reportsErrors) const {
    using enum TierRewardViewType;
    if (!HasRewards()) return NoRewards;
    if (!WBUnlockableID.empty()) return WorldBuilderItem;
    if (!HOGMasteryID.empty()) return HOGUnlocked;
    if (IsGiftbox) return TierType == TierRewardType::Free ? FreeRewardChest : PremiumRewardChest;
    if (ItemRewards.size() == 1) return SingleBasicReward;
    if (ItemRewards.size() == 2) return DoubleBasicReward;
    if (reportsErrors)
        LogUtils::ErrorLog("Could not derive TierRewardViewType from " + ToString(TierRewardState::Locked));
    return NoRewards;
}

std::string SeasonPassTierReward::ToString(TierRewardState state) const {
    // ViewType is asked without error reports here, because its report calls ToString and the two
    // would call each other without end.
    std::string text = fmt::format(
        "TierReward {} {} {} {}\nViewType: {}\nIsChest: {}\nWBUnlockableID: {}\n"
        "HOGMasteryID: {}\nItemRewards:",
        ID(), TierIndex, engine::EnumName(TierType), engine::EnumName(state), engine::EnumName(ViewType(false)),
        IsGiftbox, WBUnlockableID, HOGMasteryID);
    for (const ItemInformation& item : ItemRewards) text += "\n\t" + item.ToString();
    return text;
}

SeasonPassDependencyData SeasonPassTier::CombinedDependencyData() const {
    SeasonPassDependencyData data;
    for (const SeasonPassTierReward* reward : {&FreeReward, &PremiumReward}) {
        if (const auto look = WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(reward->WBUnlockableID)) {
            // The look-up itself makes the entry, so a collection without a plot is still listed,
            // with an empty list.
            auto& plots = data.WorldBuilderCollections[look->collection];
            if (!look->plot.empty()) plots.push_back(look->plot);
        }
        if (!reward->HOGMasteryID.empty()) data.HOGLevels.push_back(reward->HOGMasteryID);
    }
    data.Merge(Dependencies);
    return data;
}

float SeasonPassEventUtils::CalculateSeasonPassRewardPriorityForMidEventPurchasePopup(
    const SeasonPassTierReward& reward) {
    const auto hasOneOf = [&reward](const auto& ids) {
        return std::ranges::any_of(reward.ItemRewards, [&ids](const ItemInformation& item) {
            return std::ranges::find(ids, item.ItemID) != ids.end();
        });
    };
    // World items and scenes are told apart before boxes, and boxes before their contents.
    // Unlimited boosts are tested before limited ones, so a gift with both counts as 5, not 3.
    const auto base = [&] {
        const TierRewardViewType type = reward.ViewType(false);
        if (type == TierRewardViewType::WorldBuilderItem) return k_WBItemPriority;
        if (type == TierRewardViewType::HOGUnlocked) return k_HOGScenePriority;
        if (reward.IsGiftbox) return k_giftBoxPriority;
        if (hasOneOf(ItemBankTypes::k_unlimitedBoostTypes)) return k_unlimitedBoostsPriority;
        if (hasOneOf(ItemBankTypes::k_limitedBoostTypes)) return k_boostsPriority;
        if (hasOneOf(ItemBankTypes::k_coinTypes)) return k_coinsPriority;
        return k_fallbackPriority;
    };
    // Within one kind the earlier tier comes first: coins at tier 12 give 4.0012, after coins at
    // tier 3 with 4.0003 and still before any unlimited boost at 5.
    constexpr float k_perTier = 0.0001f;
    return base() + static_cast<float>(reward.TierIndex) * k_perTier;
}

void SeasonPassEventUtils::SortRewardListForMidEventPurchasePopup(std::vector<SeasonPassTierReward>& rewards) {
    // Lowest value first. Gifts with equal values, such as coins in both rows of one tier, keep
    // the order they came in.
    std::ranges::stable_sort(rewards, {}, &CalculateSeasonPassRewardPriorityForMidEventPurchasePopup);
}

}  // namespace Velmora
