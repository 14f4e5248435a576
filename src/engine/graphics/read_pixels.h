#pragma once

#include <cstdint>

#include "engine/graphics/bitmap.h"

namespace engine {

// What was drawn into a framebuffer (0: the screen), in pixels from its bottom left.
Bitmap ReadPixels(std::uint32_t framebuffer, int x, int y, int width, int height);

}  // namespace engine
