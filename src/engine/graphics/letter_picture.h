#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/base/math.h"

namespace engine {

// Letters are measured and drawn once at this many pixels; their distance pictures are then good for any size.
inline constexpr int k_letterPixels = 64;
inline constexpr int k_reachPixels = 10;

// A letter before it has a place in the shared texture: the distances to its outline, in rows from the top.
struct LetterPicture {
    Rect place;  // as in Glyph
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;  // none for blanks
};

// By their numbers in the font.
using LetterPictures = std::unordered_map<unsigned, LetterPicture>;

// A new letter costs a frame milliseconds, so the common ones are drawn when the assets are made, and lie beside their
// font in a file of this machine's byte order. A file that is cut off gives the letters before the cut.
std::string PackLetters(const LetterPictures& letters);
LetterPictures UnpackLetters(std::string_view bytes);

FT_Library OpenLetterLibrary();
// None when the bytes are no font; they must outlive the face.
FT_Face OpenFace(FT_Library library, const std::string& bytes);
LetterPicture DrawLetter(FT_Face face, unsigned index);

}  // namespace engine
