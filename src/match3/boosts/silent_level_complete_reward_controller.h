#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "core/utils/event_notifier.h"
#include "economy/player/player.h"
#include "match3/levels/level_configuration_data_provider.h"

namespace Velmora::MatchThree {

// The boosts that came with the last new level, until the player has been shown them outside the match.
class SilentLevelCompleteRewardData {
public:
    bool HasRewards() const { return !m_rewards.empty(); }
    const std::vector<ItemInformation>& GetRewards() const { return m_rewards; }
    void ClearRewards() { m_rewards.clear(); }
    void AddReward(const std::string& itemID, int quantity) { m_rewards.push_back({itemID, quantity}); }

private:
    std::vector<ItemInformation> m_rewards;
};

// A boost that unlocks comes with a few to try. The player gets them as soon as his progress moves on, whatever he does
// next; the ceremony of the won level doesn't mention them.
class SilentLevelCompleteRewardController {
public:
    SilentLevelCompleteRewardController(SilentLevelCompleteRewardData& rewardData,
                                        ISceneRemoteSettingsDataProvider& sceneRemoteSettings,
                                        PlayerProvider& playerProvider,
                                        LevelConfigurationDataProvider& levelConfiguration,
                                        EventNotifier& eventNotifier);
    ~SilentLevelCompleteRewardController();
    SilentLevelCompleteRewardController(const SilentLevelCompleteRewardController&) = delete;
    SilentLevelCompleteRewardController& operator=(const SilentLevelCompleteRewardController&) = delete;

private:
    void OnLevelProgressed();
    template <class Settings, class BoostIDs>
    void TryRewardBoosts(const BoostIDs& boostIDs);

    SilentLevelCompleteRewardData& m_rewardData;
    ISceneRemoteSettingsDataProvider& m_sceneRemoteSettings;
    PlayerProvider& m_playerProvider;
    LevelConfigurationDataProvider& m_levelConfiguration;
    EventNotifier& m_eventNotifier;
};

}  // namespace Velmora::MatchThree
