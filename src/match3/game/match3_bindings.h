#pragma once

#include "engine/base/container.h"

namespace Velmora::MatchThree {

// The services that know the levels and the player's way through them; they live as long as the program.
void BindMatchThree(engine::Container& container);

// A match by itself, of which nothing is paid, counted or saved, for the container of its scene. The picture of its
// board is bound beside it: Grid::IGridViewControllerFactory.
void BindUncountedMatch(engine::Container& container);
// The same with everything that the player wins and loses by it.
void BindMatchGame(engine::Container& container);

}  // namespace Velmora::MatchThree
