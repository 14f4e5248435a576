#pragma once

#include "recipe.h"

namespace sounds {

// Plays the voices of a recipe together, in its room and at its loudness.
Stereo Mix(const Recipe& recipe);

}  // namespace sounds
