#pragma once

#include "engine/base/container.h"

namespace Velmora::Content {

// Binds the services through which the game finds and loads its content.
void BindContent(engine::Container& container);

// Mounts every pack that ships with the game; a damaged one is named in the log and left out.
void MountShippedPacks(engine::Container& container);
// False when one of the game's own packs, or a file of it, is missing or damaged.
bool AreShippedPacksWhole(engine::Container& container);

}  // namespace Velmora::Content
