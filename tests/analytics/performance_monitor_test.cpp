/*
 * Checks what counts as loading time and how the times of each scene are kept. The engine's clock
 * is moved by hand, so nothing really waits and the expected figures are exact sums. The first
 * tests call LoadingMonitor directly; the others raise the scene loading events, which
 * PerformanceMonitor turns into its figures.
 */
#include "analytics/performance_monitor.h"

#include <gtest/gtest.h>

#include "core/scenes/scene_loading_service.h"
#include "engine/base/frame_time.h"

namespace Velmora {
namespace {

TEST(LoadingMonitorTest, CountsOnlyWhatThePlayerWaitsFor) {
    LoadingMonitor loads;
    const auto wait = [](double seconds) { engine::Time::Advance(seconds); };
    loads.LoadStarted("Save");
    wait(2);
    loads.PauseLoad("Save");
    wait(10);
    loads.ResumeLoad("Save");
    wait(1);
    // Two seconds before the pause and one after it make 3; the ten in between don't count.
    EXPECT_NEAR(loads.LoadEnded("Save").value_or(0), 3, 1e-6);
    // Nothing of it is left for the next one, and a pause that comes too late doesn't begin one.
    loads.ResumeLoad("Save");
    EXPECT_FALSE(loads.LoadEnded("Save"));
}

TEST(LoadingMonitorTest, RestsWithTheGameButWakesOnlyWhatRan) {
    LoadingMonitor loads;
    loads.LoadStarted("Save");
    loads.LoadStarted("Terms");
    // Paused on its own before everything is, so ResumeAllLoads must leave it asleep while "Save"
    // runs on for one second.
    loads.PauseLoad("Terms");  // the player reads
    loads.PauseAllLoads();
    engine::Time::Advance(10);
    loads.ResumeAllLoads();
    engine::Time::Advance(1);
    EXPECT_NEAR(loads.LoadEnded("Save").value_or(0), 1, 1e-6);
    // The fallback is 9, so a missing result fails here instead of passing for the expected 0.
    EXPECT_NEAR(loads.LoadEnded("Terms").value_or(9), 0, 1e-6);
}

TEST(PerformanceMonitorTest, KnowsHowLongAScenesLastLoadTook) {
    LoadingMonitor loads;
    UpdateController updates;
    SceneSettings scenes;
    scenes.matchGameScene = "Scenes/Match";
    PerformanceMonitor monitor(loads, updates, scenes);
    for (const double seconds : {5.0, 0.25}) {
        SceneLoadingService::OnSceneLoadStarted().Raise("Scenes/Match");
        engine::Time::Advance(seconds);
        SceneLoadingService::OnSceneLoadedComplete().Raise("Scenes/Match");
    }
    // The scene's performance holds the last load, 0.25, while the mean takes both: (5 + 0.25) / 2
    // = 2.625.
    EXPECT_FLOAT_EQ(monitor.GetScenePerformance(PerformanceDefs::k_m3Scene).loadTime, 0.25f);
    EXPECT_EQ(monitor.GetScenePerformance(PerformanceDefs::k_hogScene).loadTime, 0);
    EXPECT_FLOAT_EQ(monitor.TryGetMeanLoadTime(PerformanceDefs::k_m3Scene).value_or(0), 2.625f);
}

TEST(PerformanceMonitorTest, CountsTheWorldsFirstLoadApart) {
    LoadingMonitor loads;
    UpdateController updates;
    SceneSettings scenes;
    scenes.worldBuilderScene = "Scenes/World";
    PerformanceMonitor monitor(loads, updates, scenes);
    const auto load = [](double seconds) {
        SceneLoadingService::OnSceneLoadStarted().Raise("Scenes/World");
        engine::Time::Advance(seconds);
        SceneLoadingService::OnSceneLoadedComplete().Raise("Scenes/World");
    };
    load(8);
    EXPECT_FLOAT_EQ(monitor.GetScenePerformance(PerformanceDefs::k_wbScene).loadTime, 8);
    // The first load shows as the scene's last one but isn't among those the median is taken from.
    EXPECT_FALSE(monitor.TryGetMedianLoadTime(PerformanceDefs::k_wbScene));
    for (const double seconds : {0.9, 0.1, 0.3}) load(seconds);
    EXPECT_FLOAT_EQ(monitor.TryGetLastLoadTime(PerformanceDefs::k_worldFirst).value_or(0), 8);
    // The middle of 0.1, 0.3 and 0.9. With the 8 among them it would lie between 0.3 and 0.9.
    EXPECT_NEAR(monitor.TryGetMedianLoadTime(PerformanceDefs::k_wbScene).value_or(0), 0.3, 0.002);
}

}  // namespace
}  // namespace Velmora
