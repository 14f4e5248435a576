#pragma once

#include "engine/base/signal_bus.h"

namespace Velmora {

// The signals of this folder, and those of core that go with them. They belong to the whole game, so that every part
// may fire and hear them at any time.
void DeclareAnalyticsSignals(engine::SignalBus& bus);

}  // namespace Velmora
