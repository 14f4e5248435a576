#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds what knows the story and its world for as long as the game runs. The home scene's own services come with it.
void BindWorld(engine::Container& container);

}  // namespace Velmora
