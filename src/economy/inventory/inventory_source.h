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
    // Since the game started, progress and goods were seen to be what the player has on his other devices, too.
    virtual bool HasBeenCompared() const = 0;
};

}  // namespace Velmora
