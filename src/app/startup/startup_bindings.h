#pragma once

#include "engine/base/container.h"

namespace Velmora::Core::Initialisation {

// Binds who brings the game up, and supplies the steps that belong to no single part.
void BindStartup(engine::Container& container);

}  // namespace Velmora::Core::Initialisation
