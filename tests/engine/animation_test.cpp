/*
 * Checks the animation engine from single easing values up to whole characters, by building small
 * objects from JSON and stepping time by hand. Frame advances the clock and runs updates,
 * animations and destructions in a fixed order, so poses, events and particle counts can be
 * foretold exactly. Clips write to parts and component fields and call methods by name; Diary and
 * Listener write down those calls for comparison. The fixtures build on each other: AnimationTest
 * sets up the project and checks that no object survives, AnimatorTest adds a door with a
 * controller, and SharedAnimatorsTest loads the game's own animators from the assets.
 */
#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/animation/character.h"
#include "engine/animation/clip_player.h"
#include "engine/animation/curve.h"
#include "engine/animation/particles.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/resources.h"
#include "engine/scene/drawable.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite_renderer.h"

namespace engine {

// Writes down what clips call.
class Diary : public Component {
public:
    std::string m_text;
    int m_pages = 0;
    Color m_ink;
    std::string m_picture = "closed";
    std::function<void()> m_reaction;

    // Writes before it reacts, so a reaction that plays another state or destroys the object finds
    // the entry already made.
    void Note(const std::string& text) {
        m_text += text;
        if (m_reaction) m_reaction();
    }
    // Takes the whole event instead of its text alone, and so can note the object the event points
    // to, as in "c@Effects/Dust".
    void NoteEvent(const AnimationEvent& event) { m_text += event.text + "@" + event.object.Path(); }
    // Clips reach what is listed here by name: fields without their m_, as in "Diary.pages" or
    // "ink.a", and methods as event calls. Renaming a member breaks the JSON in the tests below.
    DESCRIBE(Diary, (Component), m_pages, m_ink, m_picture, Note, NoteEvent)
};
REGISTER_COMPONENT(Diary);

namespace {

class AnimationTest : public testing::Test {
protected:
    void SetUp() override {
        Time::Reset();
        Scenes::SetProject(&m_project);
    }
    void TearDown() override {
        Scenes::SetProject(nullptr);
        // Tests may leave their objects standing. Once the project is unset none may be left, or
        // they would leak into the next test.
        EXPECT_EQ(World::CountObjects(), 0);
    }
    // As the main loop does it.
    static void Frame(double seconds = 0.1) {
        Time::Advance(seconds);
        // LateUpdate comes after the animations and so sees the poses of this frame. Destructions
        // come last, so what an update or a clip event destroys is cleared away before Frame
        // returns.
        World::Update();
        Animations::Update();
        World::LateUpdate();
        World::CarryOutDestructions();
    }
    static Object& Make(const std::string& json) {
        // The template's name "test" also becomes the name of the root object, which the messages
        // about broken clips repeat.
        return Template::FromJson(ParseJson(json, "test"), "test")->Instantiate();
    }
    static std::shared_ptr<const Clip> MakeClip(const char* json) {
        return Clip::FromJson(ParseJson(json, "test"), "Test/Wave.clip");
    }
    Container m_project{"the project"};
};

// --- easings and curves

TEST(EasingTest, EveryKindLeadsFromHereToThereAndKeepsItsNumber) {
    // The numbers 0 to 31 are walked without gaps, so each must be a valid Ease.
    for (int number = 0; number <= 31; ++number) {
        const auto ease = static_cast<Ease>(number);
        EXPECT_NEAR(Eased(ease, 0), 0, 1e-3) << EnumName(ease);
        EXPECT_NEAR(Eased(ease, 1), 1, 1e-3) << EnumName(ease);
        const std::string name(EnumName(ease));
        const float half = Eased(ease, 0.5f);
        const bool isBothWays = name.starts_with("EaseInOut");
        // The check for both ways has to come first, because names with "EaseInOut" start with
        // "EaseIn" too. Half-way in time, the kinds that ease in are still below half, and the
        // rest, Linear included, have reached it.
        EXPECT_TRUE(isBothWays                   ? std::abs(half - 0.5f) < 1e-3f
                    : name.starts_with("EaseIn") ? half < 0.5f
                                                 : half >= 0.5f)
            << name;
    }
    // An ease can be read from its number as well as its name, so moving a value within the enum
    // would change what stored numbers mean.
    EXPECT_EQ(FromJson<Ease>(ParseJson("21", "test")), Ease::Linear);
    EXPECT_EQ(FromJson<Ease>(ParseJson("27", "test")), Ease::EaseOutBack);
    EXPECT_EQ(FromJson<Ease>(ParseJson("\"EaseInOutElastic\"", "test")), static_cast<Ease>(31));
    // Known points of the published curves.
    EXPECT_NEAR(Eased(Ease::EaseInBack, 0.5f), 0.25f * (2.70158f * 0.5f - 1.70158f), 1e-5);
    // The bounce touches the goal for the first time at 1 / 2.75 and falls back to 0.75 at the
    // lowest point after it.
    EXPECT_NEAR(Eased(Ease::EaseOutBounce, 1 / 2.75f), 1, 1e-5);
    EXPECT_NEAR(Eased(Ease::EaseOutBounce, 1.5f / 2.75f), 0.75f, 1e-5);
}

TEST(CurveTest, GivesValuesOnTheWayAndPastItsEnds) {
    // The keys are out of order on purpose. Sorted by time they read 1:2, 2:4, 3:5, 3:7, and the
    // two keys at 3 keep their order, which makes a jump there.
    const auto curve = FromJson<Curve>(ParseJson(R"([[3, 5], [1, 2, "EaseInQuad"], [2, 4], [3, 7]])", "test"));
    // An ease belongs to the stretch that begins at its key: 1.5 gives 2 + 2 * 0.5² = 2.5. The
    // next stretch is straight, so 2.5 gives 4.5. At 3 the later of the two keys counts, and
    // outside the keys the nearest end value holds.
    const std::pair<float, float> points[] = {{-9, 2}, {1, 2}, {1.5f, 2.5f}, {2, 4}, {2.5f, 4.5f}, {3, 7}, {99, 7}};
    for (const auto& [time, value] : points) EXPECT_FLOAT_EQ(curve.At(time), value) << time;
    EXPECT_FLOAT_EQ(curve.Duration(), 3);
    EXPECT_FLOAT_EQ(curve.LastValue(), 7);
    EXPECT_EQ(FromJson<Curve>(ToJson(curve)).At(1.5f), curve.At(1.5f));

    // An empty curve is allowed and gives 0 throughout, while a bare number in the JSON makes a
    // curve with that one value at any time.
    EXPECT_EQ(Curve().Duration(), 0);
    EXPECT_EQ(Curve().At(1), 0);
    EXPECT_EQ(FromJson<Curve>(ParseJson("4", "test")).At(17), 4);
    // Flat at both ends: slow, fast, slow.
    const auto drawn = FromJson<Curve>(ParseJson("[[0, 0, 0, 0], [2, 1, 0, 0]]", "test"));
    EXPECT_FLOAT_EQ(drawn.At(1), 0.5f);
    // A tenth of the way along, the flat start gives 3 * 0.1² - 2 * 0.1³ = 0.028, where a straight
    // line would already give 0.1.
    EXPECT_LT(drawn.At(0.2f), 0.05f);
    EXPECT_THROW(FromJson<Curve>(ParseJson("[[0, 1], [2]]", "curves")), DataError);
}

// --- clips on their own

TEST_F(AnimationTest, ClipsMoveWhatTheyNameAndLetItGoAgain) {
    Object& house = Make(R"({"Diary": {}, "ClipPlayer": {}, "children": [
        {"name": "Wall", "children": [{"name": "Door", "at": [10, 20], "scale": 2, "active": false}]}]})");
    Object& door = *house.FindChild("Wall/Door");
    auto& diary = *house.Get<Diary>();
    auto& player = *house.Get<ClipPlayer>();
    // A paused clip stands still until SetTime moves it, and Frame then applies it. A part may be
    // given by its bare name, even if it lies deeper, or by its path.
    ClipHandle handle = player.StartPaused(MakeClip(R"({"tracks": [
        {"part": "Door", "property": "position", "relative": true, "keys": [[0, [0, 0]], [1, [100, 0]]]},
        {"part": "Wall/Door", "property": "scale", "keys": [[0, 1], [1, 3]]},
        {"part": "Door", "property": "active", "keys": [[0, false], [0.5, true]]},
        {"property": "Diary.pages", "keys": [[0, 0], [1, 9]]},
        {"property": "ink.a", "keys": [[0, 0], [1, 1]]},
        {"property": "picture", "keys": [[0, "open"], [0.5, "a text too long for any small buffer"]]},
        {"property": "y", "keys": [[0, 7]]}]})"));
    const auto show = [&](float time) {
        handle.SetTime(time);
        Frame();
    };
    show(0.25f);
    // A quarter of the way, the relative track adds 25 to the door's own x of 10. The scale isn't
    // relative, so 1 + 2 * 0.25 = 1.5 replaces the 2 from the template.
    EXPECT_EQ(door.AnchoredPosition(), (Vec2{35, 20}));
    EXPECT_EQ(door.Scale(), (Vec2{1.5f, 1.5f}));
    EXPECT_FALSE(door.IsActive()) << "a switch does not turn half-way";
    // The track stands at 9 * 0.25 = 2.25, and the whole-number field holds 2.
    EXPECT_EQ(diary.m_pages, 2);
    EXPECT_EQ(diary.m_ink, (Color{1, 1, 1, 0.25f}));
    EXPECT_EQ(diary.m_picture, "open");
    EXPECT_EQ(house.AnchoredPosition(), (Vec2{0, 7}));

    // Code moves the same things meanwhile: relative values follow, and single numbers leave the others alone.
    door.SetAnchoredPosition({1000, 0});
    house.SetAnchoredPosition({5, 5});
    // Time 9 lies past the end and counts as 1, so the full 100 is added to the 1000 set by code.
    // The y track overrides the 5 given to the house but leaves its x alone.
    show(9);
    EXPECT_EQ(door.AnchoredPosition(), (Vec2{1100, 0}));
    EXPECT_EQ(house.AnchoredPosition(), (Vec2{5, 7}));
    EXPECT_TRUE(door.IsActive());
    EXPECT_EQ(diary.m_picture, "a text too long for any small buffer");

    handle.Remove();
    EXPECT_FALSE(handle);
    Frame();
    // Removing the clip gives back the value beneath it. For the position that is what code set
    // meanwhile, not the template's [10, 20]; things code didn't touch return to the template.
    EXPECT_EQ(door.AnchoredPosition(), (Vec2{1000, 0}));
    EXPECT_EQ(door.Scale(), (Vec2{2, 2}));
    EXPECT_FALSE(door.IsActive());
    EXPECT_EQ(diary.m_picture, "closed");
    EXPECT_EQ(diary.m_ink, Color::k_white);
}

