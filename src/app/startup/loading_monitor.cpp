/*
 * Measures named loads with stopwatches that can be paused, and logs the net time when a load
 * ends.
 */
#include "app/startup/loading_monitor.h"

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora {

void LoadingMonitor::LoadStarted(const std::string& name) { m_running[name] = {0, engine::Time::RealNow()}; }

void LoadingMonitor::LoadEnded(const std::string& name) {
    // Adds the stretch that still runs: 4 s before a pause and 3 s after it are logged as 7.00 s.
    PauseLoad(name);
    const Stopwatch* watch = m_running.Find(name);
    if (!watch) return;
    LogUtils::DebugLog(fmt::format("{} took {:.2f} s", name, watch->seconds));
    m_running.erase(name);
}

void LoadingMonitor::PauseLoad(const std::string& name) {
    Stopwatch* watch = m_running.Find(name);
    // An empty since marks a paused watch, so pausing twice adds nothing.
    if (watch && watch->since) watch->seconds += engine::Time::RealNow() - *std::exchange(watch->since, std::nullopt);
}

void LoadingMonitor::ResumeLoad(const std::string& name) {
    Stopwatch* watch = m_running.Find(name);
    if (watch && !watch->since) watch->since = engine::Time::RealNow();
}

}  // namespace Velmora
