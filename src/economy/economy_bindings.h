#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds the player, what he has, and everything that gives or takes it. Needs the content and progression services,
// and those of the save and the settings.
void BindEconomy(engine::Container& container);

}  // namespace Velmora