TEST_F(AnimationTest, CalmThingsShareEverySecondFrameAndLoseNoTime) {
    constexpr double k_frame = 1.0 / 60;
    Object& bay = Make(R"({"children": [
        {"name": "Boat", "Animator": {"controller": {
            "states": {"Rides": {"clip": {"calm": true, "loop": true, "tracks": [{"property": "x", "keys": [[0, 0], [60, 3600]]}]}},
                       "Sinks": {"on": "sink", "clip": {"tracks": [{"property": "y", "keys": [[0, -9]]}]}}}}}},
        {"name": "Buoy", "ClipPlayer": {"playsWhenEnabled": true, "clips": [
            {"calm": true, "loop": true, "tracks": [{"property": "x", "keys": [[0, 0], [60, 3600]]}]}]}}]})");
    const Object &boat = *bay.FindChild("Boat"), &buoy = *bay.FindChild("Buoy");
    // A few frames pass first, so that the count below starts with both already moving.
    for (int i = 0; i < 4; ++i) Frame(k_frame);
    int moves = 0;
    const float start = boat.AnchoredPosition().x;
    for (int i = 0; i < 60; ++i) {
        const float boatBefore = boat.AnchoredPosition().x, buoyBefore = buoy.AnchoredPosition().x;
        Frame(k_frame);
        const bool hasMoved = boat.AnchoredPosition().x != boatBefore;
        // An Animator and a ClipPlayer must move in the very same frames, not merely equally
        // often.
        EXPECT_EQ(buoy.AnchoredPosition().x != buoyBefore, hasMoved);
        moves += hasMoved;
    }
    EXPECT_EQ(moves, 30);
    // The track runs 3600 units in 60 seconds, or 60 a second. Each of the 30 moves makes up for
    // two frames, 2 units, so one second still brings 60.
    EXPECT_NEAR(boat.AnchoredPosition().x - start, 60, 0.1f);
    // What is asked of them doesn't wait, whichever frame it is.
    for (const int frames : {1, 2}) {
        // One frame and then two before the trigger put it on either side of the two-frame rhythm.
        // In both cases a single frame must be enough to show the new state.
        boat.Get<Animator>()->Play("Rides");
        for (int i = 0; i < frames; ++i) Frame(k_frame);
        boat.Get<Animator>()->SetTrigger("sink");
        Frame(k_frame);
        EXPECT_EQ(boat.AnchoredPosition().y, -9);
    }
}

