/*
 * Ties scene loading and the frame loop to the measurements, and hands out the results. Scene
 * events bring a path, which m_sceneIds turns into the name under which LoadingMonitor times the
 * load. OnFrame feeds both frame rate trackers, and one that is paused ignores the frame. The
 * getters turn stored milliseconds into seconds, and AddToStatistics puts times and frame rates
 * into the run's report.
 */
#include "analytics/performance_monitor.h"

#include <algorithm>
#include <numeric>

#include "core/scenes/scene_loading_service.h"
#include "engine/app/run_statistics.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

constexpr float k_secondsInMillisecond = 0.001f;

}  // namespace

PerformanceMonitor::PerformanceMonitor(LoadingMonitor& loads, UpdateController& updateController,
                                       const SceneSettings& scenes)
    : m_loads(loads),
      m_sceneIds{{scenes.hiddenObjectScene, PerformanceDefs::k_hogScene},
                 {scenes.matchGameScene, PerformanceDefs::k_m3Scene},
                 {scenes.gdprScene, PerformanceDefs::k_gdprScene},
                 {scenes.worldBuilderScene, PerformanceDefs::k_wbScene},
                 {scenes.socialLoginScene, PerformanceDefs::k_socialLoginScene},
                 {scenes.storeFrontScene, PerformanceDefs::k_storeFrontScene},
                 {scenes.debugScene, PerformanceDefs::k_debugScene},
                 {scenes.launcherScene, PerformanceDefs::k_launcherScene},
                 {scenes.cinematicTestScene, PerformanceDefs::k_cinematicTestScene},
                 {scenes.mainMenuScene, PerformanceDefs::k_mainMenuScene}} {
    SceneLoadingService::OnSceneLoadStarted().Add(this, &PerformanceMonitor::OnSceneLoadStarted);
    SceneLoadingService::OnSceneLoadedComplete().Add(this, &PerformanceMonitor::OnSceneLoaded);
    engine::RunStatistics::WritingEvent().Add(this, [this](engine::JsonValue& report) { AddToStatistics(report); });
    updateController.RegisterCallback({this, &PerformanceMonitor::OnFrame});
}

void PerformanceMonitor::OnFrame() {
    const double now = engine::Time::RealNow();
    m_frameRate.CountFrame(now);
    m_additiveFrameRate.CountFrame(now);
}

const char* PerformanceMonitor::LoadNameOf(const std::string& scenePath) const {
    const auto* id = m_sceneIds.Find(scenePath);
    if (!id) return nullptr;
    // TimesOf holds finished loads only, so the world's first load has the same name at its start
    // and at its end. Once it has ended, the answer changes to k_wbScene.
    const bool isWorldsFirst =
        *id == PerformanceDefs::k_wbScene && m_loads.TimesOf(PerformanceDefs::k_worldFirst).empty();
    return isWorldsFirst ? PerformanceDefs::k_worldFirst : *id;
}

void PerformanceMonitor::OnSceneLoadStarted(const std::string& scenePath) {
    if (const char* name = LoadNameOf(scenePath)) m_loads.LoadStarted(name);
}
void PerformanceMonitor::OnSceneLoaded(const std::string& scenePath) {
    // Must be asked before LoadEnded, after which the world's first load would go by another name.
    const char* name = LoadNameOf(scenePath);
    if (!name) return;
    m_loads.LoadEnded(name);
    // Read from the map, since name is k_worldFirst at the first load of the world and would match
    // neither scene below.
    const char* scene = m_sceneIds.at(scenePath);
    // This compares pointers, not text. It works because the map holds these very constants; a
    // copy of the text would not match.
    if (scene == PerformanceDefs::k_wbScene || scene == PerformanceDefs::k_m3Scene) StartTrackingFPS();
}

void PerformanceMonitor::StartTrackingFPS() { m_frameRate.Start(engine::Time::RealNow()); }

void PerformanceMonitor::StartAdditiveSceneFPSTracking() {
    // Frames drawn under the added scene must not enter the count of the scene below it.
    m_frameRate.Pause();
    m_additiveFrameRate.Start(engine::Time::RealNow());
}
FPSSessionData PerformanceMonitor::StopAdditiveSceneFPSTrackingAndGetSessionResults() {
    m_additiveFrameRate.Pause();
    // Resume begins a new second. Without that, the time since the pause would be filled up with
    // seconds of no frames. The results can still be read afterwards, as Pause keeps what was
    // counted.
    m_frameRate.Resume(engine::Time::RealNow());
    return m_additiveFrameRate.SessionData();
}

PerformanceMonitor::ScenePerformance PerformanceMonitor::GetScenePerformance(const std::string& sceneId) const {
    auto time = TryGetLastLoadTime(sceneId);
    // After a single load of the world its time lies only under k_worldFirst. As soon as there are
    // later loads, the last of those is used.
    if (!time && sceneId == PerformanceDefs::k_wbScene) time = TryGetLastLoadTime(PerformanceDefs::k_worldFirst);
    return {time.value_or(0), m_frameRate.SessionData()};
}

std::optional<float> PerformanceMonitor::TryGetLastLoadTime(const std::string& name) const {
    const auto times = m_loads.TimesOf(name);
    if (times.empty()) return std::nullopt;
    return static_cast<float>(times.back()) * k_secondsInMillisecond;
}

std::optional<float> PerformanceMonitor::TryGetMeanLoadTime(const std::string& name) const {
    const auto times = m_loads.TimesOf(name);
    if (times.empty()) return std::nullopt;
    // The start value must be 64 bits wide, because accumulate adds up in its type.
    const auto sum = static_cast<float>(std::accumulate(times.begin(), times.end(), std::int64_t{0}));
    return sum * k_secondsInMillisecond / static_cast<float>(times.size());
}

std::optional<float> PerformanceMonitor::TryGetMedianLoadTime(const std::string& name) const {
    auto times = m_loads.TimesOf(name);
    if (times.empty()) return std::nullopt;
    std::sort(times.begin(), times.end());
    // With 5 times both indices are 2. With 4 they are 1 and 2, so 100, 200, 301 and 400 give (200
    // + 301) / 2 = 250, with the half cut off.
    const std::int64_t middle = (times[(times.size() - 1) / 2] + times[times.size() / 2]) / 2;
    return static_cast<float>(middle) * k_secondsInMillisecond;
}

std::optional<float> PerformanceMonitor::TryGetCumulativeTime(const std::string& name) const {
    const auto sum = m_loads.SumOf(name);
    // A piece that still runs is counted up to now.
    return sum ? std::optional(static_cast<float>(*sum)) : std::nullopt;
}

void PerformanceMonitor::AddToStatistics(engine::JsonValue& report) {
    // The reference points into the report, so the entries land there directly. It's made an
    // object first, so that it is one even when no load has ended.
    engine::JsonValue& loads = report["loadMilliseconds"] = engine::JsonValue::object();
    for (const auto& [name, times] : m_loads.AllTimes()) loads[name] = times;
    const FPSSessionData frameRate = m_frameRate.SessionData();
    report["frameRate"] = {{"mean", frameRate.MeanFPS},
                           {"p1", frameRate.Percentile1},
                           {"p5", frameRate.Percentile5},
                           {"p50", frameRate.Percentile50}};
}

}  // namespace Velmora
