/*
 * Checks number formatting and the filling of numbered placeholders against tables of input and
 * expected text. Formats are standard codes such as N2 or patterns such as 0.##, and a placeholder
 * can carry such a format or a width.
 */
#include <gtest/gtest.h>

#include "core/utils/text_format.h"

namespace Velmora {
namespace {

TEST(TextFormat, Numbers) {
    // Halves round away from zero, and a result of zero loses its minus sign. The double nearest
    // to 1.005 lies slightly below it, yet 1.01 is expected, so rounding must go by the decimal
    // digits.
    const std::tuple<double, const char*, const char*> cases[] = {
        {1234567, "N0", "1,234,567"},
        {999.6, "N0", "1,000"},
        {-0.4, "N0", "0"},
        {2.5, "N0", "3"},
        {-2.5, "N0", "-3"},
        {1.005, "N2", "1.01"},
        {12, "F0", "12"},
        {1234.5, "F2", "1234.50"},
        {7, "D3", "007"},
        {1e15, "N0", "1,000,000,000,000,000"},
        {5, "00", "05"},
        {123, "00", "123"},
        {1.5, "0.00", "1.50"},
        {1.5, "0.##", "1.5"},
        {4, "0.", "4"},
        {3, "+#;-#;0", "+3"},
        {-3, "+#;-#;0", "-3"},
        {0, "+#;-#;0", "0"},
        {0, "#", ""},
        {1234, "#,##0", "1,234"},
        {-7, "0 pt", "-7 pt"},
        {1.5, "", "1.5"},
        {0.1, "", "0.1"},
        {3, "", "3"},
    };
    for (const auto& [value, format, expected] : cases) EXPECT_EQ(FormatNumber(value, format), expected) << format;
    // The group separator comes first, then the decimal one.
    EXPECT_EQ(FormatNumber(1234.5, "N1", {".", ","}), "1.234,5");
}

TEST(TextFormat, Texts) {
    const std::vector<engine::JsonValue> values = {3, "Zoé", 1.5, true};
    // Widths count letters, not bytes: Zoé has four bytes but gets two spaces to fill five places.
    const std::pair<const char*, const char*> cases[] = {{"{1} has {0}", "Zoé has 3"},
                                                         {"{0:00}:{2:0.0}", "03:1.5"},
                                                         {"{{0}} {0}", "{0} 3"},
                                                         {"[{1,5}][{1,-5}]", "[  Zoé][Zoé  ]"},
                                                         {"{3}", "True"},
                                                         {"Level {LEVEL}", "Level {LEVEL}"},
                                                         {"", ""}};
    for (const auto& [text, expected] : cases) EXPECT_EQ(FormatText(text, values), expected);
    // The four values have the indices 0 to 3, so 4 is already too many.
    for (const char* text : {"{4}", "{", "}", "{0", "{name}", "{}", "{0,x}", "{-1}"}) {
        EXPECT_THROW(FormatText(text, values), engine::DataError) << text;
    }
}

}  // namespace
}  // namespace Velmora
