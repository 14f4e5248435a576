/*
 * Checks dates and time spans by sending texts through parsing and formatting, and by calculating
 * across the ends of days, months and years. Malformed or impossible texts must give an empty
 * result instead of a nearby value.
 */
#include <gtest/gtest.h>

#include "core/utils/date_time_utils.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

TEST(DateTime, TextsSurviveTheWayThereAndBack) {
    // The texts differ in what has to survive: a zone mark or none, seven decimals or two, a leap
    // day and a time before 1970.
    for (const char* text : {"2031-05-17T08:30:00Z", "0001-01-01T00:00:00", "9999-12-31T23:59:59.9999999",
                             "2024-02-29T00:00:00.05Z", "1969-12-31T23:59:59Z"}) {
        const auto time = DateTime::FromText(text);
        ASSERT_TRUE(time) << text;
        EXPECT_EQ(time->ToText(), text);
    }
    // The offset is taken off to reach UTC: 08:30 at +02:00 becomes 06:30.
    EXPECT_EQ(DateTime::FromText("2031-05-17T08:30:00+02:00")->ToUtc().ToText(), "2031-05-17T06:30:00Z");
    for (const char* broken :
         {"", "2031-02-30", "2031-05-17T25:00:00", "17.05.2031", "2031-05-17T08:30:00X", "0000-01-01"}) {
        EXPECT_FALSE(DateTime::FromText(broken)) << broken;
    }
}

TEST(DateTime, CountsFromYearOneAndStaysInTheCalendar) {
    // Ticks are 100 nanoseconds long and counted from the first day of year 1, so 1970 begins
    // after 719162 days of 864000000000 ticks each.
    EXPECT_EQ(DateTime(1970, 1, 1).Ticks(), 621355968000000000);
    EXPECT_EQ(DateTime(2024, 2, 28, 23, 0, 0) + 2h, DateTime(2024, 2, 29, 1));
    // This day is a Sunday, which counts as 0.
    EXPECT_EQ(DateTime(2023, 7, 2).DayOfWeek(), 0);
    // Sums that would leave the calendar stop at its first or last moment.
    EXPECT_EQ(DateTime::k_max + 24h, DateTime::k_max);
    EXPECT_EQ(DateTime::k_min - 24h, DateTime::k_min);
}

TEST(TimeSpan, TextsSurviveTheWayThereAndBack) {
    for (const char* text : {"01:30:00", "-3.04:05:06", "00:00:00.0500000", "100.00:00:00"}) {
        const auto span = ParseTimeSpan(text);
        ASSERT_TRUE(span) << text;
        EXPECT_EQ(FormatTimeSpan(*span), text);
    }
    // A lone number means days, and two numbers mean hours and minutes. Hours end at 23, so
    // "24:00:00" is refused below and a whole day has to be written as a day.
    EXPECT_EQ(ParseTimeSpan("2"), TimeSpan(48h));
    EXPECT_EQ(ParseTimeSpan("0:05"), TimeSpan(5min));
    for (const char* broken : {"", "24:00:00", "1d", "12:60:00", "1.2.3"}) {
        EXPECT_FALSE(ParseTimeSpan(broken)) << broken;
    }
    EXPECT_TRUE(ParseTimeSpan(FormatTimeSpan(TimeSpan::max())));
}

TEST(DateTimeUtils, CutsAnIntervalIntoDays) {
    const auto days = DateTimeUtils::GetDaysBetween(DateTime(2030, 12, 31, 10), DateTime(2031, 1, 2, 2));
    ASSERT_EQ(days.size(), 3u);
    // A day's piece ends one millisecond before midnight, so a full day lasts 24 hours less 1 ms.
    // The last piece ends at the given time instead.
    EXPECT_EQ(days[0].End.ToText(), "2030-12-31T23:59:59.999");
    EXPECT_EQ(days[1].Start, DateTime(2031, 1, 1));
    EXPECT_EQ(days[1].Duration(), TimeSpan(24h - 1ms));
    EXPECT_EQ(days[2].Start, DateTime(2031, 1, 2));
    EXPECT_EQ(days[2].End, DateTime(2031, 1, 2, 2));
    // An end before the start still gives one piece, not an empty list.
    EXPECT_EQ(DateTimeUtils::GetDaysBetween(DateTime(2031, 1, 2), DateTime(2031, 1, 1)).size(), 1u);
}

TEST(DateTimeUtils, FindsTheHourOfTheDayThatTheAddedHoursReach) {
    // Three hours after 22:30 it is 01:30 on 1 April, and that day's nine o'clock is the result.
    EXPECT_EQ(DateTimeUtils::PlusHoursAtHourOfDay(DateTime(2031, 3, 31, 22, 30), 3, 9), DateTime(2031, 4, 1, 9));
}

}  // namespace
}  // namespace Velmora
