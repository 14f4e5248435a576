#pragma once

#include "core/utils/ring_buffer.h"
#include "engine/base/describe.h"

namespace Velmora {

// How many frames a second the game has drawn of late.
struct FPSSessionData {
    float MeanFPS = 0;
    // So few they were in the worst hundredth, the worst twentieth and the worse half of all seconds.
    float Percentile1 = 0, Percentile5 = 0, Percentile50 = 0;
    float TimeTaken = 0;  // seconds
    DESCRIBE(FPSSessionData, (), MeanFPS, Percentile1, Percentile5, Percentile50, TimeTaken)
};

// Counts the frames of each second, and remembers the last ten minutes.
class FrameRatePerformanceTracker {
public:
    void Start(double now);
    // What was counted stays.
    void Pause() { m_isRunning = false; }
    void Resume(double now);
    void CountFrame(double now);
    // All zero before the first second is over.
    FPSSessionData SessionData() const;

private:
    static constexpr int k_size = 600;  // seconds

    RingBuffer<int> m_buffer{k_size};
    double m_secondBegan = 0;
    int m_frames = 0;  // of the running second
    int m_elapsedSeconds = 0;
    bool m_isRunning = false;
};

}  // namespace Velmora
