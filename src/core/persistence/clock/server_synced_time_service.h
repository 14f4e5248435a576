#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/utils/date_time.h"

namespace Velmora {

// The game's clock, for everything that the player must not hasten by changing the device's clock: world time as far as
// a backend has told it, else the device's. Its local time keeps the time zone in which the player began.
class ServerSyncedTimeService {
public:
    explicit ServerSyncedTimeService(GameDataModelProvider& dataModelProvider)
        : m_dataModelProvider(dataModelProvider) {}

    // How far the device's clock is behind world time.
    void SetServerOffset(TimeSpan offset) { m_serverOffset = offset; }

    DateTime UtcNow() const { return DateTime::UtcNow() + m_serverOffset; }
    TimeSpan LocalTimeOffset() const;
    DateTime LocalTimeNow() const { return (UtcNow() + LocalTimeOffset()).WithKind(DateTime::Kind::Local); }
    // Below zero when the time has passed.
    TimeSpan GetTimeUntil(const DateTime& target, bool useLocalTime = false) const {
        return target - (useLocalTime ? LocalTimeNow() : UtcNow());
    }

private:
    GameDataModelProvider& m_dataModelProvider;
    TimeSpan m_serverOffset{};
};

}  // namespace Velmora
