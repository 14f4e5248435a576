#pragma once

#include "engine/base/container.h"

namespace Velmora::MatchThree {

// The services that know the levels and the player's way through them; they live as long as the program.
void BindMatchThree(engine::Container& container);

// Everything that one match needs, for the container of its scene, except the picture of its board: that is
// Grid::IGridViewControllerFactory.
void BindMatchGame(engine::Container& container);

}  // namespace Velmora::MatchThree
