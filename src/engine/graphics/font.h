#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ordered_map.h"

namespace engine {

class Texture;

// How the letters of a font are dressed: texts refer to one by name, in data or in <font="heading"
// material="outlined">. Widths and distances are parts of the letter size, so that they fit every size.
struct TextMaterial {
    Color color;  // multiplies the text's own
    Color outlineColor{0, 0, 0, 1};
    float outlineWidth = 0;  // up to 0.13
    Color shadowColor{0, 0, 0, 0};
    Vec2 shadowOffset{0, -0.06f};
    float shadowSoftness = 0.05f;  // up to 0.13

    bool operator==(const TextMaterial&) const = default;
    DESCRIBE(TextMaterial, (), color, outlineColor, outlineWidth, shadowColor, shadowOffset, shadowSoftness)
};

// A letter's picture in the shared glyph texture. Places are parts of the letter size, from the pen on the base line.
struct Glyph {
    Rect place;   // empty for blanks
    Rect pixels;  // in the glyph texture, from its first row
};

// One letter after shaping.
struct ShapedGlyph {
    std::uint32_t character;  // index into the shaped text
    const Glyph* glyph;
    Vec2 offset;
    float advance;
};

struct FontFace;

// A typeface; others stand in for the letters it lacks. Needs no window: letters reach the texture when they are drawn.
class Font {
public:
    // Distances from the base line as parts of the letter size; Descent is negative.
    float Ascent() const { return m_ascent; }
    float Descent() const { return m_descent; }
    float LineHeight() const { return m_lineHeight; }

    // Appends the letters in the order of the text, one or more for each character.
    void Shape(std::u32string_view text, std::vector<ShapedGlyph>& glyphs) const;

private:
    friend class Fonts;
    FontFace* FaceFor(char32_t character) const;

    FontFace* m_face = nullptr;  // none: no text can be drawn
    float m_ascent = 0.95f, m_descent = -0.25f, m_lineHeight = 1.2f;
};

// The fonts and text materials that fonts/fonts.json names.
class Fonts {
public:
    // Never null: an unknown name is logged once and gives the first font of the list, as an empty one does.
    static const Font* Find(std::string_view name, bool isBold = false);
    // None when there is no such material; also logged once.
    static const TextMaterial* Material(std::string_view name);

    // All letters drawn so far, as distances to their outlines: 0 is far outside, 0.5 on the outline, 1 deep inside.
    static Texture& GlyphTexture();
    // A place in it that lies deep inside, for lines.
    static const Glyph& Solid();
    // How far the distances reach on either side of an outline, as a part of the letter size.
    static float Reach();

private:
    static std::unique_ptr<Font> Make(std::string_view name, bool isBold);
};

}  // namespace engine
