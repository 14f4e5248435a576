/*
 * Builds label markup as plain strings and fills in named placeholders. ApplyFormatToString nests
 * the wrappers, with bold innermost, then colour, then size, and puts the line break behind the
 * last closing tag.
 */
#include "ui/text/text_formatting.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

namespace Velmora {

std::string LocalisationTextFormattingUtils::GetBoldMarkupText(std::string_view contents) {
    return fmt::format("<b>{}</b>", contents);
}

std::string LocalisationTextFormattingUtils::GetColourMarkupText(std::string_view contents,
                                                                 const engine::Color& colour) {
    // Clamped first, so that a channel fits two hex digits: 0.5 gives 127.5, which is rounded to
    // 128 and written as 80, while 1.5 gives FF.
    const auto byte = [](float channel) {
        return static_cast<int>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255));
    };
    return fmt::format("<color=#{:02X}{:02X}{:02X}>{}</color>", byte(colour.r), byte(colour.g), byte(colour.b),
                       contents);
}

std::string LocalisationTextFormattingUtils::GetSizedTextMarkup(std::string_view contents, float percent) {
    // This format ignores the locale, so 87.5 is written with a point in every language.
    return fmt::format("<size={}%>{}</size>", percent, contents);
}

std::string LocalisationTextFormattingUtils::GetFontMarkupText(std::string_view contents, std::string_view font,
                                                               std::string_view material) {
    return fmt::format("<font=\"{}\" material=\"{}\">{}</font>", font, material, contents);
}

std::string LocalisationTextFormattingUtils::GetMonospacedMarkupText(std::string_view contents, float emWidth) {
    return fmt::format("<mspace={}em>{}</mspace>", emWidth, contents);
}

std::string LocalisationTextFormattingUtils::ApplyFormatToString(std::string_view contents,
                                                                 const FormattedSegment& segment) {
    std::string text = segment.bold ? GetBoldMarkupText(contents) : std::string(contents);
    text = GetSizedTextMarkup(GetColourMarkupText(text, segment.textColor), segment.size);
    if (segment.endWithNewLine) text += '\n';
    return text;
}

std::string LocalisationTextFormattingUtils::InsertTextWithNamedParameter(std::string text, std::string_view name,
                                                                          std::string_view value) {
    // Doubled braces stand for literal ones in a format string: the name "gold" gives "{gold}".
    const std::string placeholder = fmt::format("{{{}}}", name);
    // The search goes on behind the inserted value, so a value that holds the placeholder itself
    // isn't filled in again and the loop ends. With "10" for n, "{n}/{n}" becomes "10/{n}" and
    // then "10/10".
    for (std::size_t at = text.find(placeholder); at != std::string::npos;
         at = text.find(placeholder, at + value.size())) {
        text.replace(at, placeholder.size(), value);
    }
    return text;
}

}  // namespace Velmora
