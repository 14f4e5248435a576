/*
 * Plays animations, coroutines, flights and particle effects over simulated time and checks when
 * their callbacks run and what is left afterwards. Objects are mostly built from JSON, as game
 * data would describe them, and Play moves time on. Callbacks append letters to a shared string,
 * so one comparison shows order, number and omissions alike. Data-driven tweaks and the grading of
 * stalls are checked without any time passing.
 */
#include "core/game_fixture.h"

#include "core/animation/animated_game_component.h"
#include "core/animation/animation_components.h"
#include "core/animation/coroutine_utils.h"
#include "core/particles/particle_system_manager.h"
#include "core/probes/anr_buoy.h"
#include "core/tweaks/property_tweak.h"
#include "core/views/arcing_self_destructor.h"
#include "engine/base/log.h"
#include "engine/ui/label.h"

namespace Velmora {
namespace {

struct Animated : GameFixture {
    // Goes through a template, so components are created and filled by the same JSON reading that
    // data files use.
    engine::Object& Make(const char* json) {
        return engine::Template::FromJson(engine::ParseJson(json, "test"), "test")->Instantiate();
    }
    std::string heard;
};

// Each report of a clip takes one callback from the queue of its name. The first clip yields "1",
// the second "2"; "3", queued while "2" runs, would need a third clip but is cleared before it.
TEST_F(Animated, CallbacksRunOneByOneAsTheClipReports) {
    engine::Object& object = Make(R"({"AnimatedGameComponent": {}, "Animator": {"controller": {
        "start": "Rest",
        "states": {
            "Rest": {},
            "Exit": {"clip": {
                "length": 0.1, "events": [{"time": 0.1, "call": "ExecuteAnimationCallback", "argument": "Exit"}]
            }},
            "Mute": {"clip": {"length": 0.1}}
        }}}})");
    auto& animated = *object.Get<AnimatedGameComponent>();
    animated.TriggerAnimation("Exit", [this] { heard += "1"; });
    animated.QueueAnimationCallback("Exit", [&] {
        heard += "2";
        animated.QueueAnimationCallback("Exit", [this] { heard += "3"; });
    });
    // Halfway through the clip, whose event sits at its end, so nothing may have run yet.
    Play(0.05);
    EXPECT_EQ(heard, "");
    Play(0.2);
    EXPECT_EQ(heard, "1");
    animated.TriggerAnimation("Exit");
    Play(0.2);
    EXPECT_EQ(heard, "12");
    animated.ClearCallbacks();
    animated.TriggerAnimation("Exit");
    Play(0.2);
    EXPECT_EQ(heard, "12");

    engine::LogCapture log;
    animated.TriggerAnimation("Mute", [this] { heard += "m"; });
    Play(0.2);
    EXPECT_EQ(heard, "12m") << "a clip that forgets to report counts at its end";
    // There is no such state, so no clip could ever report. The callback runs at once, without any
    // Play, lest its caller wait forever.
    animated.TriggerAnimation("Unknown", [this] { heard += "u"; });
    EXPECT_EQ(heard, "12mu");
}

// A cutoff of 0.25 skips the first quarter of the clip: 2 s become 1.5 s, and after 1 s of playing
// the clip stands at 0.5 + 1 = 1.5 s.
TEST_F(Animated, ActivationClipsCanBeAbbreviated) {
    auto& clip = *Make(R"({"ActivationClipComponent": {"activationClip": {"length": 2}, "abbreviationCutoff": 0.25}})")
                      .Get<ActivationClipComponent>();
    EXPECT_EQ(clip.ClipDuration(), 2);
    clip.ShouldAbbreviate = true;
    EXPECT_EQ(clip.ClipDuration(), 1.5f);
    EXPECT_EQ(clip.GetClipTimeFromElapsed(1), 1.5f);
}

struct Routines : Animated {
    CoroutineRunner& runner = CoroutineRunner::Create();
};

// After 1.1 s in all the position is compared exactly: the last step has to land on the target,
// not stop short of it or pass it by part of a frame.
TEST_F(Routines, MovesEndExactlyAtTheirTarget) {
    engine::Object& object = engine::Object::Create("Coin");
    runner.StartRoutine(CoroutineUtils::MoveTo(&object, {100, 0, 0}, 1, [this] { heard = "there"; }));
    Play(0.5);
    EXPECT_NEAR(object.LocalPosition().x, 50, 5);
    Play(0.6);
    EXPECT_EQ(object.LocalPosition().x, 100);
    EXPECT_EQ(heard, "there");
}

// A duration of 0 leaves nothing to divide by, yet the function still has to be called with 1 and
// the end reported.
TEST_F(Routines, NormalisedTimeEndsWithOneEvenWithoutADuration) {
    for (const float duration : {0.2f, 0.0f}) {
        std::vector<float> times;
        bool isOver = false;
        runner.StartRoutine(CoroutineUtils::NormalisedTimeFunction(
            duration, [&](float t) { times.push_back(t); }, [&] { isOver = true; }));
        // Longer than both durations, so the routine is over before the locals that it refers to
        // go out of scope.
        Play(0.5);
        ASSERT_FALSE(times.empty());
        EXPECT_EQ(times.back(), 1);
        EXPECT_TRUE(isOver);
    }
}

