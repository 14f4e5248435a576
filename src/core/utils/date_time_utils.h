#pragma once

#include <vector>

#include "core/utils/date_time.h"

namespace Velmora {

struct DateRange {
    DateTime Start;
    DateTime End;
    TimeSpan Duration() const { return End - Start; }
};

// Calendar arithmetic for offers and events that follow the player's days.
class DateTimeUtils {
public:
    static DateTime ResetTimeToStartOfDay(const DateTime& dateTime);
    // The last millisecond of the day.
    static DateTime ResetTimeToEndOfDay(const DateTime& dateTime);
    // One range for each day between the two, whose first and last may be parts of a day. Holds one at least.
    static std::vector<DateRange> GetDaysBetween(const DateTime& start, const DateTime& end);
    static DateTime PlusHoursAtHourOfDay(const DateTime& time, double additionalHours, int hour);
    // Equal times count as later.
    static bool IsLater(const DateTime& time, const DateTime& target) { return time >= target; }
};

}  // namespace Velmora
