#pragma once

#include "engine/base/container.h"
#include "engine/base/ref.h"

namespace Velmora::Rivet {

// The game's methods that tests may call, by names that stay (game_methods.cpp lists them).
class GameMethods {
public:
    // Lets tests call services that were there before the tests, and hear what the game tells everybody; `listener` is
    // who listens.
    static void Connect(engine::Container& container, engine::Tracked& listener);
};

}  // namespace Velmora::Rivet
