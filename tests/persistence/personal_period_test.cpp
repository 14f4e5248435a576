/*
 * Checks a period of six weeks that belongs to one player and has to cope with a device clock that
 * is wrong at times. Begin() sets the start, HeedClock() is told the time at each start of the
 * game and may move the period or end it, and GetEnd() gives the end as seen from a given time.
 * The outcome depends on the order of the clock readings.
 */
#include "core/persistence/clock/personal_period.h"

#include <gtest/gtest.h>

namespace Velmora {
namespace {

using namespace std::chrono_literals;

constexpr TimeSpan k_sixWeeks = 42 * 24h;

// The game is started by a clock that is wrong at times; what counts is what the last start finds.
TEST(PersonalPeriod, OutlivesAWrongClock) {
    // Six weeks from 5 January end on 16 February, and that day already counts as over. A period
    // begun under a wrong clock is moved once: to 6 January, hence 17 February, and a later start
    // on 9 January does not move it again. Once over it stays over, whatever the clock says.
    const struct {
        const char* what;
        DateTime entered;
        std::vector<DateTime> starts;
        DateTime end;
        bool isOver = false;
    } k_cases[] = {
        {"a flat battery", {2026, 1, 5}, {{1970, 1, 1}, {2026, 1, 6}}, {2026, 2, 16}},
        {"four weeks behind", {2026, 1, 5}, {{2025, 12, 4}, {2026, 1, 6}}, {2026, 2, 16}},
        {"both", {2026, 1, 5}, {{1970, 1, 1}, {2025, 12, 4}, {2026, 1, 20}}, {2026, 2, 16}},
        {"years ahead for a day", {2026, 1, 5}, {{2030, 1, 1}, {2026, 1, 6}}, {2026, 2, 16}},
        {"over", {2026, 1, 5}, {{2026, 2, 16}}, {2026, 2, 16}, true},
        {"over, and then a flat battery", {2026, 1, 5}, {{2026, 2, 17}, {1970, 1, 1}}, {1970, 1, 1}, true},
        {"behind, the earliest time counts", {2026, 1, 5}, {{2025, 3, 1}, {2025, 3, 9}}, {2025, 4, 12}},
        {"entered after a flat battery", {1970, 1, 1}, {{1970, 1, 3}, {2026, 1, 6}}, {2026, 2, 17}},
        {"the same, once only", {1970, 1, 1}, {{2026, 1, 6}, {1970, 1, 1}, {2026, 1, 9}}, {2026, 2, 17}},
        {"entered years ahead", {2030, 1, 1}, {{2026, 1, 6}, {2026, 1, 9}}, {2026, 2, 17}},
        {"it doesn't come again", {2030, 1, 1}, {{2026, 1, 6}, {2026, 2, 17}, {2030, 1, 2}}, {2026, 2, 17}, true},
    };
    for (const auto& one : k_cases) {
        PersonalPeriod period;
        period.Begin(one.entered, k_sixWeeks);
        for (const DateTime& now : one.starts) period.HeedClock(now);
        EXPECT_EQ(period.GetEnd(one.starts.back()).ToText(), one.end.ToText()) << one.what;
        EXPECT_EQ(period.HasRunOut, one.isOver) << one.what;
    }
}

// In saves of earlier versions.
TEST(PersonalPeriod, ForgetsAStartThatWasMovedToAnImpossibleTime) {
    PersonalPeriod period;
    period.Begin({2026, 1, 5}, k_sixWeeks);
    // Counted from here the period would have ended on 12 February 1970 and be over at once in
    // 2026, so HeedClock has to discard this value.
    period.MovedStartTime = DateTime(1970, 1, 1);
    period.HeedClock({2026, 1, 4});
    period.HeedClock({2026, 1, 6});
    EXPECT_FALSE(period.HasRunOut);
}

TEST(PersonalPeriod, ShowsItsWholeLengthWhileTheClockCannotBeRight) {
    PersonalPeriod period;
    period.Begin({2026, 1, 5}, k_sixWeeks);
    const DateTime now(1970, 1, 1, 7);
    period.HeedClock(now);
    EXPECT_EQ(period.GetEnd(now) - now, k_sixWeeks);
    // The real start is left as it was, so the period goes on from there when the clock is right
    // again.
    EXPECT_FALSE(period.MovedStartTime);
}

}  // namespace
}  // namespace Velmora
