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
    EXPECT_NEAR(loads.LoadEnded("Save").value_or(0), 3, 1e-6);
    // Nothing of it is left for the next one, and a pause that comes too late doesn't begin one.
    loads.ResumeLoad("Save");
    EXPECT_FALSE(loads.LoadEnded("Save"));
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
    EXPECT_FLOAT_EQ(monitor.GetScenePerformance(PerformanceMonitor::k_m3Scene).loadTime, 0.25f);
    EXPECT_EQ(monitor.GetScenePerformance(PerformanceMonitor::k_hogScene).loadTime, 0);
}

}  // namespace
}  // namespace Velmora
