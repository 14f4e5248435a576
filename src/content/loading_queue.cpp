/*
 * Keeps waiting work sorted by priority and starts one pool run for each piece, so a run always
 * finds something to take.
 */
#include "content/loading_queue.h"

#include <map>
#include <mutex>

#include "engine/base/worker_pool.h"

namespace Velmora::Content {

void LoadingQueue::Add(int priority, std::function<void()> work) {
    static std::mutex s_mutex;
    static std::multimap<int, std::function<void()>, std::greater<>> s_waiting;
    {
        const std::lock_guard lock(s_mutex);
        s_waiting.emplace(priority, std::move(work));
    }
    // Each run takes whatever is most urgent by then.
    engine::WorkerPool::Run([] {
        std::unique_lock lock(s_mutex);
        const auto next = s_waiting.extract(s_waiting.begin());
        // The lock covers only the taking, so that pieces can run side by side and may add more
        // work themselves.
        lock.unlock();
        next.mapped()();
    });
}

}  // namespace Velmora::Content
