/*
 * Keeps play time as a stored total plus the stretch since m_playingSince; noting moves whole
 * seconds from one to the other, so the sum stays the same.
 */
#include "analytics/reports/player_statistics.h"

#include <algorithm>

namespace Velmora {

// A clock that went back takes nothing away.
std::int64_t PlayerStatistics::SecondsSinceNoted() const {
    if (!m_playingSince) return 0;
    return std::max<std::int64_t>(0, static_cast<std::int64_t>(TotalSeconds(m_time.UtcNow() - *m_playingSince)));
}

std::int64_t PlayerStatistics::GetTimePlayedSeconds() const {
    return m_storage.Read(k_totalPlayTime) + SecondsSinceNoted();
}

void PlayerStatistics::NotePlayTime() {
    const std::int64_t seconds = SecondsSinceNoted();
    if (seconds == 0) return;
    m_storage.Keep(k_totalPlayTime, m_storage.Read(k_totalPlayTime) + seconds);
    *m_playingSince += std::chrono::seconds(seconds);
}

void PlayerStatistics::StopPlayTime() {
    NotePlayTime();
    m_playingSince.reset();
}

TimeSpan PlayerStatistics::GetTimeSinceFirstLaunch() const {
    const auto first = m_sessions.FirstLaunchTime();
    return first ? m_time.UtcNow() - *first : TimeSpan{};
}

}  // namespace Velmora
