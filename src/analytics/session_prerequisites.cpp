/*
 * Tests the player's habits against configured bounds, with what the session tracker and the
 * synced clock say at the time of the call. A service that cannot be resolved leaves the condition
 * unmet.
 */
#include "analytics/session_prerequisites.h"

#include "analytics/session_tracker.h"

namespace Velmora {

bool TotalDaysPlayingCountPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* sessions = context.Resolve<SessionTracker>();
    return sessions && IsInRange(sessions->CurrentSession().ActiveDays, MinCount, MaxCount);
}

bool DaysSinceFirstLaunchPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* sessions = context.Resolve<SessionTracker>();
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    const auto first = sessions ? sessions->FirstLaunchTime() : std::nullopt;
    if (!first || !clock || !MinCount || !MaxCount) return false;
    // First launch at 23:00, asked at 01:00 the next day: by the calendar this is day 2, by
    // elapsed time about 0.08 days. Both bounds are inclusive.
    const double days = CalendarDaysPassed ? TotalDays(clock->UtcNow().Date() - first->Date()) + 1
                                           : TotalDays(clock->UtcNow() - *first);
    return *MinCount <= days && days <= *MaxCount;
}

bool TimeSinceLastPlayPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* sessions = context.Resolve<SessionTracker>();
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    if (!sessions || !clock) return false;
    // EndTime moves on during the current visit, so the end of the previous one is taken. The span
    // still grows: 3 hours away are 4 after an hour of play.
    const DateTime left = sessions->CurrentSession().EndOfPreviousSession;
    return IsInRange(left == DateTime() ? TimeSpan{} : clock->UtcNow() - left, Minimum, Maximum);
}

}  // namespace Velmora
