/*
 * Hands out the boosts that come free with a certain level, without showing anything at that
 * moment. A progress event starts it: the list for the later display is emptied, then both groups
 * of boosts are checked against the current level. What the inventory accepts also goes on that
 * list.
 */
#include "match3/boosts/silent_level_complete_reward_controller.h"

#include "match3/settings/boosts_settings_models.h"

namespace Velmora::MatchThree {

SilentLevelCompleteRewardController::SilentLevelCompleteRewardController(
    SilentLevelCompleteRewardData& rewardData, ISceneRemoteSettingsDataProvider& sceneRemoteSettings,
    PlayerProvider& playerProvider, LevelConfigurationDataProvider& levelConfiguration, EventNotifier& eventNotifier)
    : m_rewardData(rewardData),
      m_sceneRemoteSettings(sceneRemoteSettings),
      m_playerProvider(playerProvider),
      m_levelConfiguration(levelConfiguration),
      m_eventNotifier(eventNotifier) {
    eventNotifier.AddListener(this, [this](const EventNotifierArgs& args) {
        if (args.EventID == "OnMatchGameLevelProgressUpdated") OnLevelProgressed();
    });
}

SilentLevelCompleteRewardController::~SilentLevelCompleteRewardController() {
    // The listener captures this, so it must not outlive the controller.
    m_eventNotifier.OnEventFiredEvent.RemoveAll(this);
}

void SilentLevelCompleteRewardController::OnLevelProgressed() {
    // Has to come before the granting, or the rewards of an earlier level would be listed again.
    m_rewardData.ClearRewards();
    TryRewardBoosts<BoostsSettingsModel>(BoostsSettingsModel::k_boostIdentifiers);
    TryRewardBoosts<PreGameBoostsSettingsModel>(PreGameBoostsSettingsModel::k_boostIds);
}

template <class Settings, class BoostIDs>
void SilentLevelCompleteRewardController::TryRewardBoosts(const BoostIDs& boostIDs) {
    const auto settings = m_sceneRemoteSettings.GetSettingsData<Settings>();
    for (const char* boostID : boostIDs) {
        const auto* boost = settings->TryGet(boostID);
        // The level must match exactly: a boost with UnlockLevel 12 is rewarded while LevelIndex()
        // is 12, not at 13.
        if (!boost || boost->UnlockLevel != m_levelConfiguration.LevelIndex()) continue;
        for (const PurchasePair& reward : boost->UnlockRewards) {
            // Nobody is shown what he didn't get.
            if (m_playerProvider.Player().Inventory().TryExchange({}, {{reward.ID, reward.Amount}}))
                m_rewardData.AddReward(reward.ID, reward.Amount);
        }
    }
}

}  // namespace Velmora::MatchThree
