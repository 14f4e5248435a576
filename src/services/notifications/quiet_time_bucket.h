#pragma once

#include <string>

#include "core/utils/date_time.h"

namespace Velmora {

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
DESCRIBE_ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

// Hours in which nobody wants to be disturbed, such as the nights of some days.
struct QuietTimeBucketSettings {
    DayOfWeek StartDayOfWeek = DayOfWeek::Sunday, EndDayOfWeek = DayOfWeek::Sunday;  // both included
    TimeSpan StartTimeOfDay{0}, EndTimeOfDay{0};                                     // may lie over midnight
    int PostponementQueueMaxSize = 0;       // so many messages may wait for its end
    int PostponementCooldownInSeconds = 0;  // between these
    std::string Name;
    bool Enable = false;

    bool IsValid() const { return !Name.empty(); }
    // The message's own day counts: one after midnight belongs to the morning.
    bool DoesTimeMatchQuietTime(const DateTime& time) const;
    // The next end after that time.
    DateTime EndAfter(const DateTime& time) const;

    DESCRIBE(QuietTimeBucketSettings, (), StartDayOfWeek, EndDayOfWeek, StartTimeOfDay, EndTimeOfDay,
             PostponementQueueMaxSize, PostponementCooldownInSeconds, Name, Enable)
};

}  // namespace Velmora
