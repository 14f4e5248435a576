#pragma once

#include <memory>
#include <string>

#include "economy/inventory/item_manager.h"

namespace Velmora {

// Makes the inventory engine for a player. Without one bound it works with files on this device alone; the backend's
// client binds one that keeps them in step with its copy.
class IInventorySource {
public:
    virtual ~IInventorySource() = default;
    // Loaded, or with the error that it met.
    virtual engine::Task<std::shared_ptr<ItemManager>> BuildInventory(std::string playerId) = 0;
};

}  // namespace Velmora