TEST_F(AnimationTest, ScrubbingFiresEachEventOnceForEachPassing) {
    Object& house = Make(R"({"Diary": {}, "ClipPlayer": {}})");
    auto& diary = *house.Get<Diary>();
    // The events are out of order, and one lies at 3 although the clip is 1 long; it is moved to
    // the end.
    ClipHandle handle = house.Get<ClipPlayer>()->StartPaused(MakeClip(R"({"length": 1, "events": [
        {"time": 0.5, "call": "Note", "argument": "b"}, {"time": 0, "call": "Note", "argument": "a"},
        {"time": 3, "call": "NoteEvent", "argument": {"text": "c", "object": "Effects/Dust"}}]})"));
    const auto passed = [&](float time) {
        diary.m_text.clear();
        handle.SetTime(time);
        Frame();
        return diary.m_text;
    };
    // The first time set includes its own moment, or an event at 0 could not fire. After that, an
    // event fires when time arrives at it or passes it going forward, and standing still repeats
    // nothing.
    EXPECT_EQ(passed(0), "a");
    EXPECT_EQ(passed(0.5f), "b");
    EXPECT_EQ(passed(0.5f), "");
    EXPECT_EQ(passed(7), "c@Effects/Dust") << "what lies behind the end comes with the end";
    EXPECT_EQ(passed(8), "");
    EXPECT_EQ(passed(0.4f), "") << "nothing on the way back";
    EXPECT_EQ(passed(0.6f), "b");
    handle.SetLoops(true);
    EXPECT_EQ(passed(0), "a");
    // The a of the first round was told by the call before. From 0 to 2.1 the first round still
    // gives b and c, the second a, b and c, and the third only its a.
    EXPECT_EQ(passed(2.1f), "bc@Effects/Dustabc@Effects/Dusta") << "all rounds";
}

TEST_F(AnimationTest, HandlesOutliveDeactivationButNotTheirObject) {
    Object& house = Make(R"({"ClipPlayer": {}})");
    auto& player = *house.Get<ClipPlayer>();
    const auto turn = MakeClip(R"({"tracks": [{"property": "rotation", "keys": [[0, 0], [1, 90]]}]})");
    const auto grow = MakeClip(
        R"({"tracks": [{"property": "rotation", "keys": [[0, 5]]}, {"property": "scale", "keys": [[0, 1], [1, 2]]}]})");
    house.SetActive(false);
    // A clip may be started and moved while its object is inactive. Nothing is written until
    // activation, which applies the pose at once: 90 * 0.5 = 45.
    ClipHandle first = player.StartPaused(turn);
    first.SetTime(0.5f);
    Frame();
    EXPECT_EQ(house.Rotation(), 0);
    house.SetActive(true);
    EXPECT_EQ(house.Rotation(), 45) << "before the object is first drawn";
    ClipHandle second = player.Start(grow);
    Frame();
    EXPECT_EQ(house.Rotation(), 5) << "the later clip wins";
    EXPECT_NEAR(house.Scale().x, 1.1f, 1e-5);
    // The earlier clip was covered, not stopped, so its 45 shows again once the later one is gone.
    second.Remove();
    Frame();
    EXPECT_EQ(house.Rotation(), 45);
    house.Destroy();
    Frame();
    EXPECT_FALSE(first);
    // A handle whose object is gone reads as false, and calls on it must do nothing.
    first.SetTime(1);
    first.Remove();
}

