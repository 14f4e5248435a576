#pragma once

#include "engine/base/container.h"

namespace Velmora::UI {

// What the screens share: the top menu and the icons.
void BindUI(engine::Container& container);

}  // namespace Velmora::UI
