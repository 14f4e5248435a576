/*
 * Strips a fixed set of tags from a text and keeps what stands between them. Openings with a value
 * are cut up to their closing bracket, while plain and closing tags are removed by exact match.
 * Double blanks are thinned last, since a removed tag may leave two side by side. Tag names
 * outside the lists stay in the text.
 */
#include "ui/text/rich_text_remover.h"

#include <array>
#include <string_view>

#include <fmt/format.h>

namespace Velmora::UI {

namespace {

constexpr std::array<std::string_view, 9> k_richText{"b",   "i",       "u",         "s",        "sup",
                                                     "sub", "allcaps", "smallcaps", "uppercase"};
// Tags with a value: <color=#F2B843>.
constexpr std::array<std::string_view, 25> k_richTextDynamic{
    "color",  "align",        "size",         "cspace", "font",   "indent",  "line-height", "line-indent", "link",
    "margin", "margin-left",  "margin-right", "mark",   "mspace", "noparse", "nobr",        "page",        "pos",
    "space",  "sprite index", "sprite name",  "sprite", "style",  "voffset", "width"};

// The search goes on where the part was cut out, so one that follows directly is found too. The
// part must not be empty, or the loop would never end.
void RemoveAll(std::string& text, std::string_view part) {
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at))
        text.erase(at, part.size());
}

// From the opening to the next ">"; one that is never closed is no tag.
void RemoveTags(std::string& text, std::string_view opening) {
    for (std::size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at)) {
        const std::size_t end = text.find('>', at);
        if (end == std::string::npos) return;
        text.erase(at, end + 1 - at);
    }
}

// In one pass: three blanks become two.
void ReplaceDoubleBlanks(std::string& text) {
    for (std::size_t at = text.find("  "); at != std::string::npos; at = text.find("  ", at + 1)) text.erase(at, 1);
}

}  // namespace

std::string RichTextRemover::RemoveRichText(std::string input) {
    for (const std::string_view tag : k_richTextDynamic) {
        // The "=" is part of the opening, so "margin" doesn't match "margin-left" as well.
        RemoveTags(input, fmt::format("<{}=", tag));
        RemoveAll(input, fmt::format("</{}>", tag));
    }
    for (const std::string_view tag : k_richText) {
        RemoveAll(input, fmt::format("<{}>", tag));
        RemoveAll(input, fmt::format("</{}>", tag));
    }
    RemoveTags(input, "<#");
    RemoveAll(input, "</#>");
    ReplaceDoubleBlanks(input);
    return input;
}

}  // namespace Velmora::UI
