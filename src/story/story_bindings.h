#pragma once

#include "engine/base/container.h"

namespace Velmora {

// Brings the services of dialogues and cinematics into the game.
void BindStory(engine::Container& container);
// The same for tutorials.
void BindTutorials(engine::Container& container);

}  // namespace Velmora
