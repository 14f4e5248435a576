/*
 * Turns marked-up text into lines, a table of character places and four coloured vertices for each
 * visible letter. The work has two cached stages: shaping, which depends on text and style, and
 * placing, which also depends on the box. Setters only mark stages as outdated, and the getters
 * redo what they need. Shaped letters are measured for a letter size of 1, so trying another size
 * only breaks the lines again. Rows hold ranges of letters, and each letter names the character
 * and the span it came from.
 */
#include "engine/graphics/text_layout.h"

#include <algorithm>

#include "engine/graphics/text_markup.h"

namespace engine {

namespace {

// Around the base line: a picture reaches from 0.25 below it to 0.9 above.
constexpr float k_spriteHeight = 1.15f, k_spriteBottom = -0.25f;  // of inline pictures, as parts of the letter size
constexpr float k_underlineTop = -0.09f, k_underlineHeight = 0.065f;

// The zero-width space 0x200B lets a line break without a visible gap. The no-break space isn't
// listed, so it holds its neighbours together.
bool IsSpace(char32_t character) {
    return character == ' ' || character == '\t' || character == '\n' || character == 0x3000 || character == 0x200B;
}

// Chinese and Japanese texts break between any two signs.
bool IsIdeograph(char32_t character) {
    // Hangul syllables, from 0xAC00 on, lie outside both ranges, so Korean text breaks at its
    // spaces.
    return (character >= 0x3040 && character <= 0x9FFF) || (character >= 0xF900 && character <= 0xFAFF);
}

// ... but a closing sign never begins a line.
bool ClosesLine(char32_t character) {
    constexpr std::u32string_view k_signs = U"、。，．！？）」』】〉》：；ー";
    return k_signs.find(character) != std::u32string_view::npos;
}

}  // namespace

void TextLayout::SetText(std::string_view text) {
    if (m_text == text) return;
    m_text = text;
    m_isShaped = m_isPlaced = false;
}

void TextLayout::SetStyle(const TextStyle& style) {
    if (m_style == style) return;
    m_style = style;
    // The letter spacing is already part of the shaped advances, so a new style needs new shaping
    // as well.
    m_isShaped = m_isPlaced = false;
}

void TextLayout::SetBox(const Rect& box) {
    if (m_box == box) return;
    m_box = box;
    // Shaped letters don't know the box and stay valid.
    m_isPlaced = false;
}

void TextLayout::Rebuild() {
    // Also throws away what callers changed in the vertices, and raises the event even if nothing
    // else is new.
    m_isPlaced = false;
    Update();
}

Vec2 TextLayout::PreferredSize(float widest) {
    Shape();
    // Lines are broken in units of the letter size: 200 at size 20 leaves room for 10. The rows go
    // into m_triedRows, so those already placed stay as they are.
    BreakLines(widest / m_style.size, m_triedRows);
    return Measure(m_triedRows) * m_style.size;
}

float TextLayout::RenderedWidth() {
    Update();
    return Measure(m_rows).x * m_size;
}

float TextLayout::RenderedHeight() {
    Update();
    return Measure(m_rows).y * m_size;
}

Rect TextLayout::Bounds() {
    Update();
    std::optional<Rect> bounds;
    for (const TextCharacter& character : m_table) {
        if (!character.IsDrawn()) continue;
        const Rect place = Rect::FromCorners(character.bottomLeft, character.topRight);
        bounds = bounds ? bounds->United(place) : place;
    }
    // Without a drawn character, an empty rectangle at the middle of the box.
    return bounds.value_or(Rect{m_box.Center().x, m_box.Center().y, 0, 0});
}

float TextLayout::FittedSize() {
    Update();
    return m_size;
}

const std::vector<TextCharacter>& TextLayout::Characters() {
    Update();
    return m_table;
}
const std::vector<TextLine>& TextLayout::Lines() {
    Update();
    return m_lines;
}
const std::vector<TextLink>& TextLayout::Links() {
    Shape();
    return m_links;
}
// The caller may change them in place; the changes last until the text is placed again.
std::vector<TextVertex>& TextLayout::Vertices() {
    Update();
    return m_vertices;
}

void TextLayout::Update() {
    if (m_isPlaced) return;
    Shape();
    m_size = FindSize();
    BreakLines(m_box.width / m_size, m_rows);
    // Reset first, since CutToBox returns early when everything fits and an old index would put
    // dots into the new text.
    m_ellipsis = -1;
    if (m_style.hasEllipsis) CutToBox(m_size);
    Place(m_size);
    // Set before the event, so that a listener that asks for lines or vertices doesn't start
    // another update.
    m_isPlaced = true;
    m_rebuiltEvent.Raise();
}

void TextLayout::Shape() {
    if (m_isShaped) return;
    m_characters.clear();
    m_spans.clear();
    m_links.clear();
    m_letters.clear();
    MarkupReader(*this).Read(m_text);
    // A span ends where the next one begins, the last one with the text.
    for (std::size_t i = 0; i < m_spans.size(); ++i) {
        ShapeSpan(
            i, i + 1 < m_spans.size() ? static_cast<std::size_t>(m_spans[i + 1].firstCharacter) : m_characters.size());
    }
    m_isShaped = true;
}

void TextLayout::ShapeSpan(std::size_t index, std::size_t end) {
    Span& span = m_spans[index];
    // Found even for a span without characters, because CloseRow measures a line by its span's
    // face.
    span.face = Fonts::Find(span.font, span.isBold);
    const int number = static_cast<int>(index);
    // Shared by all layouts to keep its memory, so shaping must stay on one thread.
    static std::vector<ShapedGlyph> glyphs;
    for (std::size_t first = static_cast<std::size_t>(span.firstCharacter), next = 0; first < end; first = next) {
        // A line break becomes a letter of its own without width, which BreakLines looks for.
        if (m_characters[first] == '\n') {
            m_letters.push_back({static_cast<int>(first), number, nullptr, {}, 0});
            next = first + 1;
            continue;
        }
        if (span.sprite) {
            // The height is fixed and the width follows the picture's proportions: one twice as
            // wide as high takes 2.3 at scale 1. The lower limit avoids dividing by a height of 0.
            const float width =
                k_spriteHeight * span.scale * span.sprite->size.x / std::max(span.sprite->size.y, 1e-6f);
            m_letters.push_back({static_cast<int>(first), number, nullptr, {}, width + m_style.letterSpacing});
            next = first + 1;
            continue;
        }
        // Without a further line break, find gives npos and the run goes on to the span's end.
        next = std::min(m_characters.find(U'\n', first), end);
        glyphs.clear();
        span.face->Shape(std::u32string_view(m_characters).substr(first, next - first), glyphs);
        for (const ShapedGlyph& glyph : glyphs) {
            Letter letter{static_cast<int>(first + glyph.character), number, glyph.glyph, glyph.offset * span.scale,
                          glyph.advance * span.scale};
            // Centres the glyph in its cell: an advance of 0.4 in a cell of 0.6 moves it by 0.1.
            // The letter spacing comes after this, so it doesn't shift the glyph.
            if (span.monospace > 0) {
                letter.offset.x += (span.monospace * span.scale - letter.advance) / 2;
                letter.advance = span.monospace * span.scale;
            }
            letter.advance += m_style.letterSpacing * span.scale;
            m_letters.push_back(letter);
        }
    }
}

char32_t TextLayout::CharacterOf(int letter) const {
    return m_characters[static_cast<std::size_t>(m_letters[static_cast<std::size_t>(letter)].character)];
}

bool TextLayout::IsBlank(const Letter& letter) const {
    const Span& span = m_spans[static_cast<std::size_t>(letter.span)];
    if (span.scale <= 0) return true;
    return !span.sprite && (!letter.glyph || letter.glyph->place.width <= 0);
}

// Greedy: a line takes every word that fits. A single word that is too wide keeps its line and sticks out.
void TextLayout::BreakLines(float widest, std::vector<Row>& rows) const {
    rows.clear();
    // A width of 0 or less means that there is no limit.
    const bool wraps = m_style.wraps && widest > 0;
    const int count = static_cast<int>(m_letters.size());
    int first = 0, lastBreak = 0;
    float width = 0;
    for (int i = 0; i < count; ++i) {
        const char32_t character = CharacterOf(i);
        if (character == '\n') {
            CloseRow(first, i + 1, true, rows);
            first = lastBreak = i + 1;
            width = 0;
            continue;
        }
        width += m_letters[static_cast<std::size_t>(i)].advance;
        // Blanks may hang over the edge and never cause a break. Without a break after `first` the
        // row would close empty and the loop would never get on. The small tolerance keeps
        // rounding from breaking a line that just fits.
        if (wraps && lastBreak > first && width > widest * 1.0001f && !IsSpace(character)) {
            CloseRow(first, lastBreak, false, rows);
            first = lastBreak;
            width = 0;
            // Letters after the break are measured again for the new line. With advances of 1 and
            // room for 4, "ab cd" overflows at d, closes after the blank and goes on at c.
            i = first - 1;
            continue;
        }
        // The end counts as a blank. A hyphen stays on its line, and no break falls between an
        // ideograph and a closing sign.
        const char32_t next = i + 1 < count ? CharacterOf(i + 1) : U' ';
        const bool isBetweenIdeographs = (IsIdeograph(character) || IsIdeograph(next)) && !ClosesLine(next);
        if (IsSpace(character) || character == '-' || isBetweenIdeographs) lastBreak = i + 1;
    }
    // Always adds a row, even without letters or after a final line break; Measure and Place rely
    // on there being one.
    CloseRow(first, count, true, rows);
}

void TextLayout::CloseRow(int firstLetter, int endLetter, bool endsParagraph, std::vector<Row>& rows) const {
    Row row{firstLetter, endLetter, 0, 0, 0, 0, endsParagraph};
    float width = 0;
    int measured = -1;
    // Neighbouring letters mostly share a span, so it is measured only when it changes. The
    // tallest span decides for the whole row; descents are negative, so the lowest is their
    // minimum.
    const auto measure = [&](int index) {
        if (index == measured) return;
        measured = index;
        const Span& span = m_spans[static_cast<std::size_t>(index)];
        row.ascent = std::max(row.ascent, span.face->Ascent() * span.scale);
        row.descent = std::min(row.descent, span.face->Descent() * span.scale);
        row.height = std::max(row.height, span.face->LineHeight() * span.scale * m_style.lineSpacing);
    };
    for (int i = firstLetter; i < endLetter; ++i) {
        const Letter& letter = m_letters[static_cast<std::size_t>(i)];
        measure(letter.span);
        width += letter.advance;
        // The width stops at the last visible letter, so blanks at the end don't disturb alignment
        // or fitting.
        if (!IsBlank(letter)) row.width = width;
    }
    // A line without anything is as high as what surrounds it.
    if (firstLetter == endLetter) measure(m_letters.empty() ? 0 : m_letters.back().span);
    rows.push_back(row);
}

Vec2 TextLayout::Measure(const std::vector<Row>& rows) const {
    // From the top of the first row to the bottom of the last, with the other rows' heights
    // between. Three rows with ascent 0.9, descent -0.2 and height 1.2 need 1.1 + 2 * 1.2 = 3.5.
    Vec2 size{0, rows.front().ascent - rows.back().descent};
    for (std::size_t i = 0; i < rows.size(); ++i) {
        size.x = std::max(size.x, rows[i].width);
        if (i > 0) size.y += rows[i].height;
    }
    return size;
}

bool TextLayout::Fits(float size) {
    BreakLines(m_box.width / size, m_triedRows);
    const Vec2 needed = Measure(m_triedRows) * size;
    return needed.x <= m_box.width * 1.001f && needed.y <= m_box.height * 1.001f;
}

float TextLayout::FindSize() {
    // Never 0, because the box is divided by it.
    const float largest = std::max(m_style.size, 0.01f);
    if (m_style.smallestSize <= 0 || m_style.smallestSize >= largest || m_box.width <= 0 || Fits(largest))
        return largest;
    float fitting = m_style.smallestSize, tooLarge = largest;
    // Halves the range until it is at most 0.25 wide: 20 to 40 takes seven tries. The result is a
    // size that was seen to fit, or the smallest one, which is returned without a test.
    while (tooLarge - fitting > 0.25f) {
        const float middle = (fitting + tooLarge) / 2;
        (Fits(middle) ? fitting : tooLarge) = middle;
    }
    return fitting;
}

void TextLayout::CutToBox(float size) {
    if (m_box.width <= 0 || m_letters.empty()) return;
    std::size_t fitting = m_rows.size();
    const auto heightOf = [&](std::size_t rows) {
        return Measure({m_rows.begin(), m_rows.begin() + static_cast<std::ptrdiff_t>(rows)}).y * size;
    };
    while (fitting > 1 && heightOf(fitting) > m_box.height * 1.001f) --fitting;
    const bool isTooWide = m_rows[fitting - 1].width * size > m_box.width * 1.001f;
    if (fitting == m_rows.size() && !isTooWide) return;
    m_rows.resize(fitting);
    Row& row = m_rows.back();

    static std::vector<ShapedGlyph> dots;
    dots.clear();
    // The row has a letter here: only the text's last row can be empty, and with its width of 0
    // the return above has caught it.
    const Span& span = m_spans[static_cast<std::size_t>(m_letters[static_cast<std::size_t>(row.firstLetter)].span)];
    span.face->Shape(U"…", dots);
    if (dots.empty()) return;
    m_dots = {0, 0, dots.front().glyph, dots.front().offset * span.scale, dots.front().advance * span.scale};

    // The dots take the place of the first letter that has to go, close to the last one that stays.
    int last = std::min(row.endLetter, static_cast<int>(m_letters.size()) - 1);
    float before = 0;
    for (int i = row.firstLetter; i < last; ++i) before += m_letters[static_cast<std::size_t>(i)].advance;
    // With room for 10, letters and dots of advance 1 leave nine letters. Blanks before the dots
    // go too. The loop ends at the row's first letter, so the dots appear even if they are too
    // wide.
    while (last > row.firstLetter &&
           ((before + m_dots.advance) * size > m_box.width || IsBlank(m_letters[static_cast<std::size_t>(last - 1)]))) {
        before -= m_letters[static_cast<std::size_t>(--last)].advance;
    }
    m_ellipsis = last;
    // The dots stand in the table for the letter they replace and take its span. m_letters stays
    // unchanged, so the next placing can start from it without shaping.
    m_dots.character = m_letters[static_cast<std::size_t>(last)].character;
    m_dots.span = m_letters[static_cast<std::size_t>(last)].span;
    row.endLetter = last + 1;
    row.width = before + m_dots.advance;
    // Keeps justified text from stretching the cut row.
    row.endsParagraph = true;
}

void TextLayout::Place(float size) {
    // One entry for each character, including those that no letter refers to.
    m_table.assign(m_characters.size(), {});
    for (std::size_t i = 0; i < m_characters.size(); ++i) m_table[i].character = m_characters[i];
    m_lines.clear();
    m_vertices.clear();
    m_quads.clear();
    m_underlines.clear();

    const float height = Measure(m_rows).y * size;
    float top = m_box.Max().y;
    if (m_style.vertical == VerticalAlign::Middle) top = m_box.Center().y + height / 2;
    if (m_style.vertical == VerticalAlign::Bottom) top = m_box.y + height;
    // y points upwards. With 3.5 at size 20 in the middle of a box from 0 to 100, the text reaches
    // from 85 to 15; an ascent of 0.9 puts the first base line at 67, and a row height of 1.2 the
    // next at 43.
    float baseLine = top - m_rows.front().ascent * size;
    for (std::size_t i = 0; i < m_rows.size(); ++i) {
        if (i > 0) baseLine -= m_rows[i].height * size;
        PlaceRow(m_rows[i], static_cast<int>(i), size, baseLine);
    }
}

void TextLayout::PlaceRow(const Row& row, int line, float size, float baseLine) {
    // Negative for a row that sticks out; a centred one then does so on both sides.
    const float room = m_box.width - row.width * size;
    Vec2 pen{m_box.x, baseLine};
    if (m_style.horizontal == HorizontalAlign::Center) pen.x += room / 2;
    if (m_style.horizontal == HorizontalAlign::Right) pen.x += room;

    const auto isGap = [this](int letter) { return CharacterOf(letter) == ' '; };
    float stretch = 0;
    if (m_style.horizontal == HorizontalAlign::Justified && !row.endsParagraph && room > 0) {
        // Blanks at the end don't count as gaps. Room of 12 over three gaps widens each by 4.
        int last = row.endLetter, gaps = 0;
        while (last > row.firstLetter && isGap(last - 1)) --last;
        for (int i = row.firstLetter; i < last; ++i) gaps += isGap(i);
        if (gaps > 0) stretch = room / static_cast<float>(gaps);
    }

    const auto characterAt = [this](int letter) {
        // The end of the last row lies behind the last letter and stands for the end of the text.
        return letter < static_cast<int>(m_letters.size()) ? m_letters[static_cast<std::size_t>(letter)].character
                                                           : static_cast<int>(m_characters.size());
    };
    std::size_t underlines = m_underlines.size();
    const int first = characterAt(row.firstLetter);
    m_lines.push_back({first, characterAt(row.endLetter) - first, baseLine, row.width * size});
    for (int i = row.firstLetter; i < row.endLetter; ++i) {
        const Letter& letter = i == m_ellipsis ? m_dots : m_letters[static_cast<std::size_t>(i)];
        PlaceLetter(letter, line, size, pen, row);
        pen.x += letter.advance * size + (stretch > 0 && isGap(i) ? stretch : 0);
        if (!IsBlank(letter)) underlines = m_underlines.size();
    }
    m_underlines.resize(underlines);  // none under blanks at the end
}

void TextLayout::PlaceLetter(const Letter& letter, int line, float size, Vec2 pen, const Row& row) {
    const Span& span = m_spans[static_cast<std::size_t>(letter.span)];
    const float letterSize = size * span.scale;
    TextCharacter& entry = m_table[static_cast<std::size_t>(letter.character)];
    // Read before the entry changes. A character can have several glyphs; the first visible one
    // sets its place and first vertex, and the others only add quads.
    const bool isFurtherPart = entry.IsDrawn();
    entry.line = line;
    entry.size = letterSize;
    entry.baseLine = pen.y;
    entry.ascender = pen.y + row.ascent * size;

    if (IsBlank(letter)) {
        // A blank gets a place too, as wide as its advance and as high as the row's ascent and
        // descent.
        entry.bottomLeft = {pen.x, pen.y + row.descent * size};
        entry.topRight = {pen.x + letter.advance * size, entry.ascender};
    } else {
        // The picture of a letter reaches out beyond its outline; the table tells the letter's own place.
        Rect place{pen.x, pen.y + k_spriteBottom * letterSize, letter.advance * size, k_spriteHeight * letterSize};
        float margin = 0;
        if (letter.glyph) {
            const Rect& glyph = letter.glyph->place;
            place = {pen.x + letter.offset.x * size + glyph.x * letterSize,
                     pen.y + letter.offset.y * size + glyph.y * letterSize, glyph.width * letterSize,
                     glyph.height * letterSize};
            margin = Fonts::Reach() * letterSize;
        }
        if (!isFurtherPart) {
            entry.bottomLeft = place.Min() + Vec2{margin, margin};
            entry.topRight = place.Max() - Vec2{margin, margin};
            // Taken before AddQuad appends this letter's four vertices.
            entry.firstVertex = static_cast<int>(m_vertices.size());
        }
        AddQuad(letter, place, letterSize);
    }
    if (span.isUnderlined && !m_vertices.empty()) {
        // Refers to the first vertex of the latest quad. Under a blank that is an earlier
        // letter's, so blanks before the first quad get no line.
        m_underlines.push_back({{pen.x, pen.y + (k_underlineTop - k_underlineHeight) * letterSize,
                                 letter.advance * size, k_underlineHeight * letterSize},
                                static_cast<int>(m_vertices.size()) - 4});
    }
}

void TextLayout::AddQuad(const Letter& letter, const Rect& place, float size) {
    const Span& span = m_spans[static_cast<std::size_t>(letter.span)];
    // Quads and vertices grow together: quad n owns the vertices 4n to 4n + 3, in the same corner
    // order as the gradient's shades below.
    m_quads.push_back({letter.glyph, letter.span, size});
    const Vec2 high = place.Max();
    const Vec2 corners[] = {place.Min(), {place.x, high.y}, high, {high.x, place.y}};
    // Inline pictures keep their own colours.
    Color color = letter.glyph ? m_style.color : Color{1, 1, 1, m_style.color.a};
    // The span's colour replaces the style's, but the opacities multiply: 0.5 in a text of 0.5
    // gives 0.25.
    if (letter.glyph && span.color) color = span.color->WithAlpha(span.color->a * m_style.color.a);
    if (letter.glyph) color = color * (span.material ? span.material->color : m_style.material.color);
    const bool hasGradient = letter.glyph && m_style.gradient;
    const TextGradient plain, &gradient = hasGradient ? *m_style.gradient : plain;
    const Color shades[] = {gradient.bottomLeft, gradient.topLeft, gradient.topRight, gradient.bottomRight};
    for (std::size_t i = 0; i < 4; ++i) m_vertices.push_back({corners[i], color * shades[i]});
}

}  // namespace engine
