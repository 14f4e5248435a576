/*
 * Runs the game's meters as real prefabs inside a test game and reads back what the player would
 * see: label texts, fill sizes, scales and sprites. Each test makes one control, drives it through
 * its public methods and lets game time pass with Play, so the expected values depend on the
 * seconds played so far. The last test needs no game and feeds times to the callback manager by
 * hand.
 */
#include "engine/ui/label.h"
#include "ui/game_with_player.h"
#include "ui/meters/linear_progress_meter.h"
#include "ui/meters/radial_progress_meter.h"
#include "ui/meters/time_callbacks_manager.h"
#include "ui/meters/timer_view.h"

namespace Velmora::UI {
namespace {

using namespace std::chrono_literals;

struct Meters : GameWithPlayer {
    Meters() {
        // A fixed start, 18250 days after the clock's epoch, keeps the timer tests independent of
        // the day they run on.
        engine::Time::FollowGameTimeFrom(std::chrono::system_clock::time_point(std::chrono::hours(24 * 365 * 50)));
    }
    DateTime In(TimeSpan time) { return project.Get<ServerSyncedTimeService>().UtcNow() + time; }
};

TEST_F(Meters, ATimerCountsDownAndTellsOnce) {
    engine::Object& object = Make(R"({"extends": "Controls/Timer"})");
    const auto text = [&] { return object.FindChild("Time")->Get<engine::Label>()->Text(); };
    auto* timer = object.Get<TimerView>();
    int expired = 0;
    timer->TimerExpiredEvent.Add(this, [&expired] { ++expired; });
    timer->Setup(In(90s), "I[EVENT_OVER]", "I[ENDS_IN]");
    EXPECT_EQ(text(), "Ends in 1m 30s");
    // The new end replaces the 90 s. After 0.6 s there are 1.9 s left, shown as 1s because part
    // seconds are cut off, not rounded.
    timer->UpdateEndTime(In(2500ms));
    Play(0.6);
    EXPECT_EQ(text(), "Ends in 1s");
    Play(2);
    EXPECT_EQ(text(), "It is over");
    EXPECT_EQ(expired, 1);
    timer->ForceTimerText("Soon");
    Play(0.1);
    EXPECT_EQ(text(), "Soon");
    // Setup begins a new countdown, so the event may fire again, and here it does so inside the
    // call, with no frame played.
    timer->Setup(In(-1h));
    EXPECT_EQ(expired, 2) << "a moment that has passed is over at once";
}

TEST_F(Meters, ABarShowsItsProgress) {
    engine::Object& object = Make(R"({"extends": "Controls/ProgressMeter"})");
    auto* meter = object.Get<LinearProgressMeter>();
    const auto text = [&] { return object.FindChild("Percentage")->Get<engine::Label>()->Text(); };
    const float room = object.FindChild("Room")->Size().x;
    // Each case holds progress, text and filled share. 0.456 is cut to 45, not rounded to 46, yet
    // 0.29f, stored just below 0.29, must still read 29%. Values outside 0 to 1 are clamped for
    // text and fill alike.
    const std::tuple<float, const char*, float> cases[] = {
        {0.456f, "45%", 0.456f}, {0.29f, "29%", 0.29f}, {1.7f, "100%", 1}, {-1, "0%", 0}};
    for (const auto& [progress, shown, amount] : cases) {
        meter->SetProgress(progress);
        EXPECT_EQ(text(), shown);
        EXPECT_NEAR(object.FindChild("Room/Full")->Size().x, room * amount, 0.01);
    }
    meter->Highlight();
    Play(0.1);
    // Switching off and on falls in the middle of the lift, yet the scale must still end at
    // exactly 1.25.
    object.SetActive(false);
    object.SetActive(true);
    Play(0.3);
    EXPECT_EQ(object.Scale().x, 1.25f) << "an interruption leaves nothing half lifted";
    meter->Unhighlight(true);
    EXPECT_EQ(object.Scale().x, 1);
}

TEST_F(Meters, ASmoothBarCreepsOnAndNeverGoesBack) {
    auto* meter = Make(R"({"extends": "Controls/ProgressMeter", "LinearProgressMeter": {"smoothFilling": true}})")
                      .Get<LinearProgressMeter>();
    meter->SetProgress(0.5f);
    Play(0.25);
    EXPECT_NEAR(meter->ShownProgress(), 0.3, 0.05)
        << "at most a hundredth in a hundredth of a second, and a little more";
    Play(1);
    const float before = meter->ShownProgress();
    EXPECT_GT(before, 0.5f);
    // A lower target must not pull the bar back; it goes on creeping from where it was.
    meter->SetProgress(0.1f);
    Play(1);
    EXPECT_GT(meter->ShownProgress(), before);
    Play(60);
    EXPECT_NEAR(meter->ShownProgress(), 0.95, 0.01) << "only real progress fills the end";
    meter->SetProgress(1);
    Play(0.2);
    EXPECT_EQ(meter->ShownProgress(), 1);
}

TEST_F(Meters, ADiscChangesItsPicturesWhenItIsFull) {
    engine::Object& object = Make(R"({"extends": "Controls/RadialMeter"})");
    auto* meter = object.Get<RadialProgressMeter>();
    const auto icon = [&] { return object.FindChild("Icon")->Get<engine::Image>()->GetSprite()->name; };
    meter->SetProgress(0.999f);
    EXPECT_EQ(icon(), "icons/gift");
    meter->SetProgress(1.2f);
    EXPECT_EQ(icon(), "icons/star");
    EXPECT_EQ(meter->Progress(), 1);
}

TEST(TimeCallbacks, RunOnceWhenTheirTimeIsPassed) {
    TimeCallbacksManager callbacks;
    std::string done;
    // Added out of order: 'c' is due first, then 'a', then 'b'. By the update at 1.0 all are past,
    // and none may run again.
    for (const auto& [time, name] : {std::pair(0.2f, 'a'), std::pair(0.5f, 'b'), std::pair(0.0f, 'c')}) {
        callbacks.AddCallback(time, [&done, name = name] { done += name; });
    }
    callbacks.StartAnimation();
    for (const float time : {0.1f, 0.3f, 0.5f, 0.6f, 1.0f}) callbacks.Update(time);
    EXPECT_EQ(done, "cab");
}

}  // namespace
}  // namespace Velmora::UI
