#include "analytics/frame_rate_performance_tracker.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>
#include <vector>

namespace Velmora {

void FrameRatePerformanceTracker::Start(double now) {
    m_buffer.Reset();
    m_elapsedSeconds = 0;
    Resume(now);
}

// Begins with a second of its own: a part of one would count as a slow one.
void FrameRatePerformanceTracker::Resume(double now) {
    m_secondBegan = now;
    m_frames = 0;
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

}  // namespace Velmora
