/*
 * Measures what a frame of animation costs, with no window and nothing drawn. Each benchmark hands
 * a local project container to Scenes, fills it with copies of one template parsed from JSON, and
 * lets PlayFrames step the clock and the animations. Scenes gets only the address of that local,
 * so it is told to forget it before the function ends.
 */
#include "allocations.h"

#include "engine/animation/animator.h"
#include "engine/animation/particles.h"
#include "engine/base/frame_time.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// The counter is made after the scene is built, so the heap use of parsing and instantiating stays
// out of the average.
void PlayFrames(benchmark::State& state) {
    const AllocationCounter counter(state);
    for (auto _ : state) {
        // Time moves by a fixed step and not by the real clock, so a slow machine animates the
        // same frames as a fast one.
        Time::Advance(1.0 / 60);
        Animations::Update();
    }
}

// A board in motion: many animators at once, each moving five properties all the time.
constexpr const char* k_piece =
    R"({"CanvasGroup": {}, "children": [{"name": "Body"}], "Animator": {"controller": {"states": {"Idle": {"clip": {
    "loop": true, "tracks": [
        {"property": "alpha", "ease": "EaseInOutSine", "keys": [[0, 0.5], [0.5, 1], [1, 0.5]]},
        {"part": "Body", "property": "position", "relative": true, "ease": "EaseOutQuad", "keys": [[0, [0, 0]], [0.5, [0, 9]], [1, [0, 0]]]},
        {"part": "Body", "property": "scale", "ease": "EaseInOutSine", "keys": [[0, 1], [0.3, 1.1], [1, 1]]},
        {"part": "Body", "property": "rotation", "ease": "EaseOutBack", "keys": [[0, -5], [0.5, 5], [1, -5]]},
        {"property": "depth", "keys": [[0, 0], [1, 1]]}]}}}}}})";

void BM_PlayingAnimators(benchmark::State& state) {
    Container project("the project");
    Scenes::SetProject(&project);
    const auto piece = Template::FromJson(ParseJson(k_piece, "benchmark"), "benchmark");
    // Arg(300) gives 300 pieces of five tracks each: 1,500 tracks a round.
    for (int i = 0; i < state.range(0); ++i) piece->Instantiate();
    PlayFrames(state);
    Scenes::SetProject(nullptr);
}
BENCHMARK(BM_PlayingAnimators)->Arg(300)->Unit(benchmark::kMicrosecond);

void BM_FlyingParticles(benchmark::State& state) {
    Container project("the project");
    Scenes::SetProject(&project);
    const auto fountain =
        Template::FromJson(ParseJson(R"({"ParticleSystem": {"rate": 200, "life": 1, "speed": [50, 90], "spin": 90,
        "gravity": [0, -100], "prewarm": true}})",
                                     "benchmark"),
                           "benchmark");
    for (int i = 0; i < 20; ++i) fountain->Instantiate();
    PlayFrames(state);
    Scenes::SetProject(nullptr);
}
BENCHMARK(BM_FlyingParticles)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
