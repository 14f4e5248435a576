#pragma once

#include "core/persistence/serialization/save_document.h"
#include "engine/base/task.h"

namespace Velmora {

// The backend's side of the player's save, as the game's saving sees it. Both work on the PlayerStateRecord: the game
// writes there first, so that no save depends on the net. Offline, everything here ends at once.
class IPlayerStateBackend {
public:
    virtual ~IPlayerStateBackend() = default;

    // Brings the record up to what the game is to go on with, unless that has happened; to be called before the record
    // is read.
    virtual engine::Task<> UpdateRecord() = 0;
    // Sends the record's save, unless the backend knows it. True when it has it in the end; else it stays due.
    virtual engine::Task<bool> Save() = 0;

    // The blocks that other services keep in the save: asked for before each save, handed out after each load.
    virtual void SaveInternalData(SavedModelMap& internalData) = 0;
    virtual void LoadInternalData(const SavedModelMap& internalData) = 0;
};

}  // namespace Velmora
