/*
 * Moves the game's clocks on once a frame and answers for the calendar and the device's uptime.
 * Both of these look at s_gameCalendar first: while it is 0 they ask the system, otherwise they
 * follow the time that Advance adds to it.
 */
#include "engine/base/frame_time.h"

#include <algorithm>
#include <atomic>
#include <ctime>
#include <fstream>

#include "engine/base/device/device_uptime.h"

namespace engine {

namespace {

constexpr double k_longestFrame = 0.1;

// Read from any thread; nanoseconds since the epoch, or 0 while the real calendar counts.
std::atomic<std::int64_t> s_gameCalendar = 0;

}  // namespace

std::chrono::system_clock::time_point Time::UtcNow() {
    // Read once, so that a Reset on another thread can't slip in between the check and the use.
    const std::int64_t nanoseconds = s_gameCalendar;
    if (nanoseconds == 0) return std::chrono::system_clock::now();
    return std::chrono::system_clock::time_point(std::chrono::nanoseconds(nanoseconds));
}

void Time::FollowGameTimeFrom(std::chrono::system_clock::time_point start) {
    s_gameCalendar = std::chrono::nanoseconds(start.time_since_epoch()).count();
}

void Time::Advance(double seconds) {
    // A frame of 0.5 seconds at scale 2 moves unscaled time by 0.1, scaled time by 0.2, and real
    // time and the calendar by 0.5.
    const double counted = std::min(seconds, k_longestFrame);
    s_unscaledDelta = static_cast<float>(counted);
    s_delta = static_cast<float>(counted * s_scale);
    s_realNow += seconds;
    s_unscaledNow += counted;
    s_now += counted * s_scale;
    ++s_frame;
    if (s_gameCalendar != 0) s_gameCalendar += static_cast<std::int64_t>(seconds * 1e9);
}

void Time::Reset() {
    s_delta = s_unscaledDelta = 0;
    s_scale = 1;
    s_now = s_unscaledNow = s_realNow = 0;
    s_frame = 0;
    s_gameCalendar = 0;
}

std::int64_t DeviceUptime::Seconds() {
    if (const std::int64_t nanoseconds = s_gameCalendar; nanoseconds != 0) return nanoseconds / 1'000'000'000;
    std::timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return time.tv_sec;
}

std::string DeviceUptime::BootId() {
    // One fixed text, so that the whole run counts as a single start of the device.
    if (s_gameCalendar != 0) return "game time";
    std::string id;
    std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
    return id;
}

}  // namespace engine
