/*
 * Runs one coroutine for each growing item, which sleeps until a unit is due and then compares
 * quantities. The coroutines of one round share a cancellation flag, through which a reset ends
 * them.
 */
#include "economy/inventory/accumulative_increments_tracker.h"

#include "economy/inventory/item_manager.h"

namespace Velmora {

AccumulativeIncrementsTracker::AccumulativeIncrementsTracker(ItemManager& itemManager) : m_itemManager(itemManager) {
    m_itemManager.InventoryLoaded.Add(this, &AccumulativeIncrementsTracker::ResetTracking);
    m_itemManager.CatalogLoaded.Add(this, &AccumulativeIncrementsTracker::ResetTracking);
}

void AccumulativeIncrementsTracker::Dispose() {
    if (m_cancellation) *m_cancellation = true;
    m_cancellation.reset();
}

void AccumulativeIncrementsTracker::ResetTracking() {
    if (!m_itemManager.IsReady()) return;
    Dispose();
    // Each round gets a new flag. Older coroutines keep their own, which stays true, so they stop
    // when they wake.
    m_cancellation = std::make_shared<bool>(false);
    for (const auto& item : m_itemManager.GetInventoryState()->ItemList) {
        if (item.Definition() && item.Definition()->Accumulation()) Track(item.DefinitionID, m_cancellation).Forget();
    }
}

engine::Task<> AccumulativeIncrementsTracker::Track(std::string itemId, Cancellation isCancelled) {
    const auto find = [this, &itemId] { return m_itemManager.GetInventoryState()->Find(itemId); };
    while (const ItemInstance* item = find()) {
        const int before = item->Quantity();
        const auto* accumulation = item->Definition()->Accumulation();
        const auto next = accumulation->SecondsToNextIncrement(*item);
        // Without a next unit the item is looked at again after its Rate: 30 gives 1800 seconds,
        // and 0 gives 60.
        co_await engine::RealSeconds(next.value_or(std::max(1, accumulation->Rate) * 60.0));
        if (*isCancelled) co_return;  // by now the manager itself may be gone
        // Looked up again, as the item may have been replaced or removed during the wait.
        item = find();
        // A change of another kind was announced when it was made.
        if (next && item && item->Quantity() > before) AccumulativeInventoryChanged(*item, item->Quantity() - 1);
    }
}

}  // namespace Velmora
