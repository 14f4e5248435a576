#pragma once

#include "engine/base/container.h"

namespace Velmora::UI {

// What the screens share: the top menu, the icons and the toasts.
void BindUI(engine::Container& container);

}  // namespace Velmora::UI
