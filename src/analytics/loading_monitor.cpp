/*
 * Measures real time with stopwatches kept by name, which bank their seconds at each stop and go
 * on from there. A load lives in m_running until LoadEnded moves its time to m_times. Sums have a
 * map of their own and can be read while they run.
 */
#include "analytics/loading_monitor.h"

#include <utility>

#include "engine/base/frame_time.h"

namespace Velmora {

void LoadingMonitor::Stopwatch::Start() {
    if (!since) since = engine::Time::RealNow();
}
void LoadingMonitor::Stopwatch::Stop() {
    // Seconds() needs since for the running piece, so the reset must come after it. A watch at
    // rest stays as it is.
    seconds = Seconds();
    since.reset();
}
double LoadingMonitor::Stopwatch::Seconds() const { return seconds + (since ? engine::Time::RealNow() - *since : 0); }

void LoadingMonitor::LoadStarted(const std::string& name) {
    m_running[name] = {};
    m_running[name].Start();
}

std::optional<double> LoadingMonitor::LoadEnded(const std::string& name) {
    const Stopwatch* watch = m_running.Find(name);
    if (!watch) return std::nullopt;
    const double seconds = watch->Seconds();
    m_running.erase(name);
    // Cut, not rounded: 1.2349 seconds are kept as 1234, while the caller gets the full value.
    m_times[name].push_back(static_cast<std::int64_t>(seconds * 1000));
    return seconds;
}

void LoadingMonitor::PauseLoad(const std::string& name) {
    if (Stopwatch* watch = m_running.Find(name)) watch->Stop();
}
void LoadingMonitor::ResumeLoad(const std::string& name) {
    if (Stopwatch* watch = m_running.Find(name)) watch->Start();
}
void LoadingMonitor::PauseAllLoads() {
    for (auto& [name, watch] : m_running) {
        // Or-ed, so that a second call, which finds the watches at rest, doesn't forget which of
        // them ran. A load that PauseLoad stopped before isn't marked.
        watch.goesOn |= watch.since.has_value();
        watch.Stop();
    }
}
void LoadingMonitor::ResumeAllLoads() {
    for (auto& [name, watch] : m_running) {
        if (std::exchange(watch.goesOn, false)) watch.Start();
    }
}

std::vector<std::int64_t> LoadingMonitor::TimesOf(const std::string& name) const {
    const auto* times = m_times.Find(name);
    return times ? *times : std::vector<std::int64_t>();
}

void LoadingMonitor::StartAddingUp(const std::string& name) { m_sums[name].Start(); }
void LoadingMonitor::StopAddingUp(const std::string& name) {
    if (Stopwatch* watch = m_sums.Find(name)) watch->Stop();
}
std::optional<double> LoadingMonitor::SumOf(const std::string& name) const {
    const Stopwatch* watch = m_sums.Find(name);
    return watch ? std::optional(watch->Seconds()) : std::nullopt;
}

}  // namespace Velmora
