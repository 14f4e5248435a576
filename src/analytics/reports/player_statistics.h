#pragma once

#include <optional>
#include <string>

#include "analytics/reports/analytics_storage.h"
#include "analytics/session_tracker.h"
#include "core/persistence/clock/server_synced_time_service.h"

namespace Velmora {

// What the player has done since his first day: how long he has played, what he has spent, bought and watched. Counted
// whether or not anything is sent.
class PlayerStatistics : public engine::Tracked {
public:
    PlayerStatistics(AnalyticsStorage& storage, const SessionTracker& sessions, const ServerSyncedTimeService& time)
        : m_storage(storage), m_sessions(sessions), m_time(time) {}

    // --- play time counts while the game is seen
    void StartPlayTime() { m_playingSince = m_time.UtcNow(); }
    // Writes down what was played so far; it goes on. With every save, so that a kill costs little.
    void NotePlayTime();
    void StopPlayTime();
    std::int64_t GetTimePlayedSeconds() const;

    TimeSpan GetTimeSinceFirstLaunch() const;
    int GetHOGReplays() const { return Read("hog_replays"); }
    int GetStoreTimeSeconds() const { return Read("store_time"); }
    int GetIAPCount() const { return Read("iap_count"); }
    int GetSpentCurrency(const std::string& currency) const { return Read("currency_spent_" + currency); }
    int GetAdShownTimes() const { return Read("ad_shown_times"); }
    bool GetSignedUp() const { return m_storage.Read<bool>("signed_up"); }
    bool GetRated() const { return m_storage.Read<bool>("rate_us"); }

private:
    static constexpr const char* k_totalPlayTime = "total_play_time";

    int Read(const std::string& key) const { return static_cast<int>(m_storage.Read(key)); }
    std::int64_t SecondsSinceNoted() const;

    AnalyticsStorage& m_storage;
    const SessionTracker& m_sessions;
    const ServerSyncedTimeService& m_time;
    std::optional<DateTime> m_playingSince;  // or since it was noted last
};

}  // namespace Velmora
