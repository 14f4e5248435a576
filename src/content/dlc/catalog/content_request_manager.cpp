/*
 * Does the bookkeeping behind Request: an id is either active or queued, and EndTurn hands a freed
 * slot to the longest waiting one. m_round lets a request notice, after each wait, that it was
 * cancelled meanwhile.
 */
#include "content/dlc/catalog/content_request_manager.h"

#include <algorithm>

#include "backend/client/game_manager_service.h"
#include "content/dlc/catalog/content_engine_log.h"

namespace Velmora {

bool ContentRequestManager::CanPerformRequest() const { return m_gameManagerService.AuthenticatedAndOnline(); }

bool ContentRequestManager::HasFreeSlot() const {
    // The limit is tested first, since a negative one would turn into a huge number in the cast.
    return MaxRequestSlotsCount < 1 || m_activeRequests.size() < static_cast<std::size_t>(MaxRequestSlotsCount);
}

engine::Task<bool> ContentRequestManager::WaitForTurn(const std::string& id) {
    const bool isKnown = m_activeRequests.contains(id) ||
                         std::ranges::find(m_requestQueue, id, &QueuedRequest::id) != m_requestQueue.end();
    engine::TaskSource<bool> turn;
    if (isKnown) {
        ContentEngineLog().ErrorFormat(
            "[ContentEngineService] Impossible to enqueue new request: request '{}' already present", id);
        turn.Complete(false);
    } else if (HasFreeSlot()) {
        m_activeRequests.insert(id);
        turn.Complete(true);
    } else {
        // The queued copy and the returned task belong together: completing the copy later wakes
        // the caller.
        m_requestQueue.push_back({id, turn});
    }
    return turn.GetTask();
}

void ContentRequestManager::EndTurn(const std::string& id, bool hasFailed) {
    ContentEngineLog().VerboseFormat("[ContentEngineService] Request Completed. Id: {0} - Result: {1}", id,
                                     hasFailed ? "ResultFailure" : "ResultSuccess");
    m_activeRequests.erase(id);
    while (!m_requestQueue.empty() && HasFreeSlot()) {
        const QueuedRequest next = m_requestQueue.front();
        m_requestQueue.pop_front();
        // Booked before the turn is completed, so that the woken request already counts as active.
        m_activeRequests.insert(next.id);
        next.turn.Complete(true);
    }
}

void ContentRequestManager::CancelRequests() {
    ContentEngineLog().Verbose("[ContentEngineService] Cancelling all requests...");
    // Must precede the completions: the woken requests compare rounds and report k_cancelled. They
    // get true, because false would mean a duplicate id.
    ++m_round;
    m_activeRequests.clear();
    for (const QueuedRequest& request : std::exchange(m_requestQueue, {})) request.turn.Complete(true);
}

}  // namespace Velmora
