#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/routine.h"
#include "engine/base/task.h"

namespace Velmora {

// Sends many requests of one kind, some of them at the same time, and counts what comes back. The first that fails ends
// it.
class RequestLoad : public engine::Tracked {
public:
    // Ends when the request is answered.
    using Exercise = std::function<engine::Task<>(int number)>;
    struct Settings {
        int total = 10;
        int concurrent = 1;
        double interval = 0;      // seconds between two starts
        double longRunning = 10;  // seconds after which a request is marked
    };

    void Start(Exercise exercise, const Settings& settings);
    void Stop() { m_isRunning = false; }

    bool IsRunning() const { return m_isRunning; }
    int RequestCount() const { return m_requestCount; }
    int ResponseCount() const { return m_responseCount; }
    // Why it ended early; empty otherwise.
    const std::string& Failure() const { return m_failure; }
    // "[3!] [4] [-]": the numbers of those under way, marked when they take long.
    std::string ActiveRequests() const;

private:
    struct Slot {
        std::optional<engine::Task<>> running;
        int number = 0;
        double start = 0;
    };
    engine::Routine Work();
    void TakeAnswer(Slot& slot);

    Exercise m_exercise;
    Settings m_settings;
    std::vector<Slot> m_activeTasks;
    int m_requestCount = 0;
    int m_responseCount = 0;
    int m_run = 0;  // an earlier one may still wait for its next step
    bool m_isRunning = false;
    std::string m_failure;
};

}  // namespace Velmora
