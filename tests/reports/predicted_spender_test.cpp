/*
 * Checks which spending rules the tracker finds fulfilled and when it stops asking. The fixture
 * adds the real settings and a tracker to ToldEvents and keeps the trigger text of the last
 * signal. Tests write stored counters, move the clock, call Evaluate and read trigger.
 */
#include "analytics/reports/criteria/predicted_spender_tracker.h"
#include "analytics/signals/session_signals.h"
#include "engine/base/resources.h"
#include "told_events.h"

namespace Velmora {
namespace {

using State = PredictedSpenderTracker::CriteriaState;

struct PredictedSpenderTest : ToldEvents {
    PredictedSpenderTest() {
        engine::Resources::AddRoot("assets/resources");
        settings = *engine::Resources::Record<PredictedSpenderSettings>("Settings/PredictedSpender");
        signals.Subscribe<PredictedSpenderSignal>(this, [this](const auto& signal) { trigger = signal.Trigger; });
        sessions.OnAppLaunched();
    }
    ~PredictedSpenderTest() override { engine::Resources::Forget(); }

    PredictedSpenderSettings settings;
    PredictedSpenderTracker tracker{settings, statistics, storage, models, signals};
    std::string trigger;
};

TEST_F(PredictedSpenderTest, NamesEveryRuleThatHolds) {
    // One second short of 150 minutes: 8999. The Increase below makes it 9000, and the rule holds.
    storage.Write("total_play_time", std::int64_t{150 * 60 - 1});
    storage.Write("currency_spent_Coin", std::int64_t{5000});
    storage.Write("rate_us", true);
    tracker.Evaluate();
    EXPECT_EQ(tracker.State(), State::NotPassed);
    storage.Increase("total_play_time");
    storage.Increase("iap_count");
    // At exactly 24 hours a rule that holds is still told. In the next test the same moment with
    // no rule fulfilled ends in Expired.
    now += std::chrono::hours(24);  // just in time
    tracker.Evaluate();
    EXPECT_EQ(trigger, "IAP,PlayTimeAndCoinSpend");
    // Cleared so that a second signal would show.
    trigger = "";
    tracker.Evaluate();
    EXPECT_EQ(trigger, "");
}

TEST_F(PredictedSpenderTest, AsksNobodyAfterTheFirstDay) {
    now += std::chrono::hours(24);
    tracker.Evaluate();
    EXPECT_EQ(tracker.State(), State::Expired);
    storage.Increase("iap_count");
    tracker.Evaluate();
    EXPECT_EQ(trigger, "");
}

}  // namespace
}  // namespace Velmora
