#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/graphics/bitmap.h"

namespace engine {

// A picture as the graphics memory takes it: premultiplied, so that edges blend without fringes, and the bottom row
// first, so that texture points go up like all others.
class TexturePixels {
public:
    explicit TexturePixels(const Bitmap& image);
    // Reads the game's own pictures, PNG and other common files; none when the bytes are no picture.
    static std::optional<TexturePixels> FromBytes(std::string_view bytes);

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    const std::uint8_t* Data() const { return m_data.get(); }
    std::size_t Size() const { return static_cast<std::size_t>(m_width) * static_cast<std::size_t>(m_height) * 4; }

private:
    struct Freeing {
        void operator()(std::uint8_t* data) const { std::free(data); }
    };

    TexturePixels(int width, int height);
    void Premultiply();

    int m_width, m_height;
    std::unique_ptr<std::uint8_t[], Freeing> m_data;
};

}  // namespace engine
