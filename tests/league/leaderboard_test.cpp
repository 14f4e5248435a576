/*
 * Tests the calendar of repeated league events, the invented opponents on a leaderboard and the
 * names they are given. Schedules and scores are worked out from fixed dates, so the expected
 * values can be calculated by hand. An opponent's score depends on the board's ID and the time
 * asked for, which lets a board be rebuilt after a restart without a change.
 */
#include <set>

#include <gmock/gmock.h>

#include "engine/base/log.h"
#include "events/league/fake_leaderboard.h"
#include "events/league/random_bot_name_provider.h"
#include "events/league/repeated_event_scheduler.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

const DateTime k_monday{2031, 5, 19};

std::vector<std::string> HoursOf(const RepeatedEventScheduler& calendar) {
    std::vector<std::string> hours;
    for (const ScheduledEvent& event : calendar.AllScheduledEvents())
        hours.push_back(fmt::format("{}: {}-{}", event.Index, event.StartDate.Hour(), event.EndDate.Hour()));
    return hours;
}

TEST(LeagueCalendar, RepeatsWithPausesUntilTheNextScheduleBegins) {
    // The fields are start, end, duration and pause. The first schedule would hold 0-3, 4-7 and
    // 8-11, but its own end cuts the last event at 10.
    const EoCScheduleDefinition morning{k_monday, k_monday + 10h, 3h, 1h}, late{k_monday + 9h, k_monday + 14h, 2h, 0h};
    EXPECT_THAT(HoursOf(RepeatedEventScheduler({morning})), ElementsAre("0: 0-3", "1: 4-7", "2: 8-10"));
    const RepeatedEventScheduler both({morning, late});
    // The late schedule begins at 9 and cuts the morning's third event there. The indices run on
    // across both schedules instead of starting again.
    EXPECT_THAT(HoursOf(both), ElementsAre("0: 0-3", "1: 4-7", "2: 8-9", "3: 9-11", "4: 11-13", "5: 13-14"));
    EXPECT_FALSE(both.GetActiveScheduledEventForDate(k_monday + 3h)) << "the end is outside";
    EXPECT_EQ(both.GetActiveScheduledEventForDate(k_monday + 4h)->Index, 1);
    EXPECT_EQ(both.GetNextEventForDate(k_monday + 4h)->Index, 2);
    EXPECT_FALSE(both.GetNextEventForDate(k_monday + 13h));

    // The capture must exist before the calendar is built to catch its message. The schedule
    // without a duration is left out, so the late one begins at index 0.
    const engine::LogCapture log;
    EXPECT_THAT(HoursOf(RepeatedEventScheduler({{k_monday, k_monday + 10h, 0h, 0h}, late})),
                ElementsAre("0: 9-11", "1: 11-13", "2: 13-14"));
    EXPECT_TRUE(log.Has("no duration"));
}

struct Leaderboard : GameFoldersTest {
    static FakeLeaderboard Make(const std::string& id) {
        FakeLeaderboardsSettingsModel settings;
        settings.ScorePerAction = 10;
        // Fewest actions a day, most actions a day, and the number of such bots: 20 + 5 + 1 make
        // the 26 entries expected below.
        settings.Bots = {{2, 4, 20}, {8, 8, 5}, {0, 0, 1}};
        return {{.ID = id, .StartDate = k_monday, .EndDate = k_monday + 72h}, settings};
    }
    static std::string Describe(const FakeLeaderboard& board, const DateTime& time) {
        std::string text;
        for (const auto& entry : board.EntriesAt(time)) text += fmt::format("{} {}\n", entry.Name, entry.Score);
        return text;
    }
};

TEST_F(Leaderboard, HasOpponentsWhoPlayEveryDayAndAlwaysTheSame) {
    const FakeLeaderboard board = Make("Cup_1");
    const auto atStart = board.EntriesAt(k_monday), atEnd = board.EntriesAt(k_monday + 72h);
    ASSERT_EQ(atEnd.size(), 26u);
    EXPECT_EQ(atStart.front().Score, 0);
    EXPECT_EQ(atEnd.back().Score, 0) << "one never plays";
    // Eight a day, for three days.
    EXPECT_EQ(atEnd.front().Score, 240);
    EXPECT_EQ(atEnd[4].Score, 240);
    for (std::size_t i = 5; i < 25; ++i) {
        // Two to four actions a day give 2 x 3 x 10 = 60 up to 4 x 3 x 10 = 120.
        EXPECT_GE(atEnd[i].Score, 60);
        EXPECT_LE(atEnd[i].Score, 120);
    }
    for (const auto time : {5h, 30h, 71h}) {
        EXPECT_EQ(Describe(Make("Cup_1"), k_monday + time), Describe(board, k_monday + time)) << "after a restart";
        EXPECT_NE(Describe(Make("Cup_2"), k_monday + time), Describe(board, k_monday + time));
    }
    EXPECT_EQ(Describe(board, k_monday + 73h), Describe(board, k_monday + 72h)) << "what is over stands still";
}

TEST_F(Leaderboard, PutsThePlayerAboveThoseWhoAreAsGood) {
    FakeLeaderboard board = Make("Cup_1");
    EXPECT_FALSE(board.PlayerIndexAt(k_monday));
    board.JoinPlayer("Me");
    EXPECT_EQ(board.PlayerIndexAt(k_monday), 0);
    // Without points he still stands above the bot that never plays, but below the 25 others.
    EXPECT_EQ(board.PlayerIndexAt(k_monday + 72h), 25);
    board.SetPlayerScore(240);
    EXPECT_EQ(board.PlayerIndexAt(k_monday + 72h), 0);
}

TEST_F(Leaderboard, NeverRunsOutOfNames) {
    RandomNumberProvider random(100'000);
    RandomBotNameProvider names(random);
    std::set<std::string> given;
    for (int i = 0; i < 1500; ++i) given.insert(names.Next());
    // The set drops duplicates, so a single repeated name would make it smaller than 1500.
    EXPECT_EQ(given.size(), 1500u);
}

}  // namespace
}  // namespace Velmora
