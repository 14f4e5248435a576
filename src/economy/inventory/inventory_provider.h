#pragma once

#include <exception>
#include <stdexcept>
#include <string>

#include "economy/inventory/item_states.h"
#include "engine/base/task.h"

namespace Velmora {

// Where the inventory and the catalog are kept.
class IInventoryProvider {
public:
    virtual ~IInventoryProvider() = default;
    virtual engine::Task<InventoryState> LoadInventory() = 0;
    // May change the state's list of unconfirmed transactions, now or later.
    virtual void SaveInventory(InventoryState& state) = 0;
    virtual engine::Task<CatalogState> LoadCatalog() = 0;
    virtual void DeleteCatalog() = 0;
    virtual void DeleteInventory() = 0;
    virtual engine::Task<> WaitForPendingTransactionsCompleteAsync() = 0;
    virtual void UpdatePlayerId(const std::string& playerId) = 0;
};

// The inventory can't be relied on. Recoverable when there was a failure that another start may not meet.
class InventoryTamperedException : public std::runtime_error {
public:
    explicit InventoryTamperedException(bool isRecoverable, std::exception_ptr inner = nullptr)
        : std::runtime_error(isRecoverable ? "Inventory Tampering detected" : "Critical Inventory Tampering detected"),
          m_isRecoverable(isRecoverable),
          m_inner(std::move(inner)) {}
    bool IsRecoverable() const { return m_isRecoverable; }
    std::exception_ptr Inner() const { return m_inner; }

private:
    bool m_isRecoverable;
    std::exception_ptr m_inner;
};

}  // namespace Velmora
