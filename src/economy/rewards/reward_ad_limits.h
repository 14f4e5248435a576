#pragma once

#include <optional>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/persistence/json/value_converters.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// How often the player may unlock the rest of a chapter's gift by watching an advert.
struct RewardAdSettingsModel : SettingsModel<RewardAdSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.reward-ad-settings-model.v1";

    struct SettingsData {
        std::vector<TypedPrerequisite> Prerequisites;
        bool IsEnabled = false;
        bool IsDailyLimit = false;
        int DailyLimit = 0;  // from one reset to the next
        int ResetHour = 0;   // of the day after the last advert
        TimeSpan CooldownTimeSpan{};
        DESCRIBE(SettingsData, (), Prerequisites, IsEnabled, IsDailyLimit, DailyLimit, ResetHour, CooldownTimeSpan)
    };

    std::vector<SettingsData> settings;  // the first whose conditions hold counts; without one nothing is offered
    DESCRIBE(RewardAdSettingsModel, (GameSettingsDataModel), settings)
};

// Counts the adverts that unlocked something in a gift, and says whether there may be another one.
class RewardAdLimits {
public:
    using BindsItself = void;

    RewardAdLimits(GlobalRemoteSettingsProvider& settings, GameDataModelProvider& gameData,
                   ServerSyncedTimeService& time, const KZRPrerequisitesService& prerequisites)
        : m_settings(settings), m_gameData(gameData), m_time(time), m_prerequisites(prerequisites) {}

    bool IsAvailable() const;
    void Consume();

private:
    using Rules = RewardAdSettingsModel::SettingsData;

    std::optional<Rules> CurrentRules() const;
    // Since the last reset.
    int Count(const Rules& rules) const;

    GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_gameData;
    ServerSyncedTimeService& m_time;
    const KZRPrerequisitesService& m_prerequisites;
};

}  // namespace Velmora
