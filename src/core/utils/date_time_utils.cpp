/*
 * Finds the edges of calendar days and cuts a span of time along them. Whatever is built on a
 * day's start has kind Unspecified, whichever kind came in.
 */
#include "core/utils/date_time_utils.h"

namespace Velmora {

using namespace std::chrono_literals;

DateTime DateTimeUtils::ResetTimeToStartOfDay(const DateTime& dateTime) {
    return dateTime.Date().WithKind(DateTime::Kind::Unspecified);
}

DateTime DateTimeUtils::ResetTimeToEndOfDay(const DateTime& dateTime) {
    return ResetTimeToStartOfDay(dateTime) + 24h - 1ms;
}

std::vector<DateRange> DateTimeUtils::GetDaysBetween(const DateTime& start, const DateTime& end) {
    std::vector<DateRange> ranges;
    DateTime cursor = start;
    for (DateTime dayEnd = ResetTimeToEndOfDay(cursor); dayEnd < end; dayEnd = ResetTimeToEndOfDay(cursor)) {
        ranges.push_back({cursor, dayEnd});
        // A minute past the day's last millisecond lies in the next day, whose midnight starts the
        // next range.
        cursor = ResetTimeToStartOfDay(dayEnd + 1min);
    }
    ranges.push_back({cursor, end});
    return ranges;
}

DateTime DateTimeUtils::PlusHoursAtHourOfDay(const DateTime& time, double additionalHours, int hour) {
    // Monday 20:00 plus 30 hours is Wednesday 02:00; with hour 8 the result is Wednesday 08:00.
    return ResetTimeToStartOfDay(time + FromSeconds(additionalHours * 3600)) + std::chrono::hours(hour);
}

}  // namespace Velmora
