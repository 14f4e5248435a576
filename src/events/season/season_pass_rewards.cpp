#include "events/season/season_pass_rewards.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/storage/joint_write.h"
#include "hidden_object/replay/hog_replayable_reward.h"

namespace Velmora {

using HiddenObject::HOGReplayableRewardUtils;

SeasonPassRewards::SeasonPassRewards(SeasonPassEventController& seasons, GameIapService& purchases,
                                     GlobalRemoteSettingsProvider& settings, GameDataModelProvider& models,
                                     PlayerProvider& playerProvider, const GeneralRewardHandler& rewardHandler)
    : m_seasons(seasons),
      m_settings(settings),
      m_models(models),
      m_playerProvider(playerProvider),
      m_rewardHandler(rewardHandler) {
    purchases.GrantingEvent.Add(this, &SeasonPassRewards::OnGranting);
}

std::vector<ItemInformation> SeasonPassRewards::Collect(SeasonPassEventData& season,
                                                        const SeasonPassTierReward& reward) const {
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
        if (granted.empty() && !rewards.empty()) {
            LogUtils::ErrorLog("Nothing could be given of " + reward.ToString(TierRewardState::Unlocked));
            return {};
        }
        season.MarkAsCollected(reward);
        season.RequestSave();
    }
    m_seasons.UpdateAnalyticsUserProperties();
    return granted;
}

// Whatever the shop sells as a pass is one for the season that the player is in.
void SeasonPassRewards::OnGranting(const GrantedPurchase& bought) {
    const auto settings = m_settings.GetDataModelCopy<IAPSettingsModel>();
    const auto* product = settings ? settings->TryGet(bought.information.purchaseableIdentifier) : nullptr;
    if (!product || product->viewData.type != StoreFrontItemType::PremiumPassPack) return;
    const std::string theme = ThemeOfPass();
    if (theme.empty()) return LogUtils::ErrorLog(bought.product.id + " was paid, but there is no season");
    m_playerProvider.Player().AddRewards({{SeasonPassEventData::PremiumPassUnlockableID(theme), 1}}, false);
}

// A payment may arrive after a restart, when no season stands yet, or when it is over.
std::string SeasonPassRewards::ThemeOfPass() const {
    if (const SeasonPassEventData* season = m_seasons.GetActiveEvent()) return season->Theme;
    const auto* progress = m_models.TryGetForCurrentPlayer<SeasonPassProgressModel>();
    std::string theme;
    bool isArchived = true;
    for (const auto& [id, season] : progress ? progress->Events : decltype(progress->Events)()) {
        if (season.IsArchived && !isArchived) continue;
        theme = season.Theme;
        isArchived = season.IsArchived;
    }
    return theme;
}

const SeasonPassEventData* HOGReplayableRewardHandlingStrategy::FindSeason(const std::string& itemId) const {
    const auto level = HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(itemId);
    if (!level) return nullptr;
    for (const SeasonPassEventData* season : m_seasons->GetEvents()) {
        const bool hasLevel = std::ranges::any_of(season->Tiers, [&level](const SeasonPassTier& tier) {
            return tier.FreeReward.HOGMasteryID == *level || tier.PremiumReward.HOGMasteryID == *level;
        });
        if (hasLevel) return season;
    }
    return nullptr;
}

bool HOGReplayableRewardHandlingStrategy::Handle(const ItemInformation& item, bool) {
    const std::string level = *HOGReplayableRewardUtils::TryDecodeHOGReplayableFromItemID(item.ItemID);
    m_hogManager->PermanentlySetVisibilityStateOfVirtualHogInBrowser(FindSeason(item.ItemID)->HOGPath(), level, true);
    m_hogManager->UnlockHogReplay(level);
    return true;
}

}  // namespace Velmora
