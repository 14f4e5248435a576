/*
 * Puts a tester's shift of time into the offsets of m_trusted alone, then tells the sessions,
 * which thus find the new time in place.
 */
#include "debug/framework/debug_clock.h"

namespace Velmora {

void DebugClock::SetOffset(TimeSpan offset) {
    // One number is enough.
    if (m_time.Offset() != TimeSpan::zero()) m_time.SetOffset(TimeSpan::zero());
    TimeOffsetHandler& offsets = m_trusted.Offsets();
    offsets.TimeMultiplierOffset = 0;
    // Fractions of a second are cut off towards zero.
    offsets.UptimeDebugOffset = std::chrono::duration_cast<std::chrono::seconds>(offset).count();
    offsets.SetSaveMode(TimeOffsetHandler::k_saveModeDatastore);
    m_sessions.OnAppTimeChanged();
}

}  // namespace Velmora
