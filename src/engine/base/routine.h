#pragma once

#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/base/task.h"
#include "engine/base/wait.h"

namespace engine {

// A sequence that spreads over frames: an animation, a ceremony, a flow of popups.
//
//     Routine Celebrate() {
//         m_stars->Show();
//         co_await Seconds(0.5f);
//         co_await FlyCoins();              // another routine
//         co_await Until([this] { return m_tapped; });
//     }
//
// Nothing runs before it is started: `StartRoutine(Celebrate())` in a component, or RoutineRunner::Start.
// Whoever wants to drive one by hand calls Step once a frame.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine() = default;
    explicit Routine(Handle handle) : m_handle(handle) {}
    Routine(Routine&& other) noexcept : m_handle(std::exchange(other.m_handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~Routine() {
        if (m_handle) m_handle.destroy();
    }

    // Runs on to the next wait that isn't over; true while there is more to do. Throws what the routine throws.
    bool Step();
    // The same for routines that wait for the end of the frame; others stay where they are.
    bool StepAtEndOfFrame();
    bool IsDone() const { return !m_handle || m_handle.done(); }

private:
    bool IsWaitingForEndOfFrame() const;
    bool Advance();

    Handle m_handle;
};

struct Routine::promise_type {
    std::optional<Wait> wait;
    Routine child;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct Pause {
        bool ready;
        bool await_ready() const { return ready; }
        void await_suspend(std::coroutine_handle<>) const {}
        void await_resume() const {}
    };
    Pause await_transform(Wait wanted) {
        if (wanted.IsOverAtOnce()) return {true};
        wait = std::move(wanted);
        return {false};
    }
    // A child that ends within its first step costs no frame.
    Pause await_transform(Routine&& routine) {
        if (!routine.Step()) return {true};
        child = std::move(routine);
        return {false};
    }
    template <class T>
    struct TaskPause {
        Task<T> task;
        bool await_ready() const { return task.IsDone(); }
        void await_suspend(Handle handle) const {
            handle.promise().wait = Until([watched = task] { return watched.IsDone(); });
        }
        T await_resume() const { return task.Result(); }
    };
    template <class T>
    TaskPause<T> await_transform(Task<T> task) {
        return {std::move(task)};
    }
};

// Tells about a started routine, and stops it. Harmless once the routine has ended.
class RoutineHandle {
public:
    struct State {
        bool running = true;
        bool stopped = false;
    };
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<State> state) : m_state(std::move(state)) {}
    bool IsRunning() const { return m_state && m_state->running; }
    void Stop() {
        if (!m_state) return;
        m_state->stopped = true;
        m_state->running = false;
    }
    // `co_await handle.Ended();` waits for a routine that somebody else started.
    Wait Ended() const {
        return Until([state = m_state] { return !state || !state->running; });
    }

private:
    std::shared_ptr<State> m_state;
};

// Steps all started routines, once a frame. A routine ends silently with its owner.
class RoutineRunner {
public:
    // Runs the routine to its first wait within this call. It ends silently when its owner is destroyed,
    // or when `mustEnd`, asked before every step, says so.
    static RoutineHandle Start(Routine routine, const Tracked* owner = nullptr, std::function<bool()> mustEnd = {});
    static void StopAll(const Tracked* owner);

    static void StepAll();
    static void StepAtEndOfFrame();
    static void DropAll();
};

// Starts something that calls back at its end, and ends with it; at once when it is done at once.
//
//     co_await UntilDone([&](auto done) { m_curtains->Close(done); });
template <class Start>
Routine UntilDone(Start start) {
    const auto isDone = std::make_shared<bool>(false);
    start([isDone] { *isDone = true; });
    co_await Until([isDone] { return *isDone; });
}

// Runs several side by side; ends when all have ended.
Routine AllOf(std::vector<Routine> routines);
template <class... Routines>
Routine AllOf(Routine first, Routines... others) {
    std::vector<Routine> routines;
    routines.push_back(std::move(first));
    (routines.push_back(std::move(others)), ...);
    return AllOf(std::move(routines));
}
// Runs one after another.
Routine InSequence(std::vector<Routine> routines);

}  // namespace engine
