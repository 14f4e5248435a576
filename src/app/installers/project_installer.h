#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Says how every service that lives as long as the game comes about. Whoever needs one names it in the constructor.
void InstallProject(engine::Container& container);

}  // namespace Velmora
