#pragma once

#include "engine/base/files.h"

namespace engine {

class Texture;

// Remembers which pictures the last start showed, so that workers can read them from the first moment of the next one:
// many belong to what the player has built, and no file of the game names them.
class StartPictures {
public:
    static void Expect();
    // For textures: this one is drawn, and lies in the file.
    static void Note(const Texture& texture, const Path& file);
    // The game has started; what is drawn in the next moments still counts.
    static void EndSoon();
    // For the main loop.
    static void Update();
    static void Forget();
};

}  // namespace engine
