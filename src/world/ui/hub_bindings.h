#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds what the home scene leaves behind for the rest of the game. Its own services come with the scene.
void BindHub(engine::Container& container);

}  // namespace Velmora
