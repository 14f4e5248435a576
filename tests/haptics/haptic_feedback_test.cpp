/*
 * Checks how a haptics service turns requests into pulses, with an adapter that notes strengths
 * instead of shaking a device. Play moves the clock, the routine runner and the service on
 * together, because a requested effect is felt during those steps and not in the call itself. The
 * strengths tell the effects apart: 0.1 is Selection, 0.2 ImpactLight and 0.9 ImpactHard.
 */
#include <gtest/gtest.h>

#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "services/haptics/haptic_feedback_service.h"

namespace Velmora {
namespace {

// Writes down how strong each pulse was.
struct Hands : IHapticsPluginAdapter {
    bool VibrationSupported() const override { return true; }
    void Play(const HapticEvents::Pulse& pulse) override { felt.push_back(pulse.light); }
    std::vector<float> felt;
};

struct HapticFeedbackTest : testing::Test {
    HapticFeedbackTest() {
        engine::Time::Reset();
        service.SetEnabled(true);
    }
    // A loop started with -1 may still be running when its test ends, and the runner is shared, so
    // it is dropped before the next test.
    ~HapticFeedbackTest() override { engine::RoutineRunner::DropAll(); }
    void Play(double seconds) {
        // The margin of 0.001 absorbs the rounding of added steps, so Play(0.05) is exactly one
        // frame and Play(1) exactly twenty.
        for (double time = 0; time < seconds - 0.001; time += 0.05) {
            engine::Time::Advance(0.05);
            engine::RoutineRunner::StepAll();
            service.LateUpdate();
        }
    }

    const HapticEvents events{
        .MaxEffectAmount = 1,
        .Effects = {{"Selection", {0, 0.1f, 0.1f}}, {"ImpactLight", {0, 0.2f, 0.1f}}, {"ImpactHard", {0, 0.9f, 0.1f}}},
        .Events = {{"roar", {true, {{400, HapticEffect::Selection, 0}}}},
                   {"knock", {true, {{0, HapticEffect::ImpactLight, 0}}}},
                   {"nothing", {true, {}}}}};
    Hands hands;
    HapticFeedbackService service{hands, events};
};

TEST_F(HapticFeedbackTest, OnlyTheMostImportantOfAFrameIsFelt) {
    service.PlayEffect(HapticEffect::Selection, 5);
    service.PlayEffect(HapticEffect::ImpactHard, 10);
    // As important as the one before it, so the earlier request wins the frame.
    service.PlayEffect(HapticEffect::ImpactLight, 10);
    Play(0.05);
    EXPECT_EQ(hands.felt, std::vector{0.9f});
    // The next one waits until there is room, and can still be replaced.
    service.PlayEffect(HapticEffect::Selection, 0);
    Play(0.05);
    service.PlayEffect(HapticEffect::ImpactLight, 1);
    EXPECT_EQ(hands.felt.size(), 1u);
    Play(0.1);
    EXPECT_EQ(hands.felt, (std::vector{0.9f, 0.2f}));
}

TEST_F(HapticFeedbackTest, LoopsEndWithTheirTimeOrWhenTheyAreStopped) {
    service.PlayHapticEvent("roar", 1.5f);
    service.PlayHapticEvent("roar", -1);  // it runs already
    // The loop repeats its delay: within 1.5 seconds pulses come at about 0.4, 0.8 and 1.2, though
    // time runs on to 3.
    Play(3);
    EXPECT_EQ(hands.felt.size(), 3u);
    service.PlayHapticEvent("roar", -1);
    Play(0.9);
    EXPECT_EQ(hands.felt.size(), 5u);
    service.StopAllLoopedEvents();
    Play(1);
    EXPECT_EQ(hands.felt.size(), 5u);
    // One pulse without a delay is no loop, whatever its data says.
    service.PlayHapticEvent("knock", -1);
    service.PlayHapticEvent("nothing", -1);
    Play(1);
    EXPECT_EQ(hands.felt.size(), 6u);
}

TEST_F(HapticFeedbackTest, NothingIsFeltByWhoDoesNotWantIt) {
    service.PlayHapticEvent("roar", -1);
    // Switched off after the loop has begun, so a running loop has to fall silent as well as a new
    // request.
    service.SetEnabled(false);
    service.PlayEffect(HapticEffect::ImpactHard, 1);
    Play(1);
    EXPECT_TRUE(hands.felt.empty());
    const engine::LogCapture log;
    service.PlayHapticEvent("", -1);
    EXPECT_TRUE(log.Entries().empty());
    service.PlayHapticEvent("rroar", -1);
    EXPECT_TRUE(log.Has("\"rroar\""));
}

}  // namespace
}  // namespace Velmora
