#pragma once

#include <cstdint>

namespace engine {

// What the game's own pictures take of the graphics memory.
struct PictureMemory {
    int textures = 0;
    std::int64_t bytes = 0, bytesAtBest = 0;  // what they would take in their best versions

    // Either those that have cheaper versions, or all others.
    static PictureMemory Measure(bool haveCheaperVersions);
};

}  // namespace engine