// A step is either a plain function or a routine. The first runs inside StartRoutine, before any
// time passes; "c" has to wait until the 0.1 s of "b" are over.
TEST_F(Routines, StepsOfASequenceWaitForEachOther) {
    std::vector<CoroutineUtils::Step> steps;
    steps.emplace_back([this] { heard += "a"; });
    steps.emplace_back(CoroutineUtils::WaitFor(0.1f, [this] { heard += "b"; }));
    steps.emplace_back([this] { heard += "c"; });
    runner.StartRoutine(CoroutineUtils::RunInMixedSequence(std::move(steps)));
    EXPECT_EQ(heard, "a");
    Play(0.3);
    EXPECT_EQ(heard, "abc");
    // An empty set has nothing to wait for, so its callback runs at once.
    runner.StartRoutine(CoroutineUtils::RunSetWithCallback([this] { heard += "d"; }, {}));
    EXPECT_EQ(heard, "abcd");
}

// The flight of 0.3 s is still on its way after 0.1 s and gone after 0.4 s; the one without a
// duration is gone by the first check. Both must call back exactly once.
TEST_F(Animated, FlightsEndInDestruction) {
    for (const float duration : {0.3f, 0.0f}) {
        engine::Object& coin = engine::Object::Create("Coin");
        // Turns false when the object is destroyed, so it can be asked about a coin that no longer
        // exists.
        const engine::Ref<engine::Object> watched = &coin;
        coin.Add<ArcingSelfDestructor>().Initialise({.endPosition = {100, 0}, .duration = duration},
                                                    [this] { heard += "!"; });
        Play(0.1);
        EXPECT_EQ(static_cast<bool>(watched), duration > 0);
        Play(0.3);
        EXPECT_FALSE(watched);
    }
    EXPECT_EQ(heard, "!!");
}

// An effect is created whole or not at all. Each has 5 systems, so 39 effects make 195, and a
// fortieth would make 200, over the limit of 199.
TEST_F(Animated, ParticleEffectsStayWithinTheirBudget) {
    engine::JsonValue effect = {{"children", engine::JsonValue::array()}};
    for (int i = 0; i < 5; ++i) {
        effect["children"].push_back(
            {{"ParticleSystem", {{"duration", 0.1}, {"loop", false}, {"rate", 100}, {"life", 0.1}}}});
    }
    engine::Files::Write(folder / "Burst.template.json", engine::FormatJson(effect));
    engine::Resources::AddRoot(folder);
    auto& manager = engine::Object::Create("Effects").Add<ParticleSystemManager>();
    for (int i = 0; i < 50; ++i) manager.CreateParticleFX(engine::TemplateLink("Burst"), {});
    Play(k_frame);
    EXPECT_EQ(manager.GetObject().Children().size(), 39u) << "195 of at most 199 systems";
    // Emission and particles last 0.1 s each and nothing loops, so by now all effects have removed
    // themselves.
    Play(1);
    EXPECT_TRUE(manager.GetObject().Children().empty());
}

// Relative values multiply what the object has: a scale of 2 times 0.5 gives 1, and the red of
// #FF8000, which is 1, times 0.5 gives 0.5.
TEST_F(Animated, TweaksRestyleObjectsFromData) {
    engine::Object& object = Make(R"({"scale": 2, "Label": {"color": "#FF8000"}})");
    std::vector<RawPropertyTweak> raws;
    engine::JsonReader("test")
        .Read(raws, engine::ParseJson(R"([
        {"type": "ObjectTransformLocalPosition", "data": {"X": 3, "Y": 4}},
        {"type": "ObjectTransformUniformLocalScale", "data": {"Value": 0.5, "Relative": true}},
        {"type": "Nonsense"},
        {"type": "RichTextColour", "data": {"R": 0.5, "G": 1, "B": 1, "A": 1, "Relative": true}},
        {"type": "ObjectActive"}])",
                                      "test"))
        .ThrowProblems();
    const auto tweaks = PropertyTweakProvider().CreateFromRaw(raws);
    // Five were read; the unknown type is left out without stopping those after it.
    ASSERT_EQ(tweaks.size(), 4u);
    for (const auto& tweak : tweaks) tweak->Apply(object);
    EXPECT_EQ(object.LocalPosition().XY(), (engine::Vec2{3, 4}));
    EXPECT_EQ(object.Scale().x, 1);
    EXPECT_NEAR(object.Get<engine::Label>()->FullStyle().color.r, 0.5f, 0.01f);
    // The tweak came without data, and that switches the object off.
    EXPECT_FALSE(object.IsActive());
}

// Below 100 ms there is no alert at all, which is different from level 0, where alerts begin.
TEST_F(Animated, StallsAreGradedByTheirLength) {
    const auto& buoy = engine::Object::Create("Buoy").Add<ANRBuoy>();
    EXPECT_EQ(buoy.GetAlertLevel(99), std::nullopt);
    EXPECT_EQ(buoy.GetAlertLevel(100), 0);
    EXPECT_EQ(buoy.GetAlertLevel(700), 1);
    EXPECT_EQ(buoy.GetAlertLevel(90000), 3);
    EXPECT_EQ(buoy.GetAlertLog(0, 120), "<color=#FF8080>ANR Buoy Alert - Level 0 (120ms) </color>\n");
}

}  // namespace
}  // namespace Velmora
