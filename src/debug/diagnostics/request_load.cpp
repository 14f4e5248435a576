/*
 * Keeps a set number of slots busy with requests until the wanted total is answered, a request
 * fails or someone stops it. Start resets the counts and launches Work, which goes through the
 * slots, lets TakeAnswer empty the finished ones and fills them again.
 */
#include "debug/diagnostics/request_load.h"

#include <exception>

#include <fmt/format.h>

#include "engine/base/frame_time.h"

namespace Velmora {

void RequestLoad::Start(Exercise exercise, const Settings& settings) {
    m_exercise = std::move(exercise);
    m_settings = settings;
    m_activeTasks.assign(static_cast<std::size_t>(std::max(settings.concurrent, 1)), {});
    m_requestCount = m_responseCount = 0;
    m_failure.clear();
    m_isRunning = true;
    // Start has just set m_isRunning again, so that flag alone would not end a routine of the run
    // before; the changed number does.
    ++m_run;
    engine::RoutineRunner::Start(Work(), this);
}

void RequestLoad::TakeAnswer(Slot& slot) {
    if (!slot.running || !slot.running->IsDone()) return;
    // The slot is emptied before Result can throw, so a failed request is not taken twice.
    const engine::Task<> answered = *std::exchange(slot.running, std::nullopt);
    try {
        answered.Result();
        ++m_responseCount;
    } catch (const std::exception& error) {
        m_failure = fmt::format("testbed request={} :{}", slot.number, error.what());
        m_isRunning = false;
    }
}

engine::Routine RequestLoad::Work() {
    const int run = m_run;
    while (m_isRunning && run == m_run && m_responseCount < m_settings.total) {
        // Stop or a new Start can come during the pause below, so both conditions are checked
        // again for each slot.
        for (std::size_t i = 0; i < m_activeTasks.size() && m_isRunning && run == m_run; ++i) {
            TakeAnswer(m_activeTasks[i]);
            if (!m_isRunning || m_activeTasks[i].running || m_requestCount >= m_settings.total) continue;
            const int number = ++m_requestCount;
            m_activeTasks[i] = {m_exercise(number), number, engine::Time::RealNow()};
            if (m_settings.interval > 0) co_await engine::RealSeconds(m_settings.interval);
        }
        co_await engine::NextFrame();
    }
    // A routine that was overtaken must not end the run that replaced it.
    if (run == m_run) m_isRunning = false;
}

std::string RequestLoad::ActiveRequests() const {
    std::string text;
    for (const Slot& slot : m_activeTasks) {
        const bool isLong = slot.running && engine::Time::RealNow() - slot.start > m_settings.longRunning;
        text += slot.running ? fmt::format("[{}{}] ", slot.number, isLong ? "!" : "") : "[-] ";
    }
    return text;
}

}  // namespace Velmora
