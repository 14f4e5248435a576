#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds what keeps the player's progress, preferences and settings.
void BindPersistence(engine::Container& container);

}  // namespace Velmora
