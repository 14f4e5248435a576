#pragma once

#include <deque>
#include <functional>
#include <limits>
#include <set>
#include <string>

#include "backend/transport/responses.h"
#include "engine/base/task.h"

namespace Velmora {

class GameManagerService;

// Lets the requests of a fetch wait for a free slot, and calls them off together.
class ContentRequestManager {
public:
    static constexpr int k_defaultMaxRequestSlotsCount = 20;
    // What stands in for an answer.
    static constexpr int k_unavailable = std::numeric_limits<int>::max() - 1;
    static constexpr int k_cancelled = std::numeric_limits<int>::max() - 2;

    explicit ContentRequestManager(GameManagerService& gameManagerService) : m_gameManagerService(gameManagerService) {}

    // Asks the backend as soon as it is this request's turn. Two with the same id can't be under way at once.
    template <class T>
    engine::Task<T> Request(std::string id, std::function<engine::Task<T>()> ask) {
        const int round = m_round;
        const auto waiting = WaitForTurn(id);
        if (!co_await waiting) co_return BuildErrorResponse<T>(0, "The same is asked already");
        if (round != m_round) co_return BuildErrorResponse<T>(k_cancelled, k_cancelledMessage);
        T response = BuildErrorResponse<T>(k_unavailable, k_unavailableMessage);
        if (CanPerformRequest()) {
            const auto asking = ask();
            response = co_await asking;
        }
        if (round != m_round) co_return BuildErrorResponse<T>(k_cancelled, k_cancelledMessage);
        EndTurn(id, response.WasError);
        co_return response;
    }
    // All requests so far fail: those that wait at once, the others when their answer comes.
    void CancelRequests();

    int MaxRequestSlotsCount = k_defaultMaxRequestSlotsCount;  // 0: no limit
    std::size_t QueuedRequestsCount() const { return m_requestQueue.size(); }
    std::size_t ActiveRequestsCount() const { return m_activeRequests.size(); }

private:
    static constexpr const char* k_cancelledMessage =
        "Impossible to perform the request, request cancelled by the Content Engine Service";
    static constexpr const char* k_unavailableMessage =
        "Impossible to perform the request, GameManagerService it not authenticated or the connection is not available";

    struct QueuedRequest {
        std::string id;
        engine::TaskSource<bool> turn;
    };

    bool CanPerformRequest() const;
    bool HasFreeSlot() const;
    // False for a request that is under way already.
    engine::Task<bool> WaitForTurn(const std::string& id);
    void EndTurn(const std::string& id, bool hasFailed);

    GameManagerService& m_gameManagerService;
    std::deque<QueuedRequest> m_requestQueue;
    std::set<std::string> m_activeRequests;
    int m_round = 0;  // grows with each cancellation
};

}  // namespace Velmora
