/*
 * Joins the local inventory file with the backend. Loading asks the backend first and then reads
 * what is stored here, so a failed request still leaves a usable result. Saving writes the file
 * and marks it as due; ProcessQueue sends it once changes pause, and AskAgain repeats this while
 * the outcome of a request is in doubt. The coroutines check after waiting whether the provider
 * still lives.
 */
#include "backend/inventory/gm_inventory_provider.h"

#include <algorithm>

#include "backend/inventory/gm_inventory_service.h"
#include "backend/transport/backend_log.h"
#include "engine/base/frame_time.h"

namespace Velmora {

static constexpr double k_queueBatchingDelay = 0.3;  // seconds
// Between attempts to find out what became of a request, in seconds.
static constexpr double k_shortestPause = 4, k_longestPause = 300;

engine::Task<CatalogState> GMInventoryProvider::LoadCatalog() {
    const engine::LifeWatch life(this);
    try {
        const auto refreshing = m_inventoryService.RefreshCatalog();
        co_await refreshing;
    } catch (const std::exception& error) { BackendLog().Warn("Could not load backend catalog", &error); }
    if (!life.IsAlive()) co_return CatalogState();
    const auto loading = OfflineInventoryProvider::LoadCatalog();
    co_return co_await loading;
}

engine::Task<InventoryState> GMInventoryProvider::LoadInventory() {
    const engine::LifeWatch life(this);
    // Whoever begins anew here, after a damaged file, must not replace what the backend has.
    const bool isNew = ExamineInventory(PlayerId()) == engine::FileState::Missing;
    if (isNew) m_inventoryService.ForgetBackend();
    try {
        const auto refreshing = m_inventoryService.TakeOverNewerInventory();
        co_await refreshing;
    } catch (const std::exception& error) {
        // What lies on this device is as good as it was yesterday.
        BackendLog().Warn("Could not load backend inventory", &error);
    }
    if (!life.IsAlive()) co_return InventoryState();
    const auto loading = OfflineInventoryProvider::LoadInventory();
    InventoryState state = co_await loading;
    // Only for a player without a file whose inventory hasn't come from the backend either. Saving
    // locally keeps the cleared list from starting an upload.
    if (isNew && life.IsAlive() && !m_inventoryService.HasBeenFetched()) {
        // What everybody begins with comes on top of nothing.
        state.Transactions.clear();
        SaveLocalInventory(state);
    }
    co_return std::move(state);
}

void GMInventoryProvider::SaveInventory(InventoryState& state) {
    SaveLocalInventory(state);
    // The change is in the file by now, so leaving here loses nothing; it just isn't queued.
    if (!m_inventoryService.CanSend()) return;
    m_isDue = true;
    m_lastChangeTime = engine::Time::RealNow();
    // A running queue picks up the flag by itself, so there is never a second one beside it.
    if (!m_isBeingProcessed) ProcessQueue().Forget();
}

engine::Task<> GMInventoryProvider::ProcessQueue() {
    const engine::LifeWatch life(this);
    m_isBeingProcessed = true;
    while (m_isDue) {
        // More changes may come; they travel together.
        while (engine::Time::RealNow() < m_lastChangeTime + k_queueBatchingDelay) {
            // Each change moves the deadline: after changes at 0 and 0.2 seconds the request goes
            // out at 0.5 at the earliest.
            co_await engine::NextFrame();
            if (!life.IsAlive()) co_return;
        }
        // Cleared before the request, not after it. A change that comes while the request is under
        // way sets it again, and the loop goes round once more.
        m_isDue = false;
        try {
            const auto updating = m_inventoryService.UpdateInventory();
            co_await updating;
        } catch (const std::exception& error) {
            BackendLog().Error("Generic exception saving inventory to GM", &error);
        }
        if (!life.IsAlive()) co_return;
    }
    m_isBeingProcessed = false;
    // The flag keeps this to one AskAgain at a time, since AskAgain itself starts this queue.
    if (!m_isAskingAgain) AskAgain().Forget();
}

engine::Task<> GMInventoryProvider::AskAgain() {
    const engine::LifeWatch life(this);
    m_isAskingAgain = true;
    const auto isWorthWhile = [this] { return m_inventoryService.IsInDoubt() && m_inventoryService.CanSend(); };
    // The pauses double up to the limit: 4, 8, 16 and so on to 256, then 300 seconds each time.
    for (double pause = k_shortestPause; isWorthWhile(); pause = std::min(2 * pause, k_longestPause)) {
        const double end = engine::Time::RealNow() + pause;
        // Life is tested first, because isWorthWhile reads members. The wait also ends early when
        // the doubt is settled or nothing can be sent.
        co_await engine::Until([&] { return !life.IsAlive() || !isWorthWhile() || engine::Time::RealNow() >= end; });
        if (!life.IsAlive()) co_return;
        if (!isWorthWhile()) break;
        m_isDue = true;
        if (!m_isBeingProcessed) ProcessQueue().Forget();
        // Only when the queue is through can the loop condition judge by the new outcome.
        const auto processing = WaitForPendingTransactionsCompleteAsync();
        co_await processing;
        if (!life.IsAlive()) co_return;
    }
    m_isAskingAgain = false;
}

engine::Task<> GMInventoryProvider::WaitForPendingTransactionsCompleteAsync() {
    const engine::LifeWatch life(this);
    while (life.IsAlive() && m_isBeingProcessed) co_await engine::NextFrame();
}

}  // namespace Velmora
