/*
 * Checks how a text becomes lines, characters and vertices: which markup is read, where lines
 * break, how texts are aligned, shrunk or cut, and which font supplies a letter. Most tests set
 * style, text and box through Make and then ask the layout for its results, which it works out on
 * the first question and keeps until something changes. Widths are compared with those of other
 * texts or with the type size, so the tests depend little on the exact shapes of the letters.
 */
#include "engine/graphics/text_layout.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

namespace engine {

namespace {

TextLayout Make(std::string_view text, const Rect& box = {0, 0, 1000, 400}, const TextStyle& style = {}) {
    TextLayout layout;
    layout.SetStyle(style);
    layout.SetText(text);
    layout.SetBox(box);
    return layout;
}

std::string Shown(TextLayout& layout) {
    std::string shown;
    // The cast keeps one byte for each character, so this serves for ASCII texts; the Chinese ones
    // below are checked by their lengths instead.
    for (const TextCharacter& character : layout.Characters()) shown += static_cast<char>(character.character);
    return shown;
}

std::vector<std::string> LinesOf(TextLayout& layout) {
    const std::string shown = Shown(layout);
    std::vector<std::string> lines;
    for (const TextLine& line : layout.Lines()) {
        // Lines count in characters, and Shown gives one byte for each, so the same numbers cut
        // the string.
        lines.push_back(
            shown.substr(static_cast<std::size_t>(line.firstCharacter), static_cast<std::size_t>(line.length)));
    }
    return lines;
}

// Laid out in the default box, 1000 wide; a text wider than that would wrap and give the width of
// its longest line.
float WidthOf(std::string_view text) { return Make(text).RenderedWidth(); }

}  // namespace

TEST(TextLayout, MarkupIsReadAndEverythingElseShown) {
    // A tag that is unknown, unfinished, never opened or has a value that can't be read stays in
    // the text as written. Known tags may close in a different order from the one they were opened
    // in.
    const struct {
        const char* text;
        const char* shown;
    } cases[] = {
        {"a <b>bold</b> word", "a bold word"},
        {"<color=#FF0000>red</color> <size=120%>large</size>", "red large"},
        {"5 < 6 > 4", "5 < 6 > 4"},
        {"<unknown>x</unknown>", "<unknown>x</unknown>"},
        {"<color=nonsense>x", "<color=nonsense>x"},
        {"<noparse><b>x</b></noparse><b>y</b>", "<b>x</b>y"},
        {"<b><u>crossed</b> tags</u>", "crossed tags"},
        {"</b>never opened", "</b>never opened"},
        {"one<br>two", "one\ntwo"},
        {"unfinished <b", "unfinished <b"},
    };
    for (const auto& [text, shown] : cases) {
        TextLayout layout = Make(text);
        EXPECT_EQ(Shown(layout), shown) << text;
    }
    TextStyle plain;
    plain.hasMarkup = false;
    TextLayout layout = Make("<b>x</b>", {0, 0, 1000, 400}, plain);
    EXPECT_EQ(Shown(layout), "<b>x</b>");
}

TEST(TextLayout, MarkupChangesTheLetters) {
    EXPECT_NEAR(WidthOf("<size=200%>word</size>"), 2 * WidthOf("word"), 0.1f);
    EXPECT_NEAR(WidthOf("a<size=0>hidden</size>b"), WidthOf("a") + WidthOf("b"), 2);  // but for kerning
    EXPECT_GT(WidthOf("<b>word</b>"), WidthOf("word"));
    EXPECT_NEAR(WidthOf("<mspace=0.6em>11111</mspace>"), WidthOf("<mspace=0.6em>00000</mspace>"), 0.01f);
    // An em is the type size, 36 by default, so five letters take 5 * 21.6 = 108.
    EXPECT_NEAR(WidthOf("<mspace=0.6em>11111</mspace>"), 5 * 0.6f * 36, 0.01f);

    TextStyle style;
    style.color = {1, 1, 1, 0.5f};
    TextLayout layout = Make("a<color=#00FF00>b</color>", {0, 0, 100, 100}, style);
    EXPECT_EQ(layout.Vertices()[0].color, (Color{1, 1, 1, 0.5f}));
    // Vertex 4 is the first of the second letter. The tag gives no opacity, so the 0.5 of the
    // style stays.
    EXPECT_EQ(layout.Vertices()[4].color, (Color{0, 1, 0, 0.5f}));
}

TEST(TextLayout, LettersThatAFontLacksComeFromAnother) {
    // What is in no font is an empty box, narrower than any letter of eastern Asia.
    for (const char* letter : {"猫", "ね", "고"}) EXPECT_NEAR(WidthOf(letter), 36, 4) << letter;
    EXPECT_GT(WidthOf("Кот"), 36);
}

TEST(TextLayout, LinksNameTheirCharacters) {
    TextLayout layout = Make("Hm. <link=\"Teletype\">Well, <link=\"Jitter\">no</link></link>!");
    const auto& links = layout.Links();
    ASSERT_EQ(links.size(), 2u);
    EXPECT_EQ(links[0].id, "Teletype");
    // "Hm. " takes characters 0 to 3; tags don't count. "Well, no" is 8 long, and "no" begins 6
    // after its start, at 10. Links are listed in the order they open, though the inner one closes
    // first.
    EXPECT_EQ(links[0].firstCharacter, 4);
    EXPECT_EQ(links[0].length, 8);
    EXPECT_EQ(links[1].id, "Jitter");
    EXPECT_EQ(links[1].firstCharacter, 10);
    EXPECT_EQ(links[1].length, 2);
}

TEST(TextLayout, LinesBreakWhereTheyMay) {
    const float room = WidthOf("one two");
    TextLayout layout = Make("one two three\n\nfour", {0, 0, room, 400});
    // A line break belongs to the line it ends, so the empty line has a length of one. The first
    // line just fits, as the box is exactly as wide as its words.
    EXPECT_EQ(LinesOf(layout), (std::vector<std::string>{"one two ", "three\n", "\n", "four"}));
    // The blank at the end of a line needs no room, and a word that is too long keeps its line.
    TextLayout narrow = Make("a incomprehensible b", {0, 0, 60, 400});
    EXPECT_EQ(LinesOf(narrow), (std::vector<std::string>{"a ", "incomprehensible ", "b"}));
    TextStyle single;
    single.wraps = false;
    TextLayout unwrapped = Make("one two three", {0, 0, room, 400}, single);
    EXPECT_EQ(unwrapped.Lines().size(), 1u);
    // Chinese breaks anywhere but before a closing sign.
    TextLayout chinese = Make("中文中文。", {0, 0, WidthOf("中文中文") + 1, 400});
    ASSERT_EQ(chinese.Lines().size(), 2u);
    // Four signs fit, but the full stop is the fifth and may not begin a line. It takes the fourth
    // down with it, which leaves three.
    EXPECT_EQ(chinese.Lines()[0].length, 3);
}

TEST(TextLayout, TextsStandWhereTheyAreAligned) {
    const Rect box{-100, -50, 200, 100};
    for (const auto horizontal : {HorizontalAlign::Left, HorizontalAlign::Center, HorizontalAlign::Right}) {
        for (const auto vertical : {VerticalAlign::Top, VerticalAlign::Middle, VerticalAlign::Bottom}) {
            TextStyle style;
            style.horizontal = horizontal;
            style.vertical = vertical;
            TextLayout layout = Make("HH", box, style);
            const Vec2 center = layout.Bounds().Center();
            // The box is centred on zero with y upwards, so the middle of the text tells which of
            // the nine places it took. The numbers follow the order of the enums, Left and Top
            // being 0; a new order there would fail here.
            const int column = center.x < -20  ? 0
                               : center.x < 20 ? 1
                                               : 2,
                      row = center.y > 10    ? 0
                            : center.y > -15 ? 1
                                             : 2;
            EXPECT_EQ(column, static_cast<int>(horizontal));
            EXPECT_EQ(row, static_cast<int>(vertical));
        }
    }
}

TEST(TextLayout, LongTextsShrinkToTheirBoxButNotTooFar) {
    TextStyle style;
    style.size = 60;
    style.smallestSize = 20;
    const char* text = "A sentence that needs to shrink before it fits";
    TextLayout fitted = Make(text, {0, 0, 300, 120}, style);
    // size is the largest allowed and smallestSize the least. This text needs something in
    // between, and the limits below leave one unit for rounding.
    EXPECT_LT(fitted.FittedSize(), 60);
    EXPECT_GT(fitted.FittedSize(), 20);
    EXPECT_LE(fitted.RenderedWidth(), 301);
    EXPECT_LE(fitted.RenderedHeight(), 121);
    EXPECT_EQ(Make("Short", {0, 0, 300, 120}, style).FittedSize(), 60);
    // Even at 20 this doesn't fit; the size stops there and the text may run out of its box.
    EXPECT_EQ(Make(text, {0, 0, 60, 30}, style).FittedSize(), 20);
}

TEST(TextLayout, AnEllipsisEndsWhatDoesNotFit) {
    TextStyle style;
    style.hasEllipsis = true;
    style.wraps = false;
    TextLayout cut = Make("A sentence that is cut", {0, 0, 200, 50}, style);
    EXPECT_LE(cut.RenderedWidth(), 200);
    EXPECT_GT(cut.RenderedWidth(), 150);
    // What is cut off stays in the list of characters and is merely not drawn, so positions in the
    // text remain valid.
    const auto& characters = cut.Characters();
    EXPECT_TRUE(characters[3].IsDrawn());
    EXPECT_FALSE(characters.back().IsDrawn());
    TextLayout whole = Make("Fits", {0, 0, 200, 50}, style);
    EXPECT_TRUE(whole.Characters().back().IsDrawn());
}

TEST(TextLayout, EveryDrawnCharacterHasFourVerticesInOrder) {
    TextLayout layout = Make("a b\nc");
    const auto& characters = layout.Characters();
    // Blanks and line breaks have no vertices and are marked with -1. The numbers go up by four
    // for each letter that is drawn, so b begins at 4 and c at 8.
    const std::vector<int> expected{0, -1, 4, -1, 8};
    for (std::size_t i = 0; i < expected.size(); ++i) EXPECT_EQ(characters[i].firstVertex, expected[i]) << i;
    EXPECT_EQ(characters[4].line, 1);
    ASSERT_EQ(layout.Vertices().size(), 12u);
    const TextVertex* b = &layout.Vertices()[4];
    // The order is lower left, upper left, upper right, lower right.
    EXPECT_EQ(b[0].position.x, b[1].position.x);
    EXPECT_EQ(b[2].position.x, b[3].position.x);
    EXPECT_EQ(b[1].position.y, b[2].position.y);
    EXPECT_LT(b[0].position.x, b[3].position.x);
    EXPECT_LT(b[0].position.y, b[1].position.y);
}

TEST(TextLayout, MovedLettersStayUntilSomethingChanges) {
    TextLayout layout = Make("abc");
    int rebuilt = 0;
    layout.RebuiltEvent().Add(&layout, [&rebuilt] { ++rebuilt; });
    // Asking for the vertices builds the layout for the first time, which is the one rebuild
    // counted below.
    const Vec2 before = layout.Vertices()[0].position;
    layout.Vertices()[0].position = {-5, -5};
    layout.SetText("abc");
    layout.SetBox(layout.Box());
    // A copy, so that the setter must compare values and not just addresses to see that nothing
    // changed.
    layout.SetStyle(TextStyle(layout.Style()));
    EXPECT_EQ(layout.Vertices()[0].position, (Vec2{-5, -5}));
    EXPECT_EQ(rebuilt, 1);
    // Builds again though nothing changed, which puts moved letters back.
    layout.Rebuild();
    EXPECT_EQ(layout.Vertices()[0].position, before);
    EXPECT_EQ(rebuilt, 2);
}

TEST(TextLayout, LettersThatAFontLacksComeFromItsStandIn) {
    TextLayout layout = Make("a\u0416\u20AC");  // a Cyrillic letter and the euro
    for (const TextCharacter& character : layout.Characters()) EXPECT_TRUE(character.IsDrawn());
    // What no font knows has a sign of its own, and leaves its neighbours alone.
    const auto shape = [](std::u32string_view text) {
        std::vector<ShapedGlyph> glyphs;
        Fonts::Find("text")->Shape(text, glyphs);
        return glyphs;
    };
    const auto unknownLetter = shape(U"a\U000F1234b"), sign = shape(U"\uFFFD");
    ASSERT_EQ(unknownLetter.size(), 3u);
    // A letter in no font gets the glyph of U+FFFD, the replacement character. It keeps its own
    // index in the text, 1, so the letters around it still match theirs.
    EXPECT_EQ(unknownLetter[1].glyph, sign[0].glyph);
    EXPECT_EQ(unknownLetter[1].character, 1u);
    LogCapture log;
    TextStyle unknown;
    unknown.font = "no such font";
    // A wrong font name is logged, and the text is still drawn with some other font.
    EXPECT_GT(Make("abc", {0, 0, 100, 100}, unknown).RenderedWidth(), 10);
    EXPECT_TRUE(log.Has("no such font"));
}

}  // namespace engine
