/*
 * Turns numbers into text by a form, and fills the placeholders of a text with values. FormatText
 * copies a text and hands what stands between single braces to FormatPlaceholder, which picks a
 * value by number or name and has ValueText write it. Numbers go on to FormatNumber, which deals
 * with N, F and D itself and gives other forms to FormatBySections and FormatPicture. Both ways
 * get their digits from Round. Nothing is kept between calls.
 */
#include "core/utils/text_format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include <fmt/format.h>

namespace Velmora {

namespace {

// Digits in front of the point and behind it.
struct Digits {
    std::string whole;
    std::string fraction;
    bool IsZero() const {
        return whole.find_first_not_of('0') == std::string::npos &&
               fraction.find_first_not_of('0') == std::string::npos;
    }
};

// Drops the sign, which callers take from the value. With two places, 1.005 scales to just under
// 100.5, the small factor lifts it over, std::round makes 101, and 101 / 100 is written as 1.01.
Digits Round(double value, int places) {
    const double scale = std::pow(10.0, places);
    // A little more, since what people take for a half may lie just below it: 1.005.
    const double scaled = std::abs(value) * scale * (1 + 1e-15);
    const std::string text =
        fmt::format("{:.{}f}", scaled < 1e15 ? std::round(scaled) / scale : std::abs(value), places);
    const auto point = text.find('.');
    return {text.substr(0, point), point == std::string::npos ? "" : text.substr(point + 1)};
}

std::string Grouped(const std::string& whole, const std::string& separator) {
    std::string text;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        // Counts from the right: 1234567 gets a separator with 6 and with 3 digits still to come,
        // so it becomes 1,234,567.
        if (i > 0 && (whole.size() - i) % 3 == 0) text += separator;
        text += whole[i];
    }
    return text;
}

std::string Joined(const Digits& digits, bool isGrouped, const NumberSymbols& symbols) {
    const std::string whole = isGrouped ? Grouped(digits.whole, symbols.GroupSeparator) : digits.whole;
    return digits.fraction.empty() ? whole : whole + symbols.DecimalSeparator + digits.fraction;
}

std::string Shortest(double value, const NumberSymbols& symbols) {
    std::string text = fmt::format("{}", value);
    if (const auto point = text.find('.'); point != std::string::npos) text.replace(point, 1, symbols.DecimalSeparator);
    return text;
}

// "0.##" and its like; signs and other letters around the digits stand as they are.
std::string FormatPicture(double value, std::string_view picture, bool showsSign, const NumberSymbols& symbols) {
    const auto first = picture.find_first_of("0#.,");
    if (first == std::string_view::npos) return std::string(picture);
    const auto last = picture.find_last_of("0#.,") + 1;
    const std::string_view pattern = picture.substr(first, last - first);
    // Without a point, npos is cut down to the pattern's length, and all of it counts as the whole
    // part.
    const auto point = std::min(pattern.find('.'), pattern.size());
    const std::string_view whole = pattern.substr(0, point);
    const std::string_view fraction = point < pattern.size() ? pattern.substr(point + 1) : std::string_view();

    Digits digits = Round(value, static_cast<int>(fraction.size()));
    // A value that rounds to nothing loses its sign: -0.001 in "0.##" becomes 0.
    const bool isNegative = value < 0 && !digits.IsZero();
    const auto needed = static_cast<std::size_t>(std::ranges::count(whole, '0'));
    // A lone zero counts as no digit, so 0.5 is .5 in "#.##". The pattern's zeros then fill up
    // from the left: 0.5 in "0.##", and 07 for 7 in "00".
    if (digits.whole == "0") digits.whole.clear();
    if (digits.whole.size() < needed) digits.whole.insert(0, needed - digits.whole.size(), '0');
    const auto lastZero = fraction.rfind('0');
    // Places up to the fraction's last 0 stay even when they hold zeros: 2 in "0.0#" is rounded to
    // 2.00 and cut to 2.0.
    const std::size_t kept = lastZero == std::string_view::npos ? 0 : lastZero + 1;
    while (digits.fraction.size() > kept && digits.fraction.back() == '0') digits.fraction.pop_back();

    const bool isGrouped = whole.find(',') != std::string_view::npos;
    return fmt::format("{}{}{}{}", isNegative && showsSign ? "-" : "", picture.substr(0, first),
                       Joined(digits, isGrouped, symbols), picture.substr(last));
}

std::string FormatBySections(double value, std::string_view format, const NumberSymbols& symbols) {
    const auto firstEnd = format.find(';');
    if (firstEnd == std::string_view::npos) return FormatPicture(value, format, true, symbols);
    const auto secondEnd = format.find(';', firstEnd + 1);
    // A negative section brings its own sign, hence false: -5 in "+#;-#;0" takes "-#". Without a
    // second semicolon the length comes out far too large, and substr stops at the end.
    if (value < 0) return FormatPicture(value, format.substr(firstEnd + 1, secondEnd - firstEnd - 1), false, symbols);
    if (value == 0 && secondEnd != std::string_view::npos) {
        return FormatPicture(0, format.substr(secondEnd + 1), false, symbols);
    }
    return FormatPicture(value, format.substr(0, firstEnd), false, symbols);
}

std::string ValueText(const engine::JsonValue& value, std::string_view format, const NumberSymbols& symbols) {
    if (value.is_string()) return value.get<std::string>();
    if (value.is_number()) return FormatNumber(value.get<double>(), format, symbols);
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    return value.is_null() ? "" : value.dump();
}

std::size_t Letters(std::string_view text) {
    // Leaves out UTF-8 continuation bytes, whose top two bits are 10, so that widths count
    // characters and not bytes.
    return static_cast<std::size_t>(std::ranges::count_if(text, [](char letter) { return (letter & 0xC0) != 0x80; }));
}

std::string FormatNamed(std::string_view name, std::string_view format, const std::vector<engine::JsonValue>& values,
                        const NumberSymbols& symbols) {
    for (const engine::JsonValue& value : values) {
        if (!value.is_object()) continue;
        if (const auto named = value.find(name); named != value.end()) return ValueText(*named, format, symbols);
    }
    return fmt::format("{{{}}}", name);
}

// What stands between the braces: "1", "1,5", "1:00", "LEVEL".
std::string FormatPlaceholder(std::string_view placeholder, const std::vector<engine::JsonValue>& values,
                              const NumberSymbols& symbols) {
    std::string_view format;
    // The form is cut off first, so the comma in "0:#,##0" isn't taken for a width.
    if (const auto colon = placeholder.find(':'); colon != std::string_view::npos) {
        format = placeholder.substr(colon + 1);
        placeholder = placeholder.substr(0, colon);
    }
    if (!placeholder.empty() && placeholder[0] >= 'A' && placeholder[0] <= 'Z') {
        return FormatNamed(placeholder, format, values, symbols);
    }
    std::size_t index = 0;
    const char* const end = placeholder.data() + placeholder.size();
    auto [next, error] = std::from_chars(placeholder.data(), end, index);
    int width = 0;
    // Moves next past the width, so the check below also catches anything left behind it.
    if (error == std::errc{} && next != end && *next == ',') next = std::from_chars(next + 1, end, width).ptr;
    if (error != std::errc{} || next != end) {
        throw engine::DataError(fmt::format("expected a value's number between the braces, found \"{}\"", placeholder));
    }
    if (index >= values.size()) {
        throw engine::DataError(fmt::format("{{{}}} is wanted, but there are {} values", index, values.size()));
    }
    std::string text = ValueText(values[index], format, symbols);
    const std::size_t letters = Letters(text), wanted = static_cast<std::size_t>(std::abs(width));
    // A positive width pads in front, a negative one behind: 42 in "{0,5}" gets three spaces
    // before it. Longer text isn't cut.
    if (letters < wanted) text.insert(width < 0 ? text.size() : 0, wanted - letters, ' ');
    return text;
}

}  // namespace

