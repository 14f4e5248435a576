#pragma once

#include <optional>
#include <string>

#include "engine/base/ordered_map.h"

namespace Velmora {

// Stopwatches for what the player waits for: the whole start, its longer steps, and each scene. What the game waits for
// the player doesn't count.
class LoadingMonitor {
public:
    static constexpr const char* k_gameLoadTime = "GameLoadTime";
    // The program has only just begun.
    LoadingMonitor() { LoadStarted(k_gameLoadTime); }

    // A load that runs already is measured from now on.
    void LoadStarted(const std::string& name);
    // Gives the seconds that it took; none when there is no such load.
    std::optional<double> LoadEnded(const std::string& name);
    void PauseLoad(const std::string& name);
    void ResumeLoad(const std::string& name);

private:
    struct Stopwatch {
        double seconds = 0;           // until the last pause
        std::optional<double> since;  // real time; none while it rests
    };
    engine::OrderedMap<std::string, Stopwatch> m_running;
};

}  // namespace Velmora
