#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds the game's own framework: scenes and their transitions, input, sound, and what the player's state is kept with.
void BindCore(engine::Container& container);

}  // namespace Velmora
