#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/graphics/font.h"
#include "engine/graphics/sprite.h"

namespace engine {

enum class HorizontalAlign { Left, Center, Right, Justified };
DESCRIBE_ENUM(HorizontalAlign, Left, Center, Right, Justified)
enum class VerticalAlign { Top, Middle, Bottom };
DESCRIBE_ENUM(VerticalAlign, Top, Middle, Bottom)

// Four colours that every letter is painted with, from corner to corner.
struct TextGradient {
    Color topLeft, topRight, bottomLeft, bottomRight;
    bool operator==(const TextGradient&) const = default;
    DESCRIBE(TextGradient, (), topLeft, topRight, bottomLeft, bottomRight)
};

struct TextStyle {
    std::string font;  // a name from fonts.json; empty: the default
    bool isBold = false;
    float size = 36;
    Color color;
    std::optional<TextGradient> gradient;
    TextMaterial material;

    HorizontalAlign horizontal = HorizontalAlign::Center;
    VerticalAlign vertical = VerticalAlign::Middle;
    float lineSpacing = 1;    // multiplies the font's line height
    float letterSpacing = 0;  // added behind every letter, as a part of the size
    bool wraps = true;
    bool hasMarkup = true;

    // The text takes the largest size up to `size` at which it fits its box, but none below this. 0: always `size`.
    float smallestSize = 0;
    // Ends a text that still doesn't fit with "…".
    bool hasEllipsis = false;

    bool operator==(const TextStyle&) const = default;
    DESCRIBE(TextStyle, (), font, isBold, size, color, gradient, material, horizontal, vertical, lineSpacing,
             letterSpacing, wraps, hasMarkup, smallestSize, hasEllipsis)
};

// One character of the text as it is read, without markup. Places are in the space of the box.
struct TextCharacter {
    char32_t character = 0;
    int line = 0;
    float size = 0;  // of its letters
    float baseLine = 0;
    float ascender = 0;         // the height of the line's top
    Vec2 bottomLeft, topRight;  // of what is drawn; of the gap for blanks
    int firstVertex = -1;       // of its four; -1 for what isn't drawn: blanks, and what an ellipsis cut off
    bool IsDrawn() const { return firstVertex >= 0; }
};

// A part of the text marked with <link="ID">.
struct TextLink {
    std::string id;
    int firstCharacter;
    int length;
};

struct TextLine {
    int firstCharacter;
    int length;
    float baseLine;
    float width;
};

struct TextVertex {
    Vec2 position;
    Color color;  // its opacity is that of the whole letter, outline and shadow included
};

// A text set in a box: its markup read, its lines broken, every letter in its place. Made again only when something
// changes. Markup: <b> <u> <color=#F2B843> <size=120%> <font="heading" material="outlined"> <mspace=0.6em> <link="id">
// <noparse>, each ended by </name>, and <sprite="icons/coin"> and <br>. Unknown tags are shown as they stand.
class TextLayout {
public:
    void SetText(std::string_view text);
    const std::string& Text() const { return m_text; }
    void SetStyle(const TextStyle& style);
    const TextStyle& Style() const { return m_style; }
    // The box around the object's position. Its width wraps the lines.
    void SetBox(const Rect& box);
    const Rect& Box() const { return m_box; }

    // The size that the text would take at the style's size, in lines no wider than this.
    Vec2 PreferredSize(float widest = 1e9f);
    // Of the widest line as it is set.
    float RenderedWidth();
    float RenderedHeight();
    // Around the drawn letters.
    Rect Bounds();
    // The size that was chosen to fit the box.
    float FittedSize();

    const std::vector<TextCharacter>& Characters();
    const std::vector<TextLine>& Lines();
    const std::vector<TextLink>& Links();

    // Four corners for each drawn character, in the order of the text: bottom left, top left, top right, bottom right.
    // Move and colour them freely; the text is drawn so until it is set again.
    std::vector<TextVertex>& Vertices();
    // Puts all letters back where they belong.
    void Rebuild();
    // Raised whenever the vertices were made anew.
    Event<>& RebuiltEvent() { return m_rebuiltEvent; }

private:
    friend class Renderer;
    class MarkupReader;

    // What the markup says about a stretch of characters.
    struct Span {
        int firstCharacter = 0;
        std::string font;
        bool isBold = false;
        const Font* face = nullptr;              // what these two come to, once shaped
        const TextMaterial* material = nullptr;  // none: the style's own
        std::optional<Color> color;
        float scale = 1;      // of the text's size
        float monospace = 0;  // the width of every letter; 0: its own
        bool isUnderlined = false;
        SpriteRef sprite;  // an inline picture
    };
    // A letter ready to be placed; lengths are parts of the text's size.
    struct Letter {
        int character;
        int span;
        const Glyph* glyph;  // none for line ends and inline pictures
        Vec2 offset;
        float advance;
    };
    struct Row {
        int firstLetter, endLetter;
        float width;  // without blanks at the end
        float ascent, descent;
        float height;  // down from the row above
        bool endsParagraph;
    };
    // What four vertices show.
    struct Quad {
        const Glyph* glyph;  // none for inline pictures
        int span;
        float size;
    };
    // A piece of line below one letter, in that letter's colour.
    struct Underline {
        Rect rect;
        int vertex;
    };

    void Update();
    void Shape();
    void ShapeSpan(std::size_t span, std::size_t end);
    void BreakLines(float widest, std::vector<Row>& rows) const;
    void CloseRow(int firstLetter, int endLetter, bool endsParagraph, std::vector<Row>& rows) const;
    Vec2 Measure(const std::vector<Row>& rows) const;
    bool Fits(float size);
    float FindSize();
    void CutToBox(float size);
    void Place(float size);
    void PlaceRow(const Row& row, int line, float size, float baseLine);
    void PlaceLetter(const Letter& letter, int line, float size, Vec2 pen, const Row& row);
    void AddQuad(const Letter& letter, const Rect& place, float size);
    char32_t CharacterOf(int letter) const;
    bool IsBlank(const Letter& letter) const;

    std::string m_text;
    TextStyle m_style;
    Rect m_box;
    bool m_isShaped = false, m_isPlaced = false;

    std::u32string m_characters;
    std::vector<Span> m_spans;
    std::vector<TextLink> m_links;
    std::vector<Letter> m_letters;

    float m_size = 0;
    std::vector<Row> m_rows, m_triedRows;
    int m_ellipsis = -1;  // the letter that the dots stand for
    Letter m_dots{};
    std::vector<TextCharacter> m_table;
    std::vector<TextLine> m_lines;
    std::vector<TextVertex> m_vertices;
    std::vector<Quad> m_quads;
    std::vector<Underline> m_underlines;
    Event<> m_rebuiltEvent;
};

}  // namespace engine
