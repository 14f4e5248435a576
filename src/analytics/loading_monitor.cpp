#include "analytics/loading_monitor.h"

#include "engine/base/frame_time.h"

namespace Velmora {

void LoadingMonitor::LoadStarted(const std::string& name) { m_running[name] = {0, engine::Time::RealNow()}; }

std::optional<double> LoadingMonitor::LoadEnded(const std::string& name) {
    PauseLoad(name);
    const Stopwatch* watch = m_running.Find(name);
    if (!watch) return std::nullopt;
    const double seconds = watch->seconds;
    m_running.erase(name);
    return seconds;
}

void LoadingMonitor::PauseLoad(const std::string& name) {
    Stopwatch* watch = m_running.Find(name);
    if (watch && watch->since) watch->seconds += engine::Time::RealNow() - *std::exchange(watch->since, std::nullopt);
}

void LoadingMonitor::ResumeLoad(const std::string& name) {
    Stopwatch* watch = m_running.Find(name);
    if (watch && !watch->since) watch->since = engine::Time::RealNow();
}

}  // namespace Velmora
