#pragma once

#include "analytics/session_tracker.h"
#include "backend/time/time_service.h"
#include "core/persistence/clock/server_synced_time_service.h"

namespace Velmora {

// Moves the game's time for testers: the trusted clock, which events, gifts and gates all follow. It stays moved until
// it is reset, also after a restart of the game. The page about that clock itself (TimeServiceDebug) moves the same
// offset.
class DebugClock {
public:
    DebugClock(TimeService& trusted, ServerSyncedTimeService& time, SessionTracker& sessions)
        : m_trusted(trusted), m_time(time), m_sessions(sessions) {}

    DateTime Now() const { return m_time.UtcNow(); }
    // In whole seconds.
    TimeSpan Offset() const { return std::chrono::seconds(m_trusted.Offsets().Offset()) + m_time.Offset(); }
    void SetOffset(TimeSpan offset);
    void GoTo(const DateTime& time) { SetOffset(Offset() + (time - Now())); }

private:
    TimeService& m_trusted;
    ServerSyncedTimeService& m_time;
    SessionTracker& m_sessions;
};

}  // namespace Velmora
