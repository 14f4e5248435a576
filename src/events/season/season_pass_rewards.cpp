/*
 * Grants the gifts of a season's tiers and records them as taken, finds out whether a product
 * sells a season's pass, and opens hidden-object scenes that come as gifts. CollectAll goes
 * through Collect for each reward, so single and joint collecting obey the same checks.
 */
#include "events/season/season_pass_rewards.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/replay/hog_replayable_reward.h"

namespace Velmora {

using HiddenObject::HOGReplayableRewardUtils;

std::vector<ItemInformation> SeasonPassRewards::Collect(SeasonPassEventData& season,
                                                        const SeasonPassTierReward& reward) const {
    // Asked before anything changes, so a refused reward returns an empty list and leaves player
    // and season as they were.
    if (!season.CanCollect(reward)) return {};
    const std::vector<ItemInformation> rewards = reward.AllRewards();
    // What isn't given with the rest would be lost.
    for (const ItemInformation& item : rewards) {
        if (m_rewardHandler.CanHandle(item)) continue;
        LogUtils::ErrorLog(fmt::format("Nobody knows {}, which is in {}", item.ItemID, reward.ID()));
        return {};
    }
    std::vector<ItemInformation> granted;
    {
        // Before the gift opens, so that closing the game meanwhile neither loses it nor gives it twice.
        const engine::JointWrite together;
        granted = m_playerProvider.Player().AddRewards(rewards, false);
        // A reward without items passes and is marked as collected. Only when there were items and
        // none was given does this count as failure, and the return comes before the marking, so
        // the gift can be tried again.
        if (granted.empty() && !rewards.empty()) {
            LogUtils::ErrorLog("Nothing could be given of " + reward.ToString(TierRewardState::Unlocked));
            return {};
        }
        // Marking and saving must stay in the same joint write as the grant above.
        season.MarkAsCollected(reward);
        season.RequestSave();
    }
    m_seasons.UpdateAnalyticsUserProperties();
    return granted;
}

std::vector<ItemInformation> SeasonPassRewards::CollectAll(SeasonPassEventData& season) const {
    // Spans all tiers, so the joint writes that Collect opens are nested in this one.
    const engine::JointWrite together;
    engine::OrderedMap<std::string, int> amounts;
    // One gift may open the next.
    for (const SeasonPassTier& tier : season.Tiers) {
        for (const SeasonPassTierReward* reward : {&tier.FreeReward, &tier.PremiumReward}) {
            // Adds up by item ID: 50 of an item in one tier and 30 in another come out as one
            // entry of 80.
            for (const ItemInformation& item : Collect(season, *reward)) amounts[item.ItemID] += item.Quantity;
        }
    }
    std::vector<ItemInformation> granted;
    for (const auto& [id, amount] : amounts) granted.push_back({id, amount});
    return granted;
}

bool SeasonPassRewards::IsPassSoldIn(const std::string& purchasable, const SeasonPassEventData& season) const {
    // Both must hold for the same product: the identifier matches, and its contents include the
    // pass of this very season.
    return std::ranges::any_of(m_purchases.ProductInformation(), [&](const KZRIAPProductInformation& product) {
        return product.purchaseableIdentifier == purchasable &&
               std::ranges::find(product.contentList, season.PremiumPassUnlockableID(), &ItemInformation::ItemID) !=
                   product.contentList.end();
    });
}

const SeasonPassEventData* HOGReplayableRewardHandlingStrategy::FindSeason(const std::string& itemId) const {
    const auto level = HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(itemId);
    if (!level) return nullptr;
    for (const SeasonPassEventData* season : m_seasons->GetEvents()) {
        // Free and premium rewards both count, and the first season that has the level in either
        // is taken.
        const bool hasLevel = std::ranges::any_of(season->Tiers, [&level](const SeasonPassTier& tier) {
            return tier.FreeReward.HOGMasteryID == *level || tier.PremiumReward.HOGMasteryID == *level;
        });
        if (hasLevel) return season;
    }
    return nullptr;
}

bool HOGReplayableRewardHandlingStrategy::Handle(const ItemInformation& item, bool) {
    // Needs an item that CanHandleID has accepted, since the decoded level and the season found
    // are used without another check.
    const std::string level = *HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(item.ItemID);
    m_hogManager->PermanentlySetVisibilityStateOfVirtualHogInBrowser(FindSeason(item.ItemID)->HOGPath(), level, true);
    m_hogManager->UnlockHogReplay(level);
    return true;
}

}  // namespace Velmora
