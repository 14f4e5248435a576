#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/base/files.h"
#include "engine/base/math.h"

namespace engine {

// A picture in memory: four bytes a pixel, red first, straight alpha, the top row first as in files.
struct Bitmap {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    // Reads PNG and other common files; none when the bytes are no picture.
    static std::optional<Bitmap> FromBytes(std::string_view bytes);
    // Written whole or not at all. False, with a log entry, when it could not be.
    bool SavePng(const Path& path) const;

    // Counted from the bottom left, like everything on the screen; clear outside.
    Color At(int x, int y) const;
};

}  // namespace engine
