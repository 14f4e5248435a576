#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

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
    // While nobody sees the game.
    void PauseAllLoads();
    void ResumeAllLoads();

    // Every time that the load has taken in this run, in whole milliseconds, the oldest first.
    std::vector<std::int64_t> TimesOf(const std::string& name) const;
    const engine::OrderedMap<std::string, std::vector<std::int64_t>>& AllTimes() const { return m_times; }

    // For what comes in pieces, such as waiting for downloads: the pieces add up.
    void StartAddingUp(const std::string& name);
    void StopAddingUp(const std::string& name);
    // Seconds; none when it never happened.
    std::optional<double> SumOf(const std::string& name) const;

private:
    struct Stopwatch {
        double seconds = 0;           // until the last pause
        std::optional<double> since;  // real time; none while it rests
        bool goesOn = false;          // when the pause of all loads ends

        void Start();
        void Stop();
        double Seconds() const;
    };
    engine::OrderedMap<std::string, Stopwatch> m_running;
    engine::OrderedMap<std::string, Stopwatch> m_sums;
    engine::OrderedMap<std::string, std::vector<std::int64_t>> m_times;
};

}  // namespace Velmora
