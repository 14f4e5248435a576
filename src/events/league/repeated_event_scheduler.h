#pragma once

#include <vector>

#include "core/persistence/json/value_converters.h"

namespace Velmora {

// Events of one length that follow each other for a while, with a pause after each.
struct EoCScheduleDefinition {
    DateTime StartDate;
    DateTime EndDate;
    ShortTimeSpan Duration;
    ShortTimeSpan Cooldown;

    DESCRIBE(EoCScheduleDefinition, (), StartDate, EndDate, Duration, Cooldown)
};

struct ScheduledEvent {
    int Index = 0;  // its place among all
    DateTime StartDate;
    DateTime EndDate;
};

// The calendar of events that come again and again.
class RepeatedEventScheduler {
public:
    // A later schedule ends the one before it.
    explicit RepeatedEventScheduler(const std::vector<EoCScheduleDefinition>& definitions);

    const std::vector<ScheduledEvent>& AllScheduledEvents() const { return m_events; }
    // The end itself doesn't belong to an event. None between two of them.
    const ScheduledEvent* GetActiveScheduledEventForDate(const DateTime& date) const;
    // The first that is yet to begin.
    const ScheduledEvent* GetNextEventForDate(const DateTime& date) const;

private:
    std::vector<ScheduledEvent> m_events;  // in order of time
};

}  // namespace Velmora
