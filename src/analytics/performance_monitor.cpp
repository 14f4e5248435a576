#include "analytics/performance_monitor.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "core/scenes/scene_loading_service.h"
#include "engine/base/frame_time.h"

namespace Velmora {

void FrameRatePerformanceTracker::Start(double now) {
    m_buffer.Reset();
    m_secondBegan = now;
    m_frames = m_elapsedSeconds = 0;
    m_isRunning = true;
}

void FrameRatePerformanceTracker::CountFrame(double now) {
    if (!m_isRunning) return;
    // While the game stood still there were seconds without a frame.
    for (; now - m_secondBegan >= 1; m_secondBegan += 1) {
        m_buffer.Add(std::exchange(m_frames, 0));
        ++m_elapsedSeconds;
    }
    ++m_frames;
}

FPSSessionData FrameRatePerformanceTracker::SessionData() const {
    std::vector<int> seconds;
    m_buffer.GetDataItems(seconds);
    if (seconds.empty()) return {};
    std::sort(seconds.begin(), seconds.end());
    const auto count = static_cast<float>(seconds.size());
    const auto at = [&](float part) {
        const auto index = static_cast<std::size_t>(std::nearbyint(count * part));
        return static_cast<float>(seconds[std::min(index, seconds.size() - 1)]);
    };
    return {.MeanFPS = static_cast<float>(std::accumulate(seconds.begin(), seconds.end(), 0)) / count,
            .Percentile1 = at(0.01f),
            .Percentile5 = at(0.05f),
            .Percentile50 = at(0.5f),
            .TimeTaken = static_cast<float>(m_elapsedSeconds)};
}

PerformanceMonitor::PerformanceMonitor(LoadingMonitor& loads, UpdateController& updateController,
                                       const SceneSettings& scenes)
    : m_loads(loads),
      m_scenePaths{{k_hogScene, scenes.hiddenObjectScene},
                   {k_m3Scene, scenes.matchGameScene},
                   {k_wbScene, scenes.worldBuilderScene}} {
    SceneLoadingService::OnSceneLoadStarted().Add(this, [this](const auto& path) { m_loads.LoadStarted(path); });
    SceneLoadingService::OnSceneLoadedComplete().Add(this, &PerformanceMonitor::OnSceneLoaded);
    updateController.RegisterCallback({this, &PerformanceMonitor::OnFrame});
}

void PerformanceMonitor::OnFrame() { m_frameRate.CountFrame(engine::Time::RealNow()); }

void PerformanceMonitor::StartTrackingFPS() { m_frameRate.Start(engine::Time::RealNow()); }

void PerformanceMonitor::OnSceneLoaded(const std::string& scenePath) {
    if (const auto seconds = m_loads.LoadEnded(scenePath)) m_loadTimes[scenePath] = static_cast<float>(*seconds);
}

PerformanceMonitor::ScenePerformance PerformanceMonitor::GetScenePerformance(const std::string& sceneId) const {
    const auto path = m_scenePaths.find(sceneId);
    const auto time = path == m_scenePaths.end() ? m_loadTimes.end() : m_loadTimes.find(path->second);
    return {time == m_loadTimes.end() ? 0 : time->second, m_frameRate.SessionData()};
}

}  // namespace Velmora