std::string FormatNumber(double value, std::string_view format, const NumberSymbols& symbols) {
    if (format.empty() || !std::isfinite(value)) return Shortest(value, symbols);
    // Clearing this bit makes a small letter a capital, so "n2" works like "N2".
    const char kind = static_cast<char>(format[0] & ~0x20);
    int places = kind == 'D' ? 0 : 2;
    // A letter alone has no number to parse: places keeps its default and end stands right behind
    // the letter, so "N" counts as "N2".
    const auto [end, error] = std::from_chars(format.data() + 1, format.data() + format.size(), places);
    const bool isStandard = (kind == 'N' || kind == 'F' || kind == 'D') && end == format.data() + format.size();
    if (!isStandard) return FormatBySections(value, format, symbols);
    Digits digits = Round(value, kind == 'D' ? 0 : places);
    const char* const sign = value < 0 && !digits.IsZero() ? "-" : "";
    // The minus is added after the zeros and doesn't count as a digit: in "D3", 7 becomes 007 and
    // -7 becomes -007.
    if (kind == 'D' && digits.whole.size() < static_cast<std::size_t>(places)) {
        digits.whole.insert(0, places - digits.whole.size(), '0');
    }
    return sign + Joined(digits, kind == 'N', symbols);
}

std::string FormatText(std::string_view text, const std::vector<engine::JsonValue>& values,
                       const NumberSymbols& symbols) {
    std::string result;
    for (std::size_t at = 0; at < text.size(); ++at) {
        const char letter = text[at];
        if (letter != '{' && letter != '}') {
            result += letter;
            continue;
        }
        // Must come before the search for a placeholder: "{{0}}" then gives {0}, and no value is
        // looked up.
        if (at + 1 < text.size() && text[at + 1] == letter) {
            result += letter;
            ++at;
            continue;
        }
        const auto end = text.find('}', at);
        if (letter == '}' || end == std::string_view::npos) {
            throw engine::DataError(fmt::format("a single '{}' in \"{}\"", letter, text));
        }
        result += FormatPlaceholder(text.substr(at + 1, end - at - 1), values, symbols);
        // The loop steps over the closing brace from here. Braces inside the value just added
        // aren't read again.
        at = end;
    }
    return result;
}

}  // namespace Velmora
