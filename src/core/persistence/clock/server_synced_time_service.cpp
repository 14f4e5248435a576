/*
 * Reads and stores what shifts the game's clock for a player, and converts times to Unix seconds.
 * The offset comes from the preferences, the time zone difference from the save data.
 */
#include "core/persistence/clock/server_synced_time_service.h"

#include <cmath>
#include <stdexcept>

#include "core/persistence/savemodels/server_synced_time_service_data_model.h"
#include "engine/base/frame_time.h"

namespace Velmora {

// The cached frame number starts at the largest value, so the first call reads the preferences. A
// player with no stored offset gets zero.
TimeSpan ServerSyncedTimeService::Offset() const {
    if (m_preferences && m_cachedTimeOffsetFrame != engine::Time::Frame()) {
        m_cachedTimeOffset = m_preferences->TryGetPlayerTimeOffset(k_offsetKey).value_or(TimeSpan());
        m_cachedTimeOffsetFrame = engine::Time::Frame();
    }
    return m_cachedTimeOffset;
}

void ServerSyncedTimeService::SetOffset(TimeSpan offset) {
    if (m_preferences) m_preferences->SetPlayerTimeOffset(k_offsetKey, offset);
    // Updates the cache as well, so that the new offset counts within the same frame.
    m_cachedTimeOffset = offset;
}

TimeSpan ServerSyncedTimeService::LocalTimeOffset() const {
    auto& offset = m_dataModelProvider.GetOrRegisterForCurrentPlayer<ServerSyncedTimeServiceDataModel>().LocalOffset;
    const DateTime now = WorldTime();
    // Measured once and then stored, so a later change to or from summer time does not move it
    // either.
    if (!offset) offset = now.ToLocal() - now;
    return *offset;
}

std::int32_t ServerSyncedTimeService::GetUnixTimestampForDate(const DateTime& time) {
    // Halves go to the even neighbour.
    const double seconds = std::nearbyint(TotalSeconds(time - DateTime(1970, 1, 1)));
    using Limits = std::numeric_limits<std::int32_t>;
    // Checked before the cast, since converting a double that doesn't fit the integer is
    // undefined.
    if (seconds < Limits::min() || seconds > Limits::max())
        throw std::overflow_error(time.ToText() + " is too far from 1970 to be counted in seconds");
    return static_cast<std::int32_t>(seconds);
}

}  // namespace Velmora
