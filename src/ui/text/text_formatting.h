#pragma once

#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "engine/base/math.h"

namespace Velmora {

// A piece of a text with a look of its own, as designers set it up on a screen.
struct FormattedSegment {
    std::string key;
    std::string text;
    bool bold = false;
    float size = 100;  // percent of the text around it
    engine::Color textColor;
    bool endWithNewLine = false;
    DESCRIBE(FormattedSegment, (), key, text, bold, size, textColor, endWithNewLine)
};

// Wraps texts in the markup that labels understand; see engine::TextLayout.
class LocalisationTextFormattingUtils {
public:
    static std::string GetBoldMarkupText(std::string_view contents);
    // The opacity is not written.
    static std::string GetColourMarkupText(std::string_view contents, const engine::Color& colour);
    static std::string GetSizedTextMarkup(std::string_view contents, float percent);
    static std::string GetFontMarkupText(std::string_view contents, std::string_view font, std::string_view material);
    // Every letter gets the same room, so that a running number doesn't shake.
    static std::string GetMonospacedMarkupText(std::string_view contents, float emWidth);
    // The contents with everything that the segment asks for, except its text.
    static std::string ApplyFormatToString(std::string_view contents, const FormattedSegment& segment);
    // Puts the value wherever "{name}" stands.
    static std::string InsertTextWithNamedParameter(std::string text, std::string_view name, std::string_view value);
};

}  // namespace Velmora
