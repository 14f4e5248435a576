/*
 * Turns bounds and yes/no results into short texts for the diagnostic log. The range overloads
 * differ only in their extreme values and formatter and share RangeText; the others pick a word
 * and leave the colour to Polarized. Nothing is stored, so calls may come in any order.
 */
#pragma once

#include <limits>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "core/utils/date_time.h"
#include "engine/base/math.h"

namespace Velmora {

// The words with which prerequisites tell why they are met or not, in colour for those who can show it.
class PrerequisiteLoggingUtils {
public:
    static std::string GetRangeString(int min, int max) {
        // The extremes of the type stand for "no bound on this side", so a caller leaves a side
        // open by passing them.
        return RangeText(min, max, std::numeric_limits<int>::min(), std::numeric_limits<int>::max(),
                         [](int value) { return fmt::to_string(value); });
    }
    static std::string GetRangeString(DateTime min, DateTime max) {
        return RangeText(min, max, DateTime::k_min, DateTime::k_max,
                         [](const DateTime& value) { return value.ToText(); });
    }
    static std::string GetRangeString(TimeSpan min, TimeSpan max) {
        return RangeText(min, max, TimeSpan::min(), TimeSpan::max(),
                         [](TimeSpan value) { return FormatTimeSpan(value); });
    }
    static std::string GetPassFailString(bool pass, bool richText) {
        return Polarized(pass ? "PASS" : "FAIL", pass, richText);
    }
    static std::string GetEnabledDisabledString(bool enabled, bool richText) {
        return Polarized(enabled ? "ENABLED" : "DISABLED", enabled, richText);
    }
    // positive: which of the two is the good one.
    static std::string GetPolarizedBoolString(bool value, bool positive, bool richText) {
        // Colour follows agreement, not truth: value false with positive false gives FALSE in the
        // good colour.
        return Polarized(value ? "TRUE" : "FALSE", value == positive, richText);
    }

private:
    static std::string Polarized(std::string_view text, bool positive, bool richText) {
        if (!richText) return std::string(text);
        return fmt::format("<color=#{}>{}</color>", positive ? "336633FF" : "663333FF", text);
    }
    template <class T, class Format>
    static std::string RangeText(const T& min, const T& max, const T& lowest, const T& highest, Format format) {
        // Open sides are tested before equality. For ints, 3 and 3 give "3 exactly", 3 and 7
        // "between 3 and 7", 3 and the int maximum "3 or higher", and both extremes "unlimited".
        if (min == lowest) return max == highest ? "unlimited" : fmt::format("{} or lower", format(max));
        if (max == highest) return fmt::format("{} or higher", format(min));
        return min == max ? fmt::format("{} exactly", format(min))
                          : fmt::format("between {} and {}", format(min), format(max));
    }
};

}  // namespace Velmora
