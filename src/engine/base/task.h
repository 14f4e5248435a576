#pragma once

#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <vector>

#include "engine/base/main_thread.h"
#include "engine/base/wait.h"
#include "engine/base/worker_pool.h"

namespace engine {

namespace detail {
struct TaskStateBase;
}

// Tasks that wait for frames or seconds; the main loop wakes them.
class TaskScheduler {
public:
    static void Add(Wait wait, SuspendedCoroutine waiting);
    // Remembers a task that others wait for, so that DropAll finds waits that never end.
    static void Remember(std::weak_ptr<detail::TaskStateBase> awaited);
    static void WakeForFrame();
    static void WakeForEndOfFrame();
    static void DropAll();
};

namespace detail {

void LogLostTaskError(const std::exception_ptr& error);

// Shared by a running task and everybody who looks at it.
struct TaskStateBase {
    std::exception_ptr error;
    std::vector<SuspendedCoroutine> awaiting;
    bool done = false;
    bool errorSeen = false;

    void Finish() {
        done = true;
        for (auto& coroutine : std::exchange(awaiting, {})) coroutine.Resume();
    }
    ~TaskStateBase() {
        if (error && !errorSeen) LogLostTaskError(error);
    }
};
template <class T>
struct TaskState : TaskStateBase {
    std::optional<T> value;
};
template <>
struct TaskState<void> : TaskStateBase {};

struct WaitAwaiter {
    Wait wait;
    bool await_ready() const { return wait.IsOverAtOnce(); }
    void await_suspend(std::coroutine_handle<> handle) {
        TaskScheduler::Add(std::move(wait), SuspendedCoroutine(handle));
    }
    void await_resume() const {}
};

template <class T>
concept OtherThanWait = !std::is_base_of_v<Wait, std::remove_cvref_t<T>>;

template <class Promise, class T>
struct TaskPromiseResult {
    template <class U>
    void return_value(U&& value) {
        static_cast<Promise*>(this)->state->value.emplace(std::forward<U>(value));
    }
};
template <class Promise>
struct TaskPromiseResult<Promise, void> {
    void return_void() {}
};

}  // namespace detail

// Work that completes later. A task starts at once and runs to its first wait inside the call that makes it;
// it goes on on the main thread and ends with a value or an exception. Nobody has to keep it:
//
//     Task<int> CountShells() {
//         co_await RealSeconds(0.3);
//         auto text = co_await OnWorker([] { return ReadBigFile(); });
//         co_return Count(text);
//     }
//
// An exception that nobody looks at is logged.
template <class T = void>
class [[nodiscard]] Task {
    using State = detail::TaskState<T>;

public:
    struct promise_type : detail::TaskPromiseResult<promise_type, T> {
        std::shared_ptr<State> state = std::make_shared<State>();

        Task get_return_object() { return Task(state); }
        std::suspend_never initial_suspend() noexcept { return {}; }
        std::suspend_never final_suspend() noexcept {
            // By now the task's own variables are gone; whoever waits may destroy what they referred to.
            const auto finished = state;
            finished->Finish();
            return {};
        }
        void unhandled_exception() { state->error = std::current_exception(); }
        detail::WaitAwaiter await_transform(Wait wait) { return {std::move(wait)}; }
        template <detail::OtherThanWait Awaitable>
        Awaitable&& await_transform(Awaitable&& awaitable) {
            return std::forward<Awaitable>(awaitable);
        }
    };

    Task() = default;
    explicit Task(std::shared_ptr<State> state) : m_state(std::move(state)) {}

    bool IsValid() const { return m_state != nullptr; }
    bool IsDone() const { return m_state->done; }
    bool HasFailed() const {
        m_state->errorSeen = true;
        return m_state->error != nullptr;
    }
    // The value of a task that is done; throws what the task threw.
    T Result() const {
        m_state->errorSeen = true;
        if (m_state->error) std::rethrow_exception(m_state->error);
        if constexpr (!std::is_void_v<T>) return *m_state->value;
    }
    // Says that nobody will wait for this task.
    void Forget() const {}

    bool await_ready() const { return m_state->done; }
    void await_suspend(std::coroutine_handle<> handle) const {
        m_state->awaiting.emplace_back(handle);
        TaskScheduler::Remember(m_state);
    }
    T await_resume() const { return Result(); }

private:
    std::shared_ptr<State> m_state;
};

// A task that other code completes by hand. Complete and Fail may be called from any thread; the first call counts.
template <class T = void>
class TaskSource {
    using State = detail::TaskState<T>;

public:
    Task<T> GetTask() const { return Task<T>(m_state); }
    bool IsDone() const { return m_state->done; }

    template <class... Value>
    void Complete(Value&&... value) const {
        OnMainThread([state = m_state, ... kept = std::forward<Value>(value)]() mutable {
            if (state->done) return;
            if constexpr (!std::is_void_v<T>) state->value.emplace(std::move(kept)...);
            state->Finish();
        });
    }
    void Fail(std::exception_ptr error) const {
        OnMainThread([state = m_state, error] {
            if (state->done) return;
            state->error = error;
            state->Finish();
        });
    }

private:
    template <class Work>
    static void OnMainThread(Work work) {
        if (MainThread::IsCurrent()) return work();
        MainThread::Post([work = std::make_shared<Work>(std::move(work))] { (*work)(); });
    }
    std::shared_ptr<State> m_state = std::make_shared<State>();
};

// Runs a function on a worker thread; the value or exception arrives on the main thread.
template <class Function>
Task<std::invoke_result_t<Function>> OnWorker(Function function) {
    using Result = std::invoke_result_t<Function>;
    TaskSource<Result> source;
    WorkerPool::Run([source, function = std::make_shared<Function>(std::move(function))] {
        try {
            if constexpr (std::is_void_v<Result>) {
                (*function)();
                source.Complete();
            } else {
                source.Complete((*function)());
            }
        } catch (...) { source.Fail(std::current_exception()); }
    });
    return source.GetTask();
}

// Done when all are; fails with the first failure in the list.
template <class T>
Task<> WhenAll(std::vector<Task<T>> tasks) {
    for (const auto& task : tasks) co_await Until([&task] { return task.IsDone(); });
    for (const auto& task : tasks) static_cast<void>(task.Result());
}

}  // namespace engine
