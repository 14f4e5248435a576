/*
 * Checks when a session begins and ends, what it counts, and what conditions written in JSON make
 * of it. The fixture plays the player, its provider and the clock itself, so a test moves time by
 * changing one field and then reports a launch, a leave or a return to the tracker. The results
 * are read from the current session, from the conditions and from the signals.
 */
#include "analytics/session_tracker.h"

#include <gtest/gtest.h>

#include "analytics/session_prerequisites.h"
#include "analytics/signals/declare_signals.h"
#include "analytics/signals/session_signals.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;

// A player who comes and goes.
struct Sessions : testing::Test, IPlayerProvider, IPlayer, ITrustedClock {
    Sessions() {
        DeclareAnalyticsSignals(signals);
        // The conditions find the clock and the tracker in this context, so both have to be added
        // before one is asked.
        context.AddDependency(clock);
        context.AddDependency(tracker);
    }
    IPlayer& Player() override { return *this; }
    const std::string& Identifier() const override { return id; }
    // Nothing is written; the calls are counted.
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override { ++saves; }
    DateTime UtcNow() const override { return now; }

    template <class Condition>
    bool IsMet(const char* json) {
        return engine::FromJson<Condition>(engine::ParseJson(json, "test")).IsMet(context);
    }
    const SessionData& Session() const { return tracker.CurrentSession(); }

    const std::string id = "player";
    // Four hours before the new year, so a short break is enough to change day, month and year at
    // once.
    DateTime now{2030, 12, 31, 20};
    int saves = 0;
    // The order of these members matters: the clock is built from the models, and the tracker from
    // the models, the clock and the signals.
    GameDataModelProvider models{*this};
    ServerSyncedTimeService clock{models, nullptr, this};
    engine::SignalBus signals;
    SessionTracker tracker{models, clock, signals, nullptr};
    PrerequisiteEvaluationService context;
};

TEST_F(Sessions, EndWithTheGameOrALongBreak) {
    tracker.OnAppLaunched();
    EXPECT_EQ(Session().SessionNumber, 1);
    now += 1h;
    tracker.OnAppLeft();
    EXPECT_EQ(saves, 1);
    // Exactly 900 seconds after leaving, the session still goes on; one second more begins the
    // second.
    now += 900s;
    tracker.OnAppResumed();
    EXPECT_EQ(Session().SessionNumber, 1);
    now += 1s;
    tracker.OnAppResumed();
    EXPECT_EQ(Session().SessionNumber, 2);
    // A launch begins a new session without any break.
    tracker.OnAppLaunched();
    EXPECT_EQ(Session().SessionNumber, 3);
}

TEST_F(Sessions, TellHowLongThePlayerIsHereAndWasAway) {
    // Before the first launch there is nothing to count from, so even a range that begins at 0
    // isn't met.
    EXPECT_FALSE(IsMet<DaysSinceFirstLaunchPrerequisite>(R"({"MinCount": 0, "MaxCount": 9})"));
    tracker.OnAppLaunched();
    EXPECT_TRUE(IsMet<TotalDaysPlayingCountPrerequisite>(R"({"MaxCount": 0})"));
    EXPECT_FALSE(IsMet<TimeSinceLastPlayPrerequisite>(R"({"Minimum": "00:00:01"})"));
    // By calendar days the day of the first launch is already day 1.
    EXPECT_TRUE(
        IsMet<DaysSinceFirstLaunchPrerequisite>(R"({"MinCount": 1, "MaxCount": 1, "CalendarDaysPassed": true})"));
    tracker.OnAppLeft();

    now += 10h;  // the first morning of the next year
    tracker.OnAppLaunched();
    EXPECT_EQ(Session().ActiveDays, 1);
    EXPECT_EQ(Session().ContinuousDays, 1);
    // Counted from leaving to this launch, and both ends of the range belong to it.
    EXPECT_TRUE(IsMet<TimeSinceLastPlayPrerequisite>(R"({"Minimum": "10:00:00", "Maximum": "10:00:00"})"));
    EXPECT_TRUE(
        IsMet<DaysSinceFirstLaunchPrerequisite>(R"({"MinCount": 2, "MaxCount": 2, "CalendarDaysPassed": true})"));
    // Only ten hours have passed, so without calendar days the count is still within 0 and 1,
    // though the calendar says 2.
    EXPECT_TRUE(IsMet<DaysSinceFirstLaunchPrerequisite>(R"({"MinCount": 0, "MaxCount": 1})"));
    EXPECT_FALSE(IsMet<DaysSinceFirstLaunchPrerequisite>(R"({"MinCount": 0})"));

    now += days(5);
    tracker.OnAppLaunched();
    // Five days away add nothing to the run of days, while the days played go up to 2.
    EXPECT_EQ(Session().ContinuousDays, 1);
    EXPECT_TRUE(IsMet<TotalDaysPlayingCountPrerequisite>(R"({"MinCount": 2, "MaxCount": 2})"));
}

TEST_F(Sessions, TellWhatHappenedInThem) {
    int completed = 0, watchers = 0;
    signals.Subscribe<SessionCompletedSignal>(this, [&](const SessionCompletedSignal& signal) {
        ++completed;
        EXPECT_EQ(signal.Session.AdsShown.at("fairbid"), 5);
        // The new session has already begun when the old one is told of, so a handler must read
        // the old one from the signal and not from the tracker.
        EXPECT_EQ(tracker.TimeInSession(), 0s) << "what is told now belongs to the next one";
    });
    signals.Subscribe<AdRetentionSignal>(this, [&](const auto&) { ++watchers; });
    tracker.OnAppLaunched();
    EXPECT_EQ(completed, 0);
    for (int i = 0; i < 5; ++i) tracker.OnAdShown({{"TaskUi"}});
    // Five adverts raise this signal three times, so it doesn't come with each of them.
    EXPECT_EQ(watchers, 3);
    now += days(2);
    EXPECT_EQ(tracker.TimeInSession(), days(2));
    // The app was never reported as left. Two days since the start are still enough to close the
    // session on return.
    tracker.OnAppResumed();
    EXPECT_EQ(completed, 1);
    EXPECT_TRUE(Session().AdsShown.empty());
}

}  // namespace
}  // namespace Velmora
