#pragma once

#include <chrono>

namespace Velmora {

// Tells a long pass on the main thread when to leave the rest to the next frame:
//
//     YieldAlarmClock clock(2ms);
//     for (const auto& file : files) {
//         Look(file);
//         if (!clock.ShouldYield()) continue;
//         co_await engine::NextFrame();
//         clock.Resume();
//     }
class YieldAlarmClock {
public:
    using Clock = std::chrono::steady_clock;

    // How much of each frame the pass may take.
    explicit YieldAlarmClock(Clock::duration threshold) : m_threshold(threshold) { Resume(); }

    bool ShouldYield() const { return Clock::now() >= m_nextYield; }
    void Resume() { m_nextYield = Clock::now() + m_threshold; }

private:
    const Clock::duration m_threshold;
    Clock::time_point m_nextYield;
};

}  // namespace Velmora
