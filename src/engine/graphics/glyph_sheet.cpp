/*
 * Packs letter pictures row by row into one sheet in memory and keeps a texture in step with it.
 * Adding changes only the memory and notes which rows are new; the OpenGL calls wait until the
 * texture is asked for, which therefore needs a current context.
 */
#include "engine/graphics/glyph_sheet.h"

#include <algorithm>

#include <GLES3/gl3.h>

#include "engine/app/frame_diary.h"
#include "engine/base/log.h"

namespace engine {

static constexpr int k_largest = 4096;
static constexpr int k_gap = 1;  // keeps neighbours out of the blending

GlyphSheet::GlyphSheet()
    : m_pixels(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height)),
      m_texture(new Texture("letters", m_width, m_height)) {}

Rect GlyphSheet::Add(int width, int height, const std::uint8_t* pixels, int bytesInRow) {
    while (!FindPlace(width, height)) {
        if (m_height >= k_largest) {
            Log::Error("The texture of all letters is full");
            return {};
        }
        Grow();
    }
    for (int row = 0; row < height; ++row) {
        const std::uint8_t* from = pixels + static_cast<std::ptrdiff_t>(row) * bytesInRow;
        std::copy(from, from + width, m_pixels.begin() + static_cast<std::ptrdiff_t>(m_y + row) * m_width + m_x);
    }
    const Rect place{static_cast<float>(m_x), static_cast<float>(m_y), static_cast<float>(width),
                     static_cast<float>(height)};
    // An empty range must start at this letter's row. For a letter 30 high at row 100 the range
    // becomes 100 to 130; from the resting state of 0 to 0 it would take in all rows above as
    // well.
    if (m_firstNewRow == m_endNewRow) m_firstNewRow = m_endNewRow = m_y;
    m_firstNewRow = std::min(m_firstNewRow, m_y);
    m_endNewRow = std::max(m_endNewRow, m_y + height);
    m_x += width + k_gap;
    m_rowHeight = std::max(m_rowHeight, height + k_gap);
    return place;
}

// Moves on to a new row when the current one is full, even if it then returns false: at x 1000 in
// a sheet 1024 wide, a letter of 40 starts the next row.
bool GlyphSheet::FindPlace(int width, int height) {
    if (m_x + width > m_width) {
        m_x = 0;
        m_y += m_rowHeight;
        m_rowHeight = 0;
    }
    return m_y + height <= m_height;
}

void GlyphSheet::Grow() {
    const int width = m_width;
    std::vector<std::uint8_t> old = std::move(m_pixels);
    // Doubles the sides in turn: 1024 by 1024 becomes 2048 by 1024, then 2048 by 2048. Letters
    // keep their pixel places, but their uv changes with the size.
    if (m_height >= m_width) m_width *= 2;
    else m_height *= 2;
    m_pixels.assign(static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height), 0);
    // A wider sheet has longer rows, so each old row is copied to its new start.
    for (std::size_t row = 0; row < old.size() / static_cast<std::size_t>(width); ++row) {
        std::copy_n(old.begin() + static_cast<std::ptrdiff_t>(row) * width, width,
                    m_pixels.begin() + static_cast<std::ptrdiff_t>(row) * m_width);
    }
}

Texture& GlyphSheet::Updated() {
    Texture& texture = *m_texture;
    // Storage of a new size must be allocated afresh, and that uploads the whole sheet, new rows
    // included.
    if (!texture.IsLoaded() || texture.m_width != m_width || texture.m_height != m_height) {
        const FrameDiary::Work work("letters", fmt::format("{}x{}", m_width, m_height));
        texture.Release();
        texture.m_width = m_width;
        texture.m_height = m_height;
        texture.Allocate(m_width, m_height, Texture::Channels::Single, m_pixels.data());
    } else if (m_firstNewRow < m_endNewRow) {
        glBindTexture(GL_TEXTURE_2D, texture.m_handle);
        // Rows of single bytes needn't be a multiple of four long, which OpenGL assumes by
        // default.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        // Whole rows are sent, since they lie in memory without gaps.
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, m_firstNewRow, m_width, m_endNewRow - m_firstNewRow, GL_RED,
                        GL_UNSIGNED_BYTE,
                        &m_pixels[static_cast<std::size_t>(m_firstNewRow) * static_cast<std::size_t>(m_width)]);
    }
    m_firstNewRow = m_endNewRow = 0;
    return texture;
}

}  // namespace engine
