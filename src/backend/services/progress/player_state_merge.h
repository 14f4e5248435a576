#pragma once

#include <string>

#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/player_state/player_state_data_store.h"

namespace Velmora {

// What the backend keeps of the player's progress.
struct BackendSave {
    std::shared_ptr<PlayerDataObj> document;  // none when it has none, or none that can be read
    std::string etag;
    std::uint64_t updatedAt = 0;  // Unix seconds; 0 when it told no time
};

// Which side has to take over the other's save. Only sides that have something to give are taken from.
MergeOperation DecideMerge(const PlayerStateData* local, const BackendSave& remote);

}  // namespace Velmora