TEST_F(AnimationTest, BrokenClipsNameThemselvesOnceAndDoWhatTheyCan) {
    const LogCapture log;
    Object& house = Make(R"({"ClipPlayer": {}})");
    const auto clip = MakeClip(R"({"tracks": [
        {"part": "Cellar", "property": "scale", "keys": [[0, 1]]}, {"property": "colour", "keys": [[0, 1]]},
        {"property": "depth", "keys": [[0, "deep"]]}, {"property": "rotation", "keys": [[0, 30], ["soon", 4]]}],
        "events": [{"call": "Explode"}], "length": 1, "speed": 3})");
    auto& player = *house.Get<ClipPlayer>();
    player.Start(clip);
    // Started twice and shown for two frames, the clip must still make each complaint once, which
    // the exact count of 6 below checks.
    player.Start(clip);
    Frame();
    Frame();
    // One unreadable key doesn't spoil its track: the key at 0 still gives 30.
    EXPECT_EQ(house.Rotation(), 30);
    for (const char* expected : {"Wave.clip: test has no part Cellar", "no colour", "depth can't have a text",
                                 "calls Explode", "tracks[3].keys[1]: ", "speed"}) {
        EXPECT_TRUE(log.Has(expected)) << expected;
    }
    EXPECT_EQ(log.Entries().size(), 6u) << testing::PrintToString(log.Entries());
    EXPECT_EQ(Clip::Load("Nowhere/Nothing"), nullptr);
    // Load adds the ending to the path itself and answers a missing clip with null and a log
    // entry.
    EXPECT_TRUE(log.Has("Nowhere/Nothing.clip"));
}

// --- animators

constexpr const char* k_door = R"({"Diary": {}, "CanvasGroup": {}, "Animator": {"controller": {
    "start": "Intro",
    "states": {
        "Intro": {"clip": {"tracks": [{"property": "rotation", "keys": [[0, 10], [1, 20]]}]}, "next": "Rest"},
        "Rest": {},
        "Exit": {"clip": {"tracks": [{"property": "alpha", "keys": [[0, 1], [0.5, 0]]}],
                          "events": [{"time": 0.5, "call": "Note", "argument": "Exit"}]}},
        "Turned": {"clip": {"length": 2, "tracks": [{"property": "rotation", "keys": [[0, 100]]}]}, "on": "Turn", "blend": 0.2, "speed": 2},
        "Swing": {"clip": {"loop": true, "tracks": [{"property": "rotation", "keys": [[0, 0], [1, 100]]}]}, "on": ""},
        "Locked": {}
    },
    "parameters": {"IsLocked": false, "Level": 3},
    "transitions": [{"to": "Locked", "when": ["IsLocked", "Level >= 5"]}, {"from": "Locked", "to": "Rest", "when": "!IsLocked"}]
}}})";

// Works on the door described above. Exit names no "on" and is taken by a trigger of its own name,
// while Turned waits for Turn. The transition to Locked names no "from" and can start in whatever
// state the door is in.
class AnimatorTest : public AnimationTest {
protected:
    void SetUp() override {
        AnimationTest::SetUp();
        m_door = &Make(k_door);
        m_animator = m_door->Get<Animator>();
        // Writes each ended state as "Intro() ", with the trigger that led to it in the brackets
        // and a minus sign if it had no clip.
        m_animator->ClipEndedEvent.Add(&*m_door,
                                       [this](const std::string& state, const Clip* clip, const std::string& trigger) {
                                           m_ended += fmt::format("{}{}({}) ", state, clip ? "" : "-", trigger);
                                       });
    }
    void TearDown() override {
        m_door = nullptr;
        AnimationTest::TearDown();
    }
    // The Ref turns false when the door is destroyed, but m_animator is a plain pointer and may
    // not be used after that.
    Ref<Object> m_door;
    Animator* m_animator = nullptr;
    std::string m_ended;
};

TEST_F(AnimatorTest, BeginsWithItsFirstStateAndGoesOnToTheNext) {
    EXPECT_EQ(m_door->Rotation(), 10) << "before the first frame";
    for (int i = 0; i < 3; ++i) Frame(0.1);
    // Intro turns from 10 to 20 in one second, so 0.3 seconds give 13. After 1 second "next" leads
    // to Rest.
    EXPECT_NEAR(m_door->Rotation(), 13, 1e-4);
    for (int i = 0; i < 7; ++i) Frame(0.1);
    EXPECT_TRUE(m_animator->IsInState("Rest"));
    EXPECT_EQ(m_door->Rotation(), 0) << "a state without a clip shows the template's pose";
    EXPECT_EQ(m_ended, "Intro() ");
    Frame();
    EXPECT_EQ(m_ended, "Intro() Rest-() ");
}

