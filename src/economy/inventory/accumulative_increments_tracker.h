#pragma once

#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/base/task.h"

namespace Velmora {

class ItemInstance;
class ItemManager;

// Announces each unit that grows by itself, since nobody writes such units down when they come.
// Begins anew whenever the inventory or the catalog is loaded.
class AccumulativeIncrementsTracker {
public:
    explicit AccumulativeIncrementsTracker(ItemManager& itemManager);
    ~AccumulativeIncrementsTracker() { Dispose(); }
    AccumulativeIncrementsTracker(const AccumulativeIncrementsTracker&) = delete;
    AccumulativeIncrementsTracker& operator=(const AccumulativeIncrementsTracker&) = delete;

    // The item as it is now, and how many there were.
    engine::Event<const ItemInstance&, int> AccumulativeInventoryChanged;

    void ResetTracking();
    void Dispose();

private:
    using Cancellation = std::shared_ptr<bool>;
    engine::Task<> Track(std::string itemId, Cancellation isCancelled);

    ItemManager& m_itemManager;
    Cancellation m_cancellation;
};

}  // namespace Velmora
