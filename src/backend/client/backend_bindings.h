#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Binds the backend's client and the trusted clock. After the player's save, his consents and IGMConfigProvider, before
// everybody who keeps preferences.
void BindBackend(engine::Container& container);

}  // namespace Velmora
