#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "economy/inventory/accumulative_increments_tracker.h"
#include "economy/inventory/inventory_provider.h"
#include "engine/base/event.h"

namespace Velmora {

class ItemManager;

// A change of the inventory in the making: either all of it happens, or nothing.
//
//     auto errors = manager.NewTransaction().Take("Coin", 900).Give("Heart", 5).TryPerform();
class InventoryTransactionBuilder {
public:
    explicit InventoryTransactionBuilder(ItemManager* manager = nullptr) : m_manager(manager) {}
    InventoryTransactionBuilder& Give(const std::string& itemId, int amount);
    InventoryTransactionBuilder& Take(const std::string& itemId, int amount);
    // Why it was refused; empty when it was done. A transaction is performed once.
    std::vector<std::string> TryPerform();

private:
    void Net();

    ItemManager* m_manager;
    InventoryTransaction m_tables;
};

// The inventory engine: holds what the player has and the rules for it, and lets it change only by valid transactions,
// each of which is stored at once. Refuses all questions once loading has failed. Main thread only.
class ItemManager {
public:
    explicit ItemManager(std::unique_ptr<IInventoryProvider> provider);
    // With files on this device alone.
    explicit ItemManager(const std::string& playerId);

    // The item as it is now, and how many there were.
    engine::Event<const ItemInstance&, int> InventoryChanged;
    engine::Event<> InventoryLoaded;
    engine::Event<> CatalogLoaded;

    bool IsReady() const { return m_inventoryState && m_catalogState; }
    bool UnrecoverableTamperDetected() const { return m_criticalTamper != nullptr; }

    // None when there is no such item. Both throw InventoryTamperedException after a failed load.
    const ItemDefinition* FetchDefinition(std::string_view itemId) const;
    ItemInstance* FetchInstanceMatchingDefinition(std::string_view itemId);

    InventoryState* GetInventoryState() { return m_inventoryState ? &*m_inventoryState : nullptr; }
    const CatalogState* GetCatalogState() const { return m_catalogState ? &*m_catalogState : nullptr; }
    IInventoryProvider& GetInventoryProvider() const { return *m_inventoryProvider; }
    // For a state that was confirmed elsewhere.
    void SetInventoryState(InventoryState state);

    // A failed load is logged and remembered; the tasks always end well.
    engine::Task<> ReloadData();
    engine::Task<> ReloadCatalog();
    engine::Task<> ReloadInventory();
    engine::Task<> ResetCatalogToDefault();
    engine::Task<> ResetInventoryToDefault();
    engine::Task<> WaitForPendingTransactionsCompleteAsync() {
        return m_inventoryProvider->WaitForPendingTransactionsCompleteAsync();
    }

    InventoryTransactionBuilder NewTransaction() { return InventoryTransactionBuilder(this); }
    std::vector<std::string> TryAddItem(const std::string& itemId, int amount) {
        return NewTransaction().Give(itemId, amount).TryPerform();
    }
    std::vector<std::string> TryRemoveItem(const std::string& itemId, int amount) {
        return NewTransaction().Take(itemId, amount).TryPerform();
    }

    // Stores all changes made during its life together, when it ends: a set of rewards is kept whole or not at all.
    class JointSave {
    public:
        explicit JointSave(ItemManager* manager) : m_manager(manager) {
            if (m_manager) ++m_manager->m_jointSaves;
        }
        ~JointSave() {
            if (m_manager && --m_manager->m_jointSaves == 0 && m_manager->m_isSaveDue) m_manager->Save();
        }
        JointSave(const JointSave&) = delete;
        JointSave& operator=(const JointSave&) = delete;

    private:
        ItemManager* m_manager;
    };

private:
    friend class InventoryTransactionBuilder;

    void Save();
    std::vector<std::string> PerformTransaction(InventoryTransaction transaction);
    std::vector<std::string> Validate(const InventoryTransaction& transaction);
    bool ApplyImplicitLimits(InventoryTransaction& transaction);
    void ThrowIfTampered() const;
    void RememberFailure(std::string_view doing);

    std::unique_ptr<IInventoryProvider> m_inventoryProvider;
    std::optional<InventoryState> m_inventoryState;
    std::optional<CatalogState> m_catalogState;
    std::exception_ptr m_criticalTamper;
    int m_jointSaves = 0;
    bool m_isSaveDue = false;
    AccumulativeIncrementsTracker m_accumulativeIncrementsTracker;
};

}  // namespace Velmora
