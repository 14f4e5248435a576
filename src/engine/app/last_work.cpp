/*
 * Collects closing tasks from the handlers of AskingEvent and drives them in a small loop of its
 * own until they are done or k_longest has passed.
 */
#include "engine/app/last_work.h"

#include <chrono>
#include <thread>
#include <utility>

#include "engine/base/frame_time.h"
#include "engine/base/main_thread.h"

namespace engine {

Event<std::vector<Task<>>&>& LastWork::AskingEvent() {
    static Event<std::vector<Task<>>&> event;
    return event;
}

void LastWork::Finish(const std::function<void()>& hideGame) {
    using Clock = std::chrono::steady_clock;
    std::vector<Task<>> work;
    AskingEvent().Raise(work);
    const Task<> finishing = WhenAll(std::move(work));
    // With nothing to wait for, hideGame isn't called and there is no delay.
    if (finishing.IsDone()) return;
    hideGame();
    const Clock::time_point start = Clock::now();
    for (Clock::time_point last = start; !finishing.IsDone();) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        const Clock::time_point now = Clock::now();
        if (std::chrono::duration<double>(now - start).count() > k_longest) return;
        // No frames run here, so the clock, posted work and tasks are moved on by hand, or waiting
        // tasks would stand still.
        Time::Advance(std::chrono::duration<double>(now - std::exchange(last, now)).count());
        MainThread::RunPosted();
        TaskScheduler::WakeForFrame();
    }
}

}  // namespace engine
