/*
 * Resolves one board on a pool thread while its owner collects the finished steps. Start resets
 * the shared state and queues Resolve, which hands each batch of stages to Publish; TakeSteps
 * empties what has gathered since. The members that both threads use are guarded by m_lock, but
 * the board is not, so it must be left alone until IsIdle.
 */
#include "match3/game/board_worker.h"

#include <exception>
#include <utility>

#include "board/play/resolution_actions.h"
#include "engine/base/worker_pool.h"

namespace Velmora::MatchThree {

void BoardWorker::Start(Grid::GridResolver& resolver) {
    {
        const std::lock_guard lock(m_lock);
        m_isBusy = true;
        m_shouldStop = false;
        m_ready = {.isFirst = true};
        m_publishedCount = 0;
    }
    engine::WorkerPool::Run([this, &resolver] { Resolve(resolver); });
}

void BoardWorker::Resolve(Grid::GridResolver& resolver) {
    std::string failure;
    try {
        MatchGameResolutionActions::ResolveToRest(resolver, [&](bool isLast) { return Publish(resolver, isLast); });
    } catch (const std::exception& exception) { failure = exception.what(); }
    const std::lock_guard lock(m_lock);
    m_failure = std::move(failure);
    // Set here as well, so that the taker learns of the end when an exception cut the board short.
    m_ready.isLast = true;
    m_isBusy = false;
    // Told under the lock: a destructor that waits in Stop cannot destroy the condition variable
    // before this call is over.
    m_ended.notify_all();
}

// The newest step is held back while the board goes on: its next state still adds to it.
bool BoardWorker::Publish(const Grid::GridResolver& resolver, bool isLast) {
    const auto& stages = resolver.AllResolutionStages();
    // With 5 stages and more to come, 4 go out now.
    const int finished = static_cast<int>(stages.size()) - (isLast ? 0 : 1);
    const std::lock_guard lock(m_lock);
    m_ready.stages.insert(m_ready.stages.end(), stages.begin() + m_publishedCount, stages.begin() + finished);
    m_publishedCount = finished;
    return !m_shouldStop;
}

bool BoardWorker::IsIdle() const {
    const std::lock_guard lock(m_lock);
    return !m_isBusy;
}

Grid::StagesToShow BoardWorker::TakeSteps() {
    const std::lock_guard lock(m_lock);
    if (m_ready.stages.empty() && !m_ready.isLast) return {};
    // The end may come alone, when the last step was taken before it.
    return std::exchange(m_ready, {.firstIndex = m_publishedCount});
}

std::string BoardWorker::TakeFailure() {
    const std::lock_guard lock(m_lock);
    return std::exchange(m_failure, {});
}

void BoardWorker::Stop() {
    std::unique_lock lock(m_lock);
    m_shouldStop = true;
    m_ended.wait(lock, [this] { return !m_isBusy; });
}

}  // namespace Velmora::MatchThree