TEST_F(AnimatorTest, TriggersWaitUntilTheyAreTakenOrReset) {
    m_animator->SetTrigger(Animator::Hash("Exit"));
    EXPECT_TRUE(m_animator->IsTriggerSet("Exit"));
    EXPECT_TRUE(m_animator->IsInState("Intro"));
    // A trigger is taken by the next Frame, not by SetTrigger, so resetting it before then leaves
    // the state as it was.
    m_animator->ResetTrigger("Exit");
    Frame();
    EXPECT_TRUE(m_animator->IsInState("Intro"));

    m_door->SetActive(false);
    // Triggers set on an inactive object are kept and taken in the first frame after it wakes.
    m_animator->SetTrigger("Exit");
    Frame();
    EXPECT_TRUE(m_animator->IsTriggerSet("Exit"));
    m_door->SetActive(true);
    Frame();
    EXPECT_FALSE(m_animator->IsTriggerSet("Exit"));
    EXPECT_EQ(m_animator->CurrentState(), "Exit");
    // The frame that took the trigger showed the first moment of Exit, so 5 frames of 0.1 reach
    // its end at 0.5. Intro was left early and is missing from m_ended.
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(m_door->Get<Diary>()->m_text, "Exit");
    EXPECT_EQ(m_ended, "Exit(Exit) ");
    EXPECT_EQ(m_door->Get<CanvasGroup>()->Alpha(), 0);

    m_animator->SetTrigger("Exit");
    Frame();
    EXPECT_EQ(m_door->Get<CanvasGroup>()->Alpha(), 1) << "a trigger may begin its own state anew";

    const LogCapture log;
    // Resetting an unknown trigger is silent, but setting one is logged, since nothing could ever
    // come of it.
    m_animator->ResetTrigger("Sing");
    EXPECT_TRUE(log.Entries().empty());
    m_animator->SetTrigger("Sing");
    EXPECT_TRUE(log.Has("Sing"));
}

TEST_F(AnimatorTest, StatesTakeOverSmoothly) {
    Frame();
    m_animator->SetTrigger("Turn");
    Frame();
    EXPECT_TRUE(m_animator->IsInTransition());
    // A clip of length 2 at speed 2 lasts 1 second.
    EXPECT_FLOAT_EQ(m_animator->StateLength(), 1);
    EXPECT_NEAR(m_door->Rotation(), 11, 1e-4) << "a state begins with its first moment";
    Frame(0.05);
    // After 0.05 of the 0.2 seconds a quarter of the way from 11 to 100 is done: 33.25. The
    // state's speed doesn't shorten the blend.
    EXPECT_NEAR(m_door->Rotation(), 11 + 89 * 0.25f, 1e-3);
    m_animator->SetTrigger("Exit");
    Frame();
    // Exit has no rotation track, so the template's 0 shows at once instead of the half-finished
    // turn.
    EXPECT_EQ(m_door->Rotation(), 0) << "no blend was asked for";
    EXPECT_FALSE(m_animator->IsInTransition());
}

TEST_F(AnimatorTest, FlagsAndNumbersDecide) {
    m_animator->SetBool("IsLocked", true);
    EXPECT_EQ(m_animator->GetInteger("Level"), 3);
    Frame();
    // The conditions in a "when" list must hold together. The flag alone isn't enough while Level
    // is 3.
    EXPECT_TRUE(m_animator->IsInState("Intro"));
    m_animator->SetInteger("Level", 5);
    Frame();
    Frame();
    EXPECT_TRUE(m_animator->IsInState("Locked"));
    EXPECT_TRUE(m_animator->GetBool("IsLocked")) << "only triggers fall back";
    m_animator->SetBool("IsLocked", false);
    Frame();
    // A state can also be asked for by its full path with the layer in front.
    EXPECT_TRUE(m_animator->IsInState("Base Layer.Rest"));
}

TEST_F(AnimatorTest, PlaysAStateAtOnceAndAlsoAtItsEnd) {
    std::string heard;
    m_animator->StateLeftEvent.Add(&*m_door,
                                   [&](int hash, int) { heard += hash == Animator::Hash("Intro") ? "left " : "? "; });
    m_animator->StateEnteredEvent.Add(
        &*m_door, [&](int, int path) { heard += path == Animator::Hash("Base Layer.Exit") ? "entered " : "? "; });
    // Play doesn't wait for a frame: the events, the pose and the length have changed by the time
    // it returns. The clip event at 0.5 and the report of the end are skipped, as the next Frame
    // shows.
    m_animator->Play("Exit", Animator::k_atEnd);
    EXPECT_EQ(heard, "left entered ");
    EXPECT_EQ(m_door->Get<CanvasGroup>()->Alpha(), 0);
    EXPECT_FLOAT_EQ(m_animator->StateLength(), 0.5f);
    Frame();
    EXPECT_EQ(m_door->Get<Diary>()->m_text + m_ended, "") << "the way there was not played";
    m_animator->Play("Swing", 3.25f);
    // 3.25 is a quarter into the fourth round of the loop, which gives 25.
    EXPECT_NEAR(m_door->Rotation(), 25, 1e-3);
    m_animator->Play("Intro", 1);
    // Intro, placed at its end, still goes on to its next state in the following frame.
    Frame();
    EXPECT_TRUE(m_animator->IsInState("Rest"));
}

