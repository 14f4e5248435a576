#pragma once

#include "engine/base/container.h"

namespace Velmora::Grid {

// The pictures of the boards of a scene, with their settings. The scene says where boards go: see
// GridViewControllerFactory.
void BindBoardView(engine::Container& container);

}  // namespace Velmora::Grid
