/*
 * Keeps two lists for the main loop: coroutines suspended on a wait, and tasks that other
 * coroutines await. WaitAwaiter adds to the first and Task's await_suspend to the second; the two
 * wake functions resume what is due from the first. DropAll destroys what is still suspended in
 * either.
 */
#include "engine/base/task.h"

#include "engine/base/log.h"

namespace engine {

namespace {

struct Waiting {
    Wait wait;
    SuspendedCoroutine coroutine;
    std::uint64_t since;
};
std::vector<Waiting> s_waiting;
std::vector<std::weak_ptr<detail::TaskStateBase>> s_awaited;
std::size_t s_tidyAwaitedAt = 64;

template <class Predicate>
void Wake(Predicate isOver) {
    // Taken out before any is resumed, since a resumed task may add waits of its own.
    std::vector<SuspendedCoroutine> ready;
    std::erase_if(s_waiting, [&](Waiting& waiting) {
        if (!isOver(waiting)) return false;
        ready.push_back(std::move(waiting.coroutine));
        return true;
    });
    for (auto& coroutine : ready) coroutine.Resume();
}

}  // namespace

void TaskScheduler::Add(Wait wait, SuspendedCoroutine waiting) {
    // The frame is kept so that WakeForFrame passes over a wait begun in the same one: added in
    // frame 7, it is asked in frame 8 at the earliest.
    s_waiting.push_back({std::move(wait), std::move(waiting), Time::Frame()});
}

void TaskScheduler::WakeForFrame() {
    Wake([](const Waiting& waiting) {
        return !waiting.wait.IsForEndOfFrame() && waiting.since != Time::Frame() && waiting.wait.IsOver();
    });
}

void TaskScheduler::WakeForEndOfFrame() {
    // The start frame isn't compared here, so such a wait can end in the frame that began it.
    Wake([](const Waiting& waiting) { return waiting.wait.IsForEndOfFrame(); });
}

void TaskScheduler::Remember(std::weak_ptr<detail::TaskStateBase> awaited) {
    if (s_awaited.size() >= s_tidyAwaitedAt) {
        std::erase_if(s_awaited, [](const auto& state) { return state.expired() || state.lock()->done; });
        // Doubling keeps tidying rare: if 100 entries are left, the next pass comes at 200.
        s_tidyAwaitedAt = std::max<std::size_t>(64, s_awaited.size() * 2);
    }
    s_awaited.push_back(std::move(awaited));
}

void TaskScheduler::DropAll() {
    // Ending one coroutine may end or start others.
    while (!s_waiting.empty() || !s_awaited.empty()) {
        // The list is taken out first, so destructors can add to the static one, which the outer
        // loop then finds.
        std::exchange(s_waiting, {}).clear();
        for (const auto& awaited : std::exchange(s_awaited, {})) {
            if (const auto state = awaited.lock()) std::exchange(state->awaiting, {}).clear();
        }
    }
}

void detail::LogLostTaskError(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (...) { Log::CurrentException("A task that nobody waited for failed"); }
}

}  // namespace engine
