#pragma once

#include <memory>

#include "economy/inventory/item_manager.h"

namespace Velmora {

// Hands out the inventory engine once it is loaded; nobody has items before, or when it can't be relied on.
class ItemManagerProvider {
public:
    void SetItemManager(std::shared_ptr<ItemManager> itemManager) { m_itemManager = std::move(itemManager); }
    Velmora::ItemManager* ItemManager() const {
        const bool isUsable =
            m_itemManager && m_itemManager->IsReady() && !m_itemManager->UnrecoverableTamperDetected();
        return isUsable ? m_itemManager.get() : nullptr;
    }

private:
    std::shared_ptr<Velmora::ItemManager> m_itemManager;
};

}  // namespace Velmora
