#pragma once

#include "backend/transport/routes.h"
#include "economy/inventory/offline_inventory_provider.h"
#include "engine/base/ref.h"

namespace Velmora {

class GMInventoryService;

// Keeps the player's goods on this device and lets the backend know of every change, a moment after it, so that what
// happens together travels together. The file is written first in any case; whatever the backend hasn't confirmed
// stays pending and goes out with the next change, or sooner when nobody knows whether it has arrived.
class GMInventoryProvider : public OfflineInventoryProvider, public engine::Tracked {
public:
    GMInventoryProvider(std::string playerId, GMInventoryService& inventoryService)
        : OfflineInventoryProvider(std::move(playerId)), m_inventoryService(inventoryService) {}

    // First the backend's rules, when it tells them.
    engine::Task<CatalogState> LoadCatalog() override;
    // First the backend's copy, when that has gone on without this device.
    engine::Task<InventoryState> LoadInventory() override;
    void SaveInventory(InventoryState& state) override;
    void SaveLocalInventory(InventoryState& state) { OfflineInventoryProvider::SaveInventory(state); }
    engine::Task<> WaitForPendingTransactionsCompleteAsync() override;
    using OfflineInventoryProvider::ForgetPendingChanges;
    using OfflineInventoryProvider::HasPendingChanges;

protected:
    bool IsStoredCatalogTold() const override { return Routes::HasBackend(); }

private:
    engine::Task<> ProcessQueue();
    // While the backend leaves it open what became of the last request. Nobody waits for this.
    engine::Task<> AskAgain();

    GMInventoryService& m_inventoryService;
    bool m_isDue = false;  // the player's goods are to be sent as they are then
    bool m_isBeingProcessed = false;
    bool m_isAskingAgain = false;
    double m_lastChangeTime = 0;  // real time
};

}  // namespace Velmora
