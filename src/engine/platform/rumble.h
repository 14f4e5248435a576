#pragma once

namespace engine {

// Shakes the game controllers that the player has connected. They may come and go at any time.
class Rumble {
public:
    // Whether there is one that can.
    static bool IsPossible();
    // How hard, from 0 to 1: `heavy` is a slow throb, `light` a quick buzz. Takes the place of what still goes on.
    static void Shake(float heavy, float light, float seconds);
};

}  // namespace engine
