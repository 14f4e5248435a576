#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json_mapping.h"

namespace Velmora {

// How a culture writes numbers.
struct NumberSymbols {
    std::string GroupSeparator = ",";
    std::string DecimalSeparator = ".";

    DESCRIBE(NumberSymbols, (), GroupSeparator, DecimalSeparator)
};

// A number in one of the forms that texts and settings name: "N0" with groups, "F2" without, "D3" with at least three
// digits, or a picture such as "00", "0.##", "#,##0" or "+#;-#;0" for positive, negative and zero. Halves are rounded
// away from zero. Without a form, the shortest text.
std::string FormatNumber(double value, std::string_view format, const NumberSymbols& symbols = {});

// Puts values into a text: "{0} of {1:00}", with a width in "{0,5}" and doubled braces for single ones. Names, as in
// "{LEVEL}", are looked up in values that are objects; one that none has stays, for whoever fills it in later.
// Throws engine::DataError when the text is malformed or names more values than there are.
std::string FormatText(std::string_view text, const std::vector<engine::JsonValue>& values,
                       const NumberSymbols& symbols = {});

}  // namespace Velmora