TEST_F(AnimatorTest, ReactivationRestartsUnlessToldOtherwise) {
    m_animator->Play("Swing", 0.5f);
    m_door->SetActive(false);
    m_door->SetActive(true);
    // By default, switching the object off and on returns the animator to its start state.
    EXPECT_TRUE(m_animator->IsInState("Intro"));

    m_animator->SetKeepsStateWhileInactive(true);
    m_animator->Play("Swing", 0.5f);
    m_door->SetActive(false);
    m_door->SetRotation(77);
    Frame();
    EXPECT_EQ(m_door->Rotation(), 77);
    m_door->SetActive(true);
    // The kept state and its time win over the 77 written meanwhile: half of Swing gives 50 as
    // soon as the object is active.
    EXPECT_NEAR(m_door->Rotation(), 50, 1e-3);

    // Switching off only the animator leaves the parts to others for a while.
    m_animator->SetKeepsStateWhileInactive(false);
    m_animator->SetEnabled(false);
    m_door->SetRotation(77);
    Frame();
    EXPECT_EQ(m_door->Rotation(), 77);
    m_animator->SetEnabled(true);
    // Unlike deactivating the object, disabling the animator doesn't restart it, even without
    // SetKeepsStateWhileInactive.
    EXPECT_TRUE(m_animator->IsInState("Swing"));
}

TEST_F(AnimatorTest, ObjectsMayHaveClipsOfTheirOwn) {
    // Copies the clip before changing it, because the loaded one is const. SetClip then replaces
    // it on this animator, and Clone carries the replacement along.
    auto own = std::make_shared<Clip>(*m_animator->FindClip("Exit"));
    own->AddEvent({0.1f, "Note", "early "});
    m_animator->SetClip("Exit", own);
    Object& copy = m_door->Clone();
    copy.Get<Animator>()->SetTrigger("Exit");
    Object& other = Make(k_door);
    other.Get<Animator>()->SetTrigger("Exit");
    for (int i = 0; i < 7; ++i) Frame();
    EXPECT_EQ(copy.Get<Diary>()->m_text, "early Exit");
    EXPECT_EQ(other.Get<Diary>()->m_text, "Exit");
    // The original door adds nothing either: 0.7 seconds are not enough to finish Intro.
    EXPECT_EQ(m_ended, "") << "the copy has no listeners";
}

TEST_F(AnimatorTest, WhatAClipCallsMayTurnEverythingRound) {
    auto& diary = *m_door->Get<Diary>();
    // The note comes from the event at the very end of Exit, so Swing begins before the end of
    // Exit would be told, and that report is dropped.
    diary.m_reaction = [&] { m_animator->Play("Swing"); };
    m_animator->SetTrigger("Exit");
    for (int i = 0; i < 7; ++i) Frame();
    EXPECT_EQ(diary.m_text, "Exit");
    EXPECT_TRUE(m_animator->IsInState("Swing"));
    EXPECT_EQ(m_ended, "") << "the state was left before its end was told";

    // The object may even be destroyed by its own clip event; the frames after that must run
    // without it.
    diary.m_reaction = [&] { m_door->Destroy(); };
    m_animator->SetTrigger("Exit");
    for (int i = 0; i < 7; ++i) Frame();
    EXPECT_FALSE(m_door);
}

TEST_F(AnimationTest, BrokenAnimatorsNameThePlace) {
    const LogCapture log;
    const auto controller =
        AnimatorController::FromJson(ParseJson(R"({"start": "Opne", "states": {"Open": {"next": "Shut"}},
        "transitions": [{"to": "Open"}, {"to": "Open", "when": "Level > high"}]})",
                                               "test"),
                                     "Doors/Gate.animator");
    ASSERT_TRUE(controller);
    // An unknown start falls back to the first state, and the controller stays usable. One without
    // states isn't made at all.
    EXPECT_EQ(controller->Start(), 0);
    for (const char* expected : {"no state Opne", "no state Shut", "needs \"when\"", "whole number"}) {
        EXPECT_TRUE(log.Has(expected)) << expected;
    }
    EXPECT_EQ(AnimatorController::FromJson(ParseJson("{}", "test"), "Empty.animator"), nullptr);
}

// --- the shared animators

// Hears what the shared clips report.
class Listener : public Component {
public:
    std::string m_heard;
    void Hear(const std::string& what) { m_heard += m_heard.empty() ? what : " " + what; }
    // Takes the key the clip passes along, while the methods below note a fixed word. The shared
    // clips call them by these exact names, so the names must not change.
    void ExecuteAnimationCallback(const std::string& key) { Hear(key); }
    void OnIntroAnimationFinished() { Hear("Intro"); }
    void AnimationComplete() { Hear("Pressed"); }
    void Animator_CurtainsClosed() { Hear("Closed"); }
    void Animator_CurtainsOpened() { Hear("Opened"); }
    void SceneHidden() { Hear("Hidden"); }
    void LoadingDisplaying() { Hear("Loading"); }
    void TransitionComplete() { Hear("Complete"); }
    DESCRIBE(Listener, (Component), ExecuteAnimationCallback, OnIntroAnimationFinished, AnimationComplete,
             Animator_CurtainsClosed, Animator_CurtainsOpened, SceneHidden, LoadingDisplaying, TransitionComplete)
};
REGISTER_COMPONENT(Listener);

