#pragma once

#include "core/persistence/files/storage_messages.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// Tells the player at the start why their progress or their goods can't be used, and asks what to do.
class StorageTroublePopup : public GenericTwoButtonPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/StorageTroublePopup";

    void Setup(IStorageMessages::File file, engine::FileState state, std::function<void()> onTryAgain,
               std::function<void()> onBeginAnew);

    DESCRIBE(StorageTroublePopup, (GenericTwoButtonPopup))
};

}  // namespace Velmora
