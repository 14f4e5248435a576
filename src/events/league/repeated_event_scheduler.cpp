/*
 * Unrolls the definitions into one list of dated events in the constructor, and the queries search
 * that list from the front. The definitions must come in order of start date, or the first match
 * needn't be the next event. The pointers handed out lead into the list and last no longer than
 * the scheduler.
 */
#include "events/league/repeated_event_scheduler.h"

#include <algorithm>

#include "engine/base/log.h"

namespace Velmora {

RepeatedEventScheduler::RepeatedEventScheduler(const std::vector<EoCScheduleDefinition>& definitions) {
    for (std::size_t i = 0; i < definitions.size(); ++i) {
        const EoCScheduleDefinition& definition = definitions[i];
        const TimeSpan period = definition.Duration + definition.Cooldown;
        // A negative cooldown can use up the duration; with a period of zero or less, start would
        // never reach end in the loop below.
        if (definition.Duration <= TimeSpan::zero() || period <= TimeSpan::zero()) {
            engine::Log::Error("The schedule from {} has no duration, so nothing comes of it",
                               definition.StartDate.ToText());
            continue;
        }
        DateTime end = definition.EndDate;
        if (i + 1 < definitions.size()) end = std::min(end, definitions[i + 1].StartDate);
        // With a duration of 3 days, a cooldown of 2 and an end on day 7, events run from day 0 to
        // 3 and from day 5 to 7, the last one cut short.
        for (DateTime start = definition.StartDate; start < end; start += period)
            m_events.push_back({static_cast<int>(m_events.size()), start, std::min(start + definition.Duration, end)});
    }
}

const ScheduledEvent* RepeatedEventScheduler::GetActiveScheduledEventForDate(const DateTime& date) const {
    const auto active = std::ranges::find_if(
        m_events, [&date](const ScheduledEvent& event) { return event.StartDate <= date && date < event.EndDate; });
    return active == m_events.end() ? nullptr : &*active;
}

const ScheduledEvent* RepeatedEventScheduler::GetNextEventForDate(const DateTime& date) const {
    const auto next =
        std::ranges::find_if(m_events, [&date](const ScheduledEvent& event) { return event.StartDate > date; });
    return next == m_events.end() ? nullptr : &*next;
}

}  // namespace Velmora
