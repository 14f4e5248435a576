#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/math.h"
#include "engine/graphics/texture.h"

namespace engine {

// The texture that all letters share. It grows when it is full; places in it stay where they are.
class GlyphSheet {
public:
    GlyphSheet();
    // Copies the picture in and returns its place in pixels; an empty one when even the largest sheet is full.
    Rect Add(int width, int height, const std::uint8_t* pixels, int bytesInRow);
    // With everything that was added.
    Texture& Updated();

private:
    bool FindPlace(int width, int height);
    void Grow();

    int m_width = 1024, m_height = 512;
    std::vector<std::uint8_t> m_pixels;
    int m_x = 0, m_y = 0, m_rowHeight = 0;  // the next free place in the lowest row
    int m_firstNewRow = 0, m_endNewRow = 0;
    std::shared_ptr<Texture> m_texture;
};

}  // namespace engine
