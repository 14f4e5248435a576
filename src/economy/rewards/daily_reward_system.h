#pragma once

#include <optional>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/player/economy_models.h"
#include "economy/player/player.h"

namespace Velmora {

struct DailyRewardSettingsModel : SettingsModel<DailyRewardSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.daily-reward-settings-model.v1";

    // A day is over so many hours after the last gift, at the reset hour. Less than 24 would give two gifts in a day.
    int TimeGapHours = 24;
    int ResetHour = 0;
    int PopupCooldownSecs = 0;  // how long the gift isn't offered again after the player has declined it
    DESCRIBE(DailyRewardSettingsModel, (GameSettingsDataModel), TimeGapHours, ResetHour, PopupCooldownSecs)
};

// What the gifts of the days are, one after the other.
struct DailyRewards {
    static constexpr const char* k_path = "Settings/DailyRewards";
    std::vector<ItemInformation> Rewards;
    DESCRIBE(DailyRewards, (), Rewards)
};

// Has a gift for the player once a day. Which one depends on the day, so that trying again changes nothing.
class DailyRewardSystem {
public:
    DailyRewardSystem(GlobalRemoteSettingsProvider& settings, GameDataModelProvider& dataModelProvider,
                      ServerSyncedTimeService& timeService, PlayerProvider& playerProvider)
        : m_settings(settings),
          m_dataModelProvider(dataModelProvider),
          m_timeService(timeService),
          m_playerProvider(playerProvider) {}

    engine::Event<const ItemInformation&> RewardTakenEvent;

    bool IsDailyRewardActive() const { return m_timeService.LocalTimeNow() >= GetResetTime(); }
    // In the game's local time.
    DateTime GetResetTime() const;
    // None while it isn't due.
    std::optional<ItemInformation> PeekReward() const;
    // The one after that, or the next one while none is due.
    std::optional<ItemInformation> PeekNextReward() const;
    // Gives it to the player. No counter moves: the ceremony comes afterwards.
    std::optional<ItemInformation> TryTakeReward();

    // The player has closed the offer, and is left alone for a while.
    void Decline();
    bool IsWithinCancelPeriod() const;

private:
    DailyRewardDataModel& Model() const;
    DailyRewardSettingsModel Settings() const;
    DateTime ResetAfter(const DateTime& taken) const;
    void Save() const;

    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_dataModelProvider;
    ServerSyncedTimeService& m_timeService;
    PlayerProvider& m_playerProvider;
};

}  // namespace Velmora
