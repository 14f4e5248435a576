#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Says who hears which signal, and under what name it leaves the game as an event.
void BindReportSignals(engine::Container& container);

}  // namespace Velmora