class SharedAnimatorsTest : public AnimationTest {
protected:
    void SetUp() override {
        AnimationTest::SetUp();
        Resources::AddRoot("assets/resources");
    }
    void TearDown() override {
        // The root, the controllers and the clips are kept between uses and must be dropped, or
        // the next test would find them.
        Resources::Forget();
        AnimatorController::Forget();
        Clip::Forget();
        AnimationTest::TearDown();
    }
    static Object& MakeWith(const std::string& animator) {
        // Placed at [3, 4] and not at 0, so the table shows that moves start from where the object
        // stands: FromLeft ends at 3 - 560 = -557. The children are there for the tracks that name
        // them.
        return Make(R"({"at": [3, 4], "CanvasGroup": {}, "Listener": {}, "Animator": {"controller": "Animations/)" +
                    animator + R"("},
            "children": [{"name": "Left"}, {"name": "Right"}, {"name": "Center", "CanvasGroup": {}}]})");
    }
    // Gives just what is heard during this call. Steps of 0.02 are taken until the time is
    // reached, so 0.05 means three frames.
    static std::string HeardWithin(Object& object, double seconds) {
        auto& listener = *object.Get<Listener>();
        listener.m_heard.clear();
        for (double time = 0; time < seconds; time += 0.02) Frame(0.02);
        return listener.m_heard;
    }
};

TEST_F(SharedAnimatorsTest, ReportWhatTheGameWaitsFor) {
    // An empty trigger means that none is set, so the start state is checked, and an empty report
    // means that nothing may be heard.
    const struct {
        const char* animator;
        const char* trigger;
        const char* report;
        float alpha;
        Vec2 position;
    } cases[] = {
        {"Popup", "", "Intro", 1, {3, 4}},
        {"Popup", "Exit", "Exit", 0, {3, 4}},
        {"Popup", "Hide", "Hide", 0, {3, 4}},
        {"Popup", "Show", "Show", 1, {3, 4}},
        {"Popup", "InstantHide", "InstantHide", 0, {3, 4}},
        {"Overlay", "", "", 0, {3, 4}},
        {"Overlay", "Entry", "Entry", 1, {3, 4}},
        {"Overlay", "Exit", "Exit", 0, {3, 4}},
        {"Herald", "Play", "", 1, {3, 4}},
        {"Herald", "Exit", "Exit", 0, {3, 264}},
        {"Toast", "", "Entry", 1, {3, 4}},
        {"Toast", "Exit", "Exit", 0, {3, 64}},
        {"Fade", "Present", "Present", 1, {3, 4}},
        {"Fade", "Dismiss", "Dismiss", 0, {3, 4}},
        {"FromTop", "Present", "Present", 1, {3, 4}},
        {"FromTop", "Dismiss", "Dismiss", 1, {3, 424}},
        {"FromBottom", "Dismiss", "Dismiss", 1, {3, -416}},
        {"FromLeft", "Dismiss", "Dismiss", 1, {-557, 4}},
        {"FromRight", "Dismiss", "Dismiss", 1, {563, 4}},
        {"PressedButton", "Press", "Pressed", 1, {3, 4}},
        {"Badge", "", "", 1, {3, 4}},
    };
    const LogCapture log;
    for (const auto& expected : cases) {
        Object& object = MakeWith(expected.animator);
        // Set before the first frame, the trigger cuts off the intro before it can report, which
        // is why Popup with Exit reports Exit alone.
        if (*expected.trigger) object.Get<Animator>()->SetTrigger(expected.trigger);
        const std::string name = fmt::format("{} {}", expected.animator, expected.trigger);
        EXPECT_EQ(HeardWithin(object, 1), expected.report) << name;
        EXPECT_NEAR(object.Get<CanvasGroup>()->Alpha(), expected.alpha, 1e-5) << name;
        EXPECT_EQ(object.AnchoredPosition(), expected.position) << name;
    }
    // An empty log shows that the parts, properties and calls named by the clips played here were
    // found.
    EXPECT_TRUE(log.Entries().empty()) << testing::PrintToString(log.Entries());
}

TEST_F(SharedAnimatorsTest, CurtainsCloseWaitAndOpen) {
    const LogCapture log;
    Object& curtains = MakeWith("Curtains");
    Animator& animator = *curtains.Get<Animator>();
    const Object& left = *curtains.FindChild("Left");
    EXPECT_EQ(left.AnchoredPosition().x, -1400);
    EXPECT_EQ(HeardWithin(curtains, 1), "");
    animator.SetBool("DropCurtains", true);
    EXPECT_EQ(HeardWithin(curtains, 2), "Closed Hidden");
    EXPECT_EQ(left.AnchoredPosition().x, 0);
    animator.SetBool("DropCurtains", false);
    EXPECT_EQ(HeardWithin(curtains, 2), "Opened Complete");
    EXPECT_EQ(left.AnchoredPosition().x, -1400);

    // With this trigger set beforehand the curtains close as usual and then wait for StartLoading
    // before they report that loading is shown.
    animator.SetTrigger("DropCurtainsPause");
    animator.SetBool("DropCurtains", true);
    EXPECT_EQ(HeardWithin(curtains, 2), "Closed Hidden");
    animator.SetTrigger("StartLoading");
    EXPECT_EQ(HeardWithin(curtains, 2), "Loading");
    animator.SetTrigger("SkipCurtains");
    animator.SetBool("DropCurtains", false);
    // SkipCurtains leaves no time for an opening movement: both reports must come within three
    // frames, with the curtain already outside.
    EXPECT_EQ(HeardWithin(curtains, 0.05), "Opened Complete");
    EXPECT_EQ(left.AnchoredPosition().x, -1400);
    EXPECT_TRUE(log.Entries().empty()) << testing::PrintToString(log.Entries());
}

// --- particles

