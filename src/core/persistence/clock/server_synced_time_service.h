#pragma once

#include <limits>

#include "core/persistence/clock/trusted_clock.h"
#include "core/persistence/player_prefs_utils.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/utils/date_time.h"
#include "engine/base/container.h"

namespace Velmora {

// The game's clock, for everything that the player must not hasten by changing the device's clock: the trusted world
// time, moved by what a tester has set for this player. Its local time keeps the time zone in which the player began.
class ServerSyncedTimeService {
public:
    // Without a trusted clock it follows the device's.
    explicit ServerSyncedTimeService(GameDataModelProvider& dataModelProvider, PlayerPrefsUtils* preferences = nullptr,
                                     const ITrustedClock* clock = nullptr)
        : m_dataModelProvider(dataModelProvider), m_preferences(preferences), m_clock(clock) {}

    // How far this player's time is ahead; kept with his preferences.
    TimeSpan Offset() const;
    void SetOffset(TimeSpan offset);

    DateTime UtcNow() const { return WorldTime() + Offset(); }
    TimeSpan LocalTimeOffset() const;
    DateTime LocalTimeNow() const { return (UtcNow() + LocalTimeOffset()).WithKind(DateTime::Kind::Local); }
    // Below zero when the time has passed.
    TimeSpan GetTimeUntil(const DateTime& target, bool useLocalTime = false) const {
        return target - (useLocalTime ? LocalTimeNow() : UtcNow());
    }

    // Seconds since 1970, rounded. Throws std::overflow_error for times that 32 bits can't count: after 2038.
    static std::int32_t GetUnixTimestampForDate(const DateTime& time);
    std::int32_t GetUTCUnixTimeStampNow() const { return GetUnixTimestampForDate(UtcNow()); }

private:
    static constexpr const char* k_offsetKey = "timeOffset";

    DateTime WorldTime() const { return m_clock ? m_clock->UtcNow() : DateTime::UtcNow(); }

    GameDataModelProvider& m_dataModelProvider;
    PlayerPrefsUtils* m_preferences;
    const ITrustedClock* m_clock;
    // Read once a frame: many ask for the time.
    mutable TimeSpan m_cachedTimeOffset{};
    mutable std::uint64_t m_cachedTimeOffsetFrame = std::numeric_limits<std::uint64_t>::max();
};

// The game's time as it was when the frame began, for checks that must agree with each other.
class ServerSyncedTimeServiceTracker : public engine::IUpdatable {
public:
    explicit ServerSyncedTimeServiceTracker(ServerSyncedTimeService& timeService)
        : UTCNowThisFrame(timeService.UtcNow()), m_timeService(timeService) {}

    void Update() override { UTCNowThisFrame = m_timeService.UtcNow(); }

    DateTime UTCNowThisFrame;

private:
    const ServerSyncedTimeService& m_timeService;
};

}  // namespace Velmora
