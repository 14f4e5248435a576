#pragma once

#include <cstdint>
#include <string>

namespace engine {

// How long the device has been on, its sleep included: the one clock that nobody can set. In runs that follow game time
// it does the same. Callable from any thread.
struct DeviceUptime {
    static std::int64_t Seconds();
    // Another text after each restart of the device; empty when the system doesn't tell.
    static std::string BootId();
};

}  // namespace engine