TEST_F(AnimationTest, ParticlesAreBornFlyAndEnd) {
    Random::Seed(7);
    Object& effect =
        Make(R"({"ParticleSystem": {"duration": 0.5, "loop": false, "rate": 20, "bursts": [{"time": 0.2, "count": 5}],
        "life": 0.3, "atEnd": "Destroy"}})");
    const Ref<ParticleSystem> system = effect.Get<ParticleSystem>();
    int ended = 0;
    system->EndedEvent.Add(&effect, [&](ParticleSystem&) { ++ended; });
    std::vector<int> counts;
    for (int i = 0; i < 8; ++i) {
        Frame(0.1);
        counts.push_back(system ? system->Count() : -1);
    }
    // 2 are born in each of the first five frames, and the burst of 5 joins in the third, making
    // 11. From the fourth on, those born three frames earlier die, so 11 holds until births stop
    // after 0.5 seconds. Then 4 and 2 are left, and -1 marks that the system is gone.
    EXPECT_EQ(counts, (std::vector{2, 4, 11, 11, 11, 4, 2, -1}));
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(World::CountObjects(), 0);
}

TEST_F(AnimationTest, TheLengthOfAnEffectIsKnownBeforeItExists) {
    const auto effect =
        Template::FromJson(ParseJson(R"({"children": [{"ParticleSystem": {"duration": 1.5}}]})", "test"), "test");
    // Peek reads from the template without making an object, looks through its children too, and
    // gives null if the component is missing.
    EXPECT_EQ(effect->Peek<ParticleSystem>()->Duration(), 1.5f);
    EXPECT_EQ(effect->Peek<Animator>(), nullptr);
}

TEST_F(AnimationTest, StoppedParticlesFinishTheirWay) {
    Object& effect = Make(R"({"children": [{"ParticleSystem": {"rate": 100, "life": 1, "prewarm": true}},
        {"ParticleSystem": {"playsWhenEnabled": false, "life": 0.25, "mostParticles": 1}}]})");
    auto& fountain = *effect.Children()[0]->Get<ParticleSystem>();
    auto& spark = *effect.Children()[1]->Get<ParticleSystem>();
    // Prewarming begins as if the fountain had long been running: a rate of 100 times a life of 1
    // gives about 100.
    EXPECT_NEAR(fountain.Count(), 100, 10);
    EXPECT_FALSE(spark.IsAlive());
    spark.Emit(3);
    // Emit works on a system that isn't playing but still keeps to mostParticles, so 1 of the 3
    // appears.
    EXPECT_EQ(spark.Count(), 1);
    fountain.Stop();
    // Stop ends the births and lets living particles finish. At speed 5 each frame of 0.1 counts
    // as 0.5, so two frames outlast a life of 1, while the spark at normal speed needs three for
    // its 0.25.
    fountain.SetSimulationSpeed(5);
    Frame(0.1);
    EXPECT_TRUE(fountain.IsAlive());
    Frame(0.1);
    EXPECT_FALSE(fountain.IsAlive());
    EXPECT_TRUE(spark.IsAlive());
    Frame(0.1);
    EXPECT_FALSE(spark.IsAlive());
}

// --- characters

TEST_F(AnimationTest, CharactersWearSkinsAndPlayTracksOverEachOther) {
    Object& tom = Make(R"({"Character": {
            "skins": {"default": {}, "wet": {"Hat": ""}},
            "animations": {"walk": {"tracks": [{"part": "Hat", "property": "rotation", "keys": [[0, 10], [0.2, 10]]},
                                               {"part": "Hat", "property": "scale", "keys": [[0, 3]]}]},
                           "nod": {"tracks": [{"part": "Hat", "property": "rotation", "keys": [[0, 50], [0.2, 50]]}]}},
            "skin": "default", "animation": "walk", "color": "#808080"},
        "children": [{"name": "Hat", "SpriteRenderer": {"color": "#FF0000"}}]})");
    auto& character = *tom.Get<Character>();
    const Object& hat = *tom.FindChild("Hat");
    std::string ended;
    character.AnimationEndedEvent.Add(&tom, [&](int track, const Clip&) { ended += std::to_string(track); });
    character.Play(2, "nod", false);
    // Both tracks turn the hat, and track 2 wins with 50 although track 0 was started after it.
    // Nod has no scale, so the 3 from walk shows through.
    character.Play(0, "walk", true);
    Frame();
    EXPECT_EQ(hat.Rotation(), 50) << "the higher track wins, whatever was started last";
    EXPECT_EQ(hat.Scale().x, 3);
    // The character's colour is multiplied into its parts: half grey times full red gives 0.5.
    EXPECT_NEAR(hat.Get<SpriteRenderer>()->GetColor().r, 0.5f, 0.01f);
    for (int i = 0; i < 4; ++i) Frame();
    // Both clips last 0.2 seconds. Within 0.5 seconds nod ends once and walk finishes two rounds,
    // at 0.2 and 0.4.
    EXPECT_EQ(ended,
              "2"
              "0"
              "0")
        << "the repeating one tells every round";
    character.ClearTrack(2);
    Frame();
    EXPECT_EQ(hat.Rotation(), 10);

    const LogCapture log;
    // An unknown skin or animation is refused with false, and the skin worn so far stays on.
    EXPECT_FALSE(character.SetSkin("golden"));
    EXPECT_TRUE(log.Has("golden"));
    EXPECT_EQ(character.Skin(), "default");
    EXPECT_FALSE(character.Play(1, "fly", true));
    character.SetFlipped(true);
    // Flipping sets a side and doesn't toggle, so a second call must not turn the scale back to 1.
    character.SetFlipped(true);
    EXPECT_EQ(tom.Scale(), (Vec2{-1, 1}));
}

}  // namespace
}  // namespace engine
