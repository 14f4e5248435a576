/*
 * Decides whether a time lies in a quiet period, and when that period ends.
 */
#include "services/notifications/quiet_time_bucket.h"

namespace Velmora {

bool QuietTimeBucketSettings::DoesTimeMatchQuietTime(const DateTime& time) const {
    if (!Enable) return false;
    const auto day = static_cast<DayOfWeek>(time.DayOfWeek());
    // Days may run over the week's end: Friday to Monday takes in Saturday and Sunday.
    const bool isDayMeant = StartDayOfWeek <= EndDayOfWeek ? StartDayOfWeek <= day && day <= EndDayOfWeek
                                                           : day <= EndDayOfWeek || day >= StartDayOfWeek;
    if (!isDayMeant) return false;
    const TimeSpan hour = time.TimeOfDay();
    return StartTimeOfDay <= EndTimeOfDay ? StartTimeOfDay <= hour && hour < EndTimeOfDay
                                          : hour >= StartTimeOfDay || hour < EndTimeOfDay;
}

DateTime QuietTimeBucketSettings::EndAfter(const DateTime& time) const {
    // For 22:00 to 08:00, a message at 02:00 waits until 08:00 that day, one at 23:00 until the
    // next.
    const bool isToday = time.TimeOfDay() <= EndTimeOfDay;
    return time.Date() + EndTimeOfDay + (isToday ? TimeSpan(0) : TimeSpan(std::chrono::days(1)));
}

}  // namespace Velmora
