#pragma once

#include "engine/base/container.h"

namespace Velmora {

// What is counted whether anybody asks for it or not: visits, load times and frame rates. Declares the signals by which
// the game tells what happens.
void BindAnalytics(engine::Container& container);

}  // namespace Velmora
