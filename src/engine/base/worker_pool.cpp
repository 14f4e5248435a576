/*
 * Runs queued functions on a few threads that are started on demand. Run queues work, and the
 * threads take it in order of arrival; one mutex guards the queue, the list of threads and the
 * count of running work. Stop lets the queue run dry before it joins the threads.
 */
#include "engine/base/worker_pool.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/device/crash_handler.h"
#include "engine/base/log.h"

namespace engine {

namespace {

struct Pool {
    std::mutex mutex;
    std::condition_variable workArrived, workDone;
    std::deque<std::function<void()>> waiting;
    std::vector<std::thread> threads;
    std::size_t running = 0;
    bool stopping = false;
    bool inStep = false;

    void Work() {
        CrashHandler::GuardThread();
        std::unique_lock lock(mutex);
        while (true) {
            workArrived.wait(lock, [this] { return stopping || !waiting.empty(); });
            // Stopping alone doesn't end a thread; the queue must be empty too.
            if (waiting.empty()) return;
            auto work = std::move(waiting.front());
            waiting.pop_front();
            ++running;
            lock.unlock();
            try {
                work();
            } catch (...) { Log::CurrentException("Work on another thread failed"); }
            // What the work holds is destroyed without the lock, so its destructors may call Run,
            // and before the count drops, so WaitUntilIdle covers them too.
            work = nullptr;
            lock.lock();
            --running;
            workDone.notify_all();
        }
    }
    ~Pool();
};

Pool& Shared();

Pool::~Pool() { WorkerPool::Stop(); }

Pool& Shared() {
    static Pool pool;
    return pool;
}

}  // namespace

void WorkerPool::Run(std::function<void()> work) {
    Pool& pool = Shared();
    std::lock_guard lock(pool.mutex);
    pool.waiting.push_back(std::move(work));
    // One fewer than the cores, kept within 1 to 4: 8 cores give 4, while 2 cores or an unknown
    // count of 0 give 1.
    const std::size_t most = pool.inStep ? 1 : std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1;
    if (pool.threads.size() < std::min(most, pool.running + pool.waiting.size())) {
        pool.threads.emplace_back([&pool] { pool.Work(); });
    }
    pool.workArrived.notify_one();
}

void WorkerPool::WorkInStep() {
    // Threads from before could be more than the one allowed from now on.
    Stop();
    Shared().inStep = true;
}

bool WorkerPool::WorksInStep() { return Shared().inStep; }

// Work in the pool must not call this: it counts as running itself and would wait forever.
void WorkerPool::WaitUntilIdle() {
    Pool& pool = Shared();
    std::unique_lock lock(pool.mutex);
    pool.workDone.wait(lock, [&pool] { return pool.waiting.empty() && pool.running == 0; });
}

void WorkerPool::Stop() {
    Pool& pool = Shared();
    std::vector<std::thread> threads;
    {
        std::lock_guard lock(pool.mutex);
        pool.stopping = true;
        // Taken out so that the joins happen without the lock, which the threads need in order to
        // finish.
        threads = std::exchange(pool.threads, {});
    }
    pool.workArrived.notify_all();
    for (std::thread& thread : threads) thread.join();
    std::lock_guard lock(pool.mutex);
    pool.stopping = false;
}

}  // namespace engine
