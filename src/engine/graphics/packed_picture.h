#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// The game's own pictures lie in files as the graphics memory takes them, only smaller: premultiplied, red first, the
// bottom row first. They are read twenty times as fast as a PNG, and take less room.
class PackedPicture {
public:
    static std::string Pack(int width, int height, const std::uint8_t* pixels);

    // None when the bytes are something else.
    static std::optional<PackedPicture> FromBytes(std::string_view bytes);
    int Width() const { return m_width; }
    int Height() const { return m_height; }
    // Fills four bytes for each pixel; false when the file is damaged.
    bool Unpack(std::uint8_t* pixels) const;

private:
    PackedPicture(int width, int height, std::string_view content)
        : m_width(width), m_height(height), m_content(content) {}

    int m_width, m_height;
    std::string_view m_content;
};

}  // namespace engine
