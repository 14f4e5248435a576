/*
 * Draws glyphs of a font as distance pictures with FreeType, and stores sets of them as one string
 * of bytes. DrawLetter needs a face from OpenFace, which in turn needs the library from
 * OpenLetterLibrary, where the reach of the distances is set. PackLetters writes a fixed head and
 * then the pixels for each letter, and UnpackLetters walks the same layout until the bytes run out
 * or make no sense.
 */
#include "engine/graphics/letter_picture.h"

#include <cstring>

#include FT_MODULE_H

namespace engine {

namespace {

// Copied to and from the bytes just as it lies in memory, so a changed field or order makes files
// written before unreadable. Seven values of four bytes make 28, with no padding.
struct PackedLetter {
    std::uint32_t index;
    std::int32_t width, height;
    float place[4];
};

}  // namespace

std::string PackLetters(const LetterPictures& letters) {
    std::string bytes;
    for (const auto& [index, letter] : letters) {
        const Rect& place = letter.place;
        const PackedLetter packed{index, letter.width, letter.height, {place.x, place.y, place.width, place.height}};
        bytes.append(reinterpret_cast<const char*>(&packed), sizeof packed);
        bytes.append(letter.pixels.begin(), letter.pixels.end());
    }
    return bytes;
}

LetterPictures UnpackLetters(std::string_view bytes) {
    constexpr std::int32_t k_largest = 1024;
    LetterPictures letters;
    PackedLetter packed;
    while (bytes.size() >= sizeof packed) {
        std::memcpy(&packed, bytes.data(), sizeof packed);
        bytes.remove_prefix(sizeof packed);
        // Checked before multiplying: with sides from 0 to 1024 the size is at most 1048576, and
        // no negative side turns into a huge one. A blank of 0 by 0 passes.
        if (std::min(packed.width, packed.height) < 0 || std::max(packed.width, packed.height) > k_largest) break;
        const auto size = static_cast<std::size_t>(packed.width) * static_cast<std::size_t>(packed.height);
        // Comes before the map is touched, so a letter whose pixels are cut off leaves no entry.
        if (bytes.size() < size) break;
        LetterPicture& letter = letters[packed.index];
        letter.place = {packed.place[0], packed.place[1], packed.place[2], packed.place[3]};
        letter.width = packed.width;
        letter.height = packed.height;
        letter.pixels.assign(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(size));
        bytes.remove_prefix(size);
    }
    return letters;
}

FT_Library OpenLetterLibrary() {
    FT_Library library = nullptr;
    FT_Init_FreeType(&library);
    const FT_Int reach = k_reachPixels;
    // The bsdf renderer makes distances from a bitmap, which is the way DrawLetter goes. The
    // setting belongs to the library, so it holds for its faces.
    FT_Property_Set(library, "bsdf", "spread", &reach);
    return library;
}

FT_Face OpenFace(FT_Library library, const std::string& bytes) {
    FT_Face face = nullptr;
    if (FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(bytes.data()), static_cast<FT_Long>(bytes.size()),
                           0, &face))
        return nullptr;
    FT_Set_Pixel_Sizes(face, 0, k_letterPixels);
    return face;
}

LetterPicture DrawLetter(FT_Face face, unsigned index) {
    LetterPicture letter;
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING)) return letter;
    FT_GlyphSlot slot = face->glyph;
    // By way of a bitmap, since overlapping outlines would leave seams.
    if (slot->metrics.width == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) ||
        FT_Render_Glyph(slot, FT_RENDER_MODE_SDF))
        return letter;
    const FT_Bitmap& bitmap = slot->bitmap;
    letter.width = static_cast<int>(bitmap.width);
    letter.height = static_cast<int>(bitmap.rows);
    for (int row = 0; row < letter.height; ++row) {
        // The pitch may be more than the width, so rows are copied one by one to lie without gaps.
        const std::uint8_t* from = bitmap.buffer + static_cast<std::ptrdiff_t>(row) * bitmap.pitch;
        letter.pixels.insert(letter.pixels.end(), from, from + letter.width);
    }
    constexpr float k_perPixel = 1.0f / k_letterPixels;
    const auto width = static_cast<float>(letter.width), height = static_cast<float>(letter.height);
    // In parts of the font size, with the bottom measured from the baseline: a top of 50 and a
    // height of 60 put it at -10 / 64 = -0.15625.
    letter.place = {static_cast<float>(slot->bitmap_left) * k_perPixel,
                    (static_cast<float>(slot->bitmap_top) - height) * k_perPixel, width * k_perPixel,
                    height * k_perPixel};
    return letter;
}

}  // namespace engine
