/*
 * Feeds made-up touches, wheel turns and keys into the input system and records which gesture
 * events come out. A touch goes from engine::Input through InputService to GestureService, which
 * passes it to the gestures added to it, and all of this happens while UpdateController updates.
 * The Gestures fixture therefore plays one frame after every touch. Each event adds a name to one
 * shared list, which the tests read and empty as they go. Swipes are the exception: they get their
 * touches directly, with times of their own.
 */
#include <gtest/gtest.h>

#include "core/input/drag_gesture.h"
#include "core/input/gesture_service.h"
#include "core/input/hold_gesture.h"
#include "core/input/keyboard_listener.h"
#include "core/input/long_tap_gesture.h"
#include "core/input/pinch_gesture.h"
#include "core/input/swipe_gesture.h"
#include "core/input/tap_gesture.h"
#include "engine/base/frame_time.h"
#include "engine/input/input.h"
#include "engine/input/touch_router.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"

namespace Velmora {
namespace {

using engine::Vec2;

// Plays fingers, frame by frame; a frame lasts 50 ms, and an eighth of an inch is 20 pixels.
struct Gestures : testing::Test {
    // The clock and the screen are static state, so both are set anew for every test, and a test
    // may change the screen without putting it back.
    Gestures() {
        engine::Time::Reset();
        engine::Time::FollowGameTimeFrom(std::chrono::system_clock::time_point(std::chrono::hours(500'000)));
        engine::Screen::Set({1000, 500}, 160);
        Frame();
    }
    // The gestures go before the input they listen to, and both before the scenes are unloaded,
    // since both were built with the controller.
    ~Gestures() override {
        gestures.Dispose();
        input.Dispose();
        engine::Scenes::UnloadAll();
    }

    // These three are built in the order they stand in, and each needs the ones above it.
    UpdateController& controller = UpdateController::Create();
    InputService input{controller};
    GestureService gestures{input, controller};
    std::vector<std::string> heard;

    // Time moves first, so that the update sees the new time. BeginFrame comes last, because
    // whatever was fed before this call must still be there during the update.
    void Frame(int count = 1) {
        for (int i = 0; i < count; ++i) {
            engine::Time::Advance(0.05);
            controller.Update();
            engine::Input::BeginFrame();
        }
    }
    void Touch(int finger, engine::TouchPhase phase, Vec2 position) {
        engine::Input::FeedTouch(finger, phase, position);
        Frame();
    }
    void Down(int finger, Vec2 position) { Touch(finger, engine::TouchPhase::Began, position); }
    void Move(int finger, Vec2 position) { Touch(finger, engine::TouchPhase::Moved, position); }
    void Up(int finger, Vec2 position) { Touch(finger, engine::TouchPhase::Ended, position); }

    template <class Event>
    void Hear(Event& event, const std::string& name) {
        // The generic lambda takes whatever arguments an event sends, so one helper serves all
        // kinds of events.
        event.Add(this, [this, name](auto&&...) { heard.push_back(name); });
    }
    // Empties the list as it reads it, so each check sees only what came since the one before.
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }
    using Names = std::vector<std::string>;
};

TEST_F(Gestures, TapsAreQuickAndEndWhereTheyBegan) {
    TapGesture tap;
    Hear(tap.OnTappedEvent, "tap");
    gestures.AddGesture(tap);
    Frame();

    Down(0, {100, 100});
    Move(0, {300, 100});
    // Only the 3 pixels between start and end count, which is well below the 20 allowed.
    Up(0, {103, 100});
    EXPECT_EQ(Heard(), Names{"tap"}) << "where the finger was in between does not matter";

    Down(0, {100, 100});
    // 25 pixels from the start is more than the 20 allowed.
    Up(0, {125, 100});
    EXPECT_EQ(Heard(), Names{}) << "too far away";

    Down(0, {100, 100});
    // With the frame of the lift, the finger stays down for 13 frames, or 650 ms.
    Frame(12);
    Up(0, {100, 100});
    EXPECT_EQ(Heard(), Names{}) << "too slow";
}

TEST_F(Gestures, DoubleTapsComeFromOneFinger) {
    TapGesture tap;
    tap.RequiredTaps = 2;
    Hear(tap.OnTappedEvent, "tap");
    gestures.AddGesture(tap);
    Frame();
    const auto press = [this](int finger) {
        Down(finger, {100, 100});
        Up(finger, {100, 100});
    };
    press(0);
    press(0);
    EXPECT_EQ(Heard(), Names{"tap"});
    press(0);
    // A tap by another finger does not complete the pair. It also breaks it: the next tap of
    // finger 0 is a first one again.
    press(1);
    EXPECT_EQ(Heard(), Names{});
    press(0);
    // From the lift to the next touch 13 frames pass, or 650 ms.
    Frame(12);
    press(0);
    EXPECT_EQ(Heard(), Names{}) << "the second tap came too late";
    press(0);
    EXPECT_EQ(Heard(), Names{"tap"}) << "but it counts as a first one";
}

TEST_F(Gestures, HoldsReportTheirProgress) {
    HoldGesture hold;
    Hear(hold.OnHoldStartedEvent, "started");
    Hear(hold.OnHoldCompletedEvent, "completed");
    Hear(hold.OnHoldCancelledEvent, "cancelled");
    gestures.AddGesture(hold);
    Frame();

    Down(0, {100, 100});
    Frame(10);
    EXPECT_EQ(Heard(), Names{"started"});
    // Progress does not run evenly from the touch: it is at one half after 500 ms, yet the hold is
    // complete by 800 ms, where an even count would give only 0.8.
    EXPECT_NEAR(hold.GetHoldPercentage(), 0.5f, 0.01f);
    Frame(6);
    EXPECT_EQ(Heard(), Names{"completed"});
    Up(0, {100, 100});
    // Lifting the finger reports a cancel even after the hold was completed, so a listener can't
    // take it to mean that the hold failed.
    EXPECT_EQ(Heard(), Names{"cancelled"});

    Down(0, {100, 100});
    Move(0, {120, 100});
    // This hold was cancelled before it had started, so a cancel can come without a start.
    EXPECT_EQ(Heard(), Names{"cancelled"});
    Up(0, {120, 100});
    Frame(20);
    EXPECT_EQ(Heard(), Names{});
}

TEST_F(Gestures, LongTapsLastUntilTheFingerLifts) {
    LongTapGesture longTap;
    Hear(longTap.OnLongTapStartedEvent, "started");
    Hear(longTap.OnLongTapCompletedEvent, "completed");
    Hear(longTap.OnLongTapCancelledEvent, "cancelled");
    gestures.AddGesture(longTap);
    Frame();
    Down(0, {100, 100});
    // The finger ends 300 pixels away and the long tap still completes; distance plays no part
    // here.
    Up(0, {400, 100});
    EXPECT_EQ(Heard(), (Names{"started", "completed"}));
    Down(0, {100, 100});
    // A second finger cancels the long tap without waiting for a lift.
    Down(1, {200, 100});
    EXPECT_EQ(Heard(), (Names{"started", "cancelled"}));
}

TEST_F(Gestures, DragsBeginWhenTheFingerHasMovedFarEnough) {
    DragGesture drag;
    std::vector<DragGesture::DragInfo> moves;
    Hear(drag.OnDragBeganEvent, "began");
    drag.OnDragMovedEvent.Add(this, [&](DragGesture&, const DragGesture::DragInfo& info) { moves.push_back(info); });
    // The end is reported for every lift, even if no drag began. GetIsActive tells the two apart,
    // so it must still be true while the event of a real drag is being sent.
    drag.OnDragEndedEvent.Add(
        this, [&](DragGesture& ended, auto&&...) { heard.push_back(ended.GetIsActive() ? "ended" : "tapped"); });
    gestures.AddGesture(drag);
    Frame();

    Down(0, {100, 100});
    // 10 pixels is less than the 20 a drag needs, so nothing is heard yet.
    Move(0, {110, 100});
    EXPECT_EQ(Heard(), Names{});
    Move(0, {130, 100});
    EXPECT_EQ(Heard(), Names{"began"});
    ASSERT_EQ(moves.size(), 1u);
    // The frame that begins the drag also reports its first move. The displacement counts from the
    // touch, 130 - 100 = 30, and the delta from the last position, 130 - 110 = 20.
    EXPECT_EQ(moves[0].displacementFromStart, (Vec2{30, 0}));
    EXPECT_EQ(moves[0].delta, (Vec2{20, 0}));
    Up(0, {130, 100});
    Down(0, {100, 100});
    Up(0, {100, 100});
    EXPECT_EQ(Heard(), (Names{"ended", "tapped"}));
}

TEST_F(Gestures, ASecondFingerEndsADragSilently) {
    DragGesture drag;
    Hear(drag.OnDragMovedEvent, "moved");
    Hear(drag.OnDragEndedEvent, "ended");
    gestures.AddGesture(drag);
    Frame();
    Down(0, {100, 100});
    Down(1, {200, 100});
    Move(0, {300, 100});
    // Lifting the second finger does not bring the drag back: finger 0 stays silent, its own lift
    // included, until it touches anew.
    Up(1, {200, 100});
    Move(0, {400, 100});
    EXPECT_EQ(Heard(), Names{});
    Up(0, {400, 100});
    Down(0, {100, 100});
    Move(0, {200, 100});
    EXPECT_EQ(Heard(), Names{"moved"});
}

TEST_F(Gestures, SwipesAreFastAndLongEnough) {
    SwipeGesture swipe;
    Vec2 velocity;
    swipe.OnSwipeEvent.Add(this, [&](SwipeGesture&, const SwipeGesture::SwipeInfo& info) { velocity = info.velocity; });
    const DateTime start(2031, 1, 1);
    // The gesture is called directly, because frames of 50 ms are too coarse for these strokes.
    // The velocity is cleared first, so a stroke that is no swipe gives back zero.
    const auto stroke = [&](float pixels, int milliseconds) {
        velocity = {};
        swipe.OnTouchBegan(0, start, {0, 0});
        swipe.OnTouchEnded(0, start + std::chrono::milliseconds(milliseconds), {pixels, 0});
        return velocity;
    };
    // Velocity is in pixels per millisecond: 25 / 20 = 1.25.
    EXPECT_EQ(stroke(25, 20), (Vec2{1.25f, 0}));
    // Long enough, but 25 / 50 = 0.5 is too slow.
    EXPECT_EQ(stroke(25, 50), (Vec2{}));
    // Fast enough, but 19 pixels is just short of 20.
    EXPECT_EQ(stroke(19, 1), (Vec2{}));
    // A stroke that took no time has no speed to divide out, and it is not reported.
    EXPECT_EQ(stroke(25, 0), (Vec2{}));
}

struct Pinches : Gestures {
    PinchGesture pinch;
    PinchGesture::PinchInfo last;
    Pinches() {
        // Makes a listener that also keeps the info of the latest event, whichever of the three it
        // was.
        const auto keep = [this](const std::string& name) {
            return [this, name](PinchGesture&, const PinchGesture::PinchInfo& info) {
                heard.push_back(name);
                last = info;
            };
        };
        pinch.OnPinchBeganEvent.Add(this, keep("began"));
        pinch.OnPinchMovedEvent.Add(this, keep("moved"));
        pinch.OnPinchEndedEvent.Add(this, keep("ended"));
        gestures.AddGesture(pinch);
        Frame();
    }
    // Each finger moves 25 pixels outwards, more than the 20 that count as a movement. The pinch
    // begins with the fingers 625 - 375 = 250 pixels apart.
    void Begin() {
        Down(0, {400, 100});
        Down(1, {600, 100});
        Move(0, {375, 100});
        Move(1, {625, 100});
    }
};

TEST_F(Pinches, TwoMovingFingersScaleAndTurn) {
    Begin();
    EXPECT_EQ(Heard(), Names{"began"});
    // The scale counts from where the pinch began, not from the touches, which were 200 pixels
    // apart and would give 1.25.
    EXPECT_EQ(last.scale, 1);
    EXPECT_EQ(last.position, (Vec2{500, 100}));
    Move(1, {875, 100});
    EXPECT_EQ(Heard(), Names{"moved"});
    // The fingers are now 875 - 375 = 500 pixels apart, twice the 250 of the beginning.
    EXPECT_FLOAT_EQ(last.scale, 2);
}

TEST_F(Pinches, ANewFingerTakesUpThePausedPinchAtTheSameScale) {
    Begin();
    Move(1, {875, 100});
    Up(1, {875, 100});
    Heard();
    Down(1, {475, 100});
    Move(1, {500, 100});
    EXPECT_EQ(Heard(), Names{"moved"});
    // The fingers are only 125 pixels apart, which against the first 250 would be 0.5. The pinch
    // goes on from the scale it was paused at instead.
    EXPECT_FLOAT_EQ(last.scale, 2);
    // One finger is still down, so the pinch is only paused; the end comes with the last lift.
    Up(0, {375, 100});
    EXPECT_EQ(Heard(), Names{});
    Up(1, {500, 100});
    EXPECT_EQ(Heard(), Names{"ended"});
    EXPECT_FLOAT_EQ(last.scale, 2);
}

TEST_F(Pinches, AThirdFingerEndsIt) {
    Begin();
    Heard();
    Down(2, {500, 300});
    // After the third finger has ended the pinch, the first two no longer move it.
    Move(0, {100, 100});
    EXPECT_EQ(Heard(), Names{"ended"});
}

TEST_F(Pinches, OneWheelNotchZoomsALittleEitherWay) {
    engine::Input::FeedHover({500, 250});
    const auto zoom = [this](float notches) {
        engine::Input::FeedWheel(notches);
        Frame();
        return last.scale;
    };
    EXPECT_NEAR(zoom(1), 1.13f, 0.1f);
    EXPECT_NEAR(zoom(-1), 0.82f, 0.1f);
    // Taking off about 0.18 for each notch would end far below zero after 100 of them; the scale
    // has to stay positive.
    EXPECT_GT(zoom(-100), 0);
}

TEST_F(Gestures, TouchesThatVanishLeaveNothingBehind) {
    DragGesture drag;
    Hear(drag.OnDragMovedEvent, "moved");
    PinchGesture pinch;
    Hear(pinch.OnPinchBeganEvent, "pinch");
    gestures.AddGesture(drag);
    gestures.AddGesture(pinch);
    Frame();
    // Uses another finger than the touches below. If finger 0 were still counted, this one would
    // be a second finger: the drag would stay silent and a pinch could begin.
    const auto dragOnce = [this] {
        Down(1, {100, 100});
        Move(1, {200, 100});
        Move(1, {300, 100});
        Up(1, {300, 100});
        return Heard();
    };
    // Taken away by the system.
    Down(0, {100, 100});
    Move(0, {200, 100});
    Touch(0, engine::TouchPhase::Cancelled, {200, 100});
    Heard();
    EXPECT_EQ(dragOnce(), (Names{"moved", "moved"}));
    // Lifted while input is off.
    Down(0, {100, 100});
    input.SetActive(false);
    // Nobody hears this lift, so switching input off and on has to clear the touch.
    Up(0, {100, 100});
    input.SetActive(true);
    Heard();
    EXPECT_EQ(dragOnce(), (Names{"moved", "moved"}));
}

TEST_F(Gestures, MaskedKindsHearNoTouches) {
    TapGesture tap;
    Hear(tap.OnTappedEvent, "tap");
    gestures.AddGesture(tap);
    Frame();
    // The mask names the kinds that are let through. Only the last of the three contains Tap,
    // hence a single tap.
    for (const GestureType mask : {GestureType::None, GestureType::Drag, GestureType::Tap | GestureType::Hold}) {
        gestures.AllowedGesturesMask = mask;
        Down(0, {100, 100});
        Up(0, {100, 100});
    }
    EXPECT_EQ(Heard(), Names{"tap"});
}

TEST_F(Gestures, ATurnedScreenDropsTouchesInProgress) {
    Hear(input.OnOrientationOrResolutionChangedEvent, "turned");
    Hear(input.OnTouchMovedEvent, "moved");
    Hear(input.OnTouchEndedEvent, "ended");
    Down(0, {100, 100});
    engine::Screen::Set({500, 1000}, 160);
    // The finger is still down, but its touch began on the old screen, so neither its moves nor
    // its lift are passed on.
    Move(0, {200, 100});
    Up(0, {200, 100});
    EXPECT_EQ(Heard(), Names{"turned"});
}

TEST_F(Gestures, KeysReachThoseWhoAskedForThem) {
    struct Receiver {
        std::string keys;
        void OnKey(const std::string& key) { keys += key; }
    } one, other;
    KeyboardListener listener(input);
    listener.RegisterCallbackForKeys({&one, &Receiver::OnKey}, {"E", "F"});
    listener.RegisterCallbackForKey({&other, &Receiver::OnKey}, "F");
    Hear(input.OnBackButtonPressedEvent, "back");
    const auto press = [this](const char* key) {
        engine::Input::FeedKey(key, true);
        // Pressed and let go within one frame, and the key must still be reported, exactly once.
        engine::Input::FeedKey(key, false);
        Frame();
    };
    for (const char* key : {"E", "F", "G", "Escape"}) press(key);
    // The pair of object and method finds the entry to remove, and only for this key; the other
    // receiver keeps its F.
    listener.DeregisterCallbackForKey({&one, &Receiver::OnKey}, "F");
    press("F");
    EXPECT_EQ(one.keys, "EF");
    EXPECT_EQ(other.keys, "FF");
    EXPECT_EQ(Heard(), Names{"back"});
}

}  // namespace
}  // namespace Velmora
