#pragma once

#include <chrono>
#include <cstdint>

namespace engine {

// The game's three clocks, moved on once a frame by the main loop.
// Scaled time drives animations, waits and movement, and can be slowed or frozen; unscaled time runs on beside it;
// both count at most a tenth of a second for one frame, so that a hitch does not make things jump.
// Real time is the plain steady clock.
class Time {
public:
    static float Delta() { return s_delta; }
    static float UnscaledDelta() { return s_unscaledDelta; }
    static double Now() { return s_now; }
    static double UnscaledNow() { return s_unscaledNow; }
    static double RealNow() { return s_realNow; }
    static std::uint64_t Frame() { return s_frame; }

    static float Scale() { return s_scale; }
    static void SetScale(float scale) { s_scale = scale < 0 ? 0 : scale; }

    // The calendar's clock. Runs without a window follow game time from a fixed day, so that they repeat themselves.
    static std::chrono::system_clock::time_point UtcNow();
    static void FollowGameTimeFrom(std::chrono::system_clock::time_point start);

    // For the main loop, and for tests that play it.
    static void Advance(double seconds);
    static void Reset();

private:
    static inline float s_delta = 0, s_unscaledDelta = 0, s_scale = 1;
    static inline double s_now = 0, s_unscaledNow = 0, s_realNow = 0;
    static inline std::uint64_t s_frame = 0;
};

}  // namespace engine
