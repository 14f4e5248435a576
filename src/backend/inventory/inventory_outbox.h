#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/datastores/data_store_base.h"
#include "economy/inventory/item_states.h"

namespace Velmora {

// An inventory that was sent to the backend and not answered yet. The answer may be lost although the backend has taken
// it; then these changes must not be made a second time.
struct SentInventory {
    std::int64_t Version = 0;  // that it was to get
    InventoryTransaction::Table Items;
    InventoryTransaction Changes;  // which it confirms
    bool IsDoubtful = false;       // another device may have played since
    std::string OthersSave;        // which tells so, as a digest
    DESCRIBE(SentInventory, (), Version, Items, Changes, IsDoubtful, OthersSave)
};

class InventoryOutbox : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PersistentData.InventoryOutbox";

    std::optional<SentInventory> Sent;
    // The other device's save that has raised a doubt last. It raises only one, or a win would be repeated without end.
    std::string HeededSave;
    DESCRIBE(InventoryOutbox, (), Sent, HeededSave)
};

}  // namespace Velmora
