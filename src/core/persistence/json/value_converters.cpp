/*
 * Reads and writes durations in days, hours and minutes. The parser offers the text to TakeUnit
 * for one unit after another, the largest first, and each success shortens the text; anything left
 * at the end makes it invalid.
 */
#include "core/persistence/json/value_converters.h"

namespace Velmora {

namespace {

// Takes "12h" from the front of the text: one or two digits (up to eight for days) and the unit.
std::optional<int> TakeUnit(std::string_view& text, char unit, std::size_t mostDigits, int highest) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    const auto digits = static_cast<std::size_t>(end - text.data());
    const bool isPlain = !text.empty() && text.front() != '-';
    // A failure leaves the text untouched, so the next unit can try: in "2h30m" the days fail at
    // the 'h' and the hours take the 2.
    if (error != std::errc{} || !isPlain || digits > mostDigits || value > highest) return std::nullopt;
    if (digits == text.size() || text[digits] != unit) return std::nullopt;
    text.remove_prefix(digits + 1);
    return value;
}

}  // namespace

std::optional<TimeSpan> ParseShortTimeSpan(std::string_view text) {
    // Spaces stand between all units or between none.
    const bool isSpaced = text.find(' ') != std::string_view::npos;
    const auto takeSpace = [&] {
        if (text.empty() || !isSpaced) return true;
        if (text.front() != ' ' || text.size() == 1) return false;
        text.remove_prefix(1);
        return true;
    };
    const auto days = TakeUnit(text, 'd', 8, 99'999'999);
    if (days && !takeSpace()) return std::nullopt;
    const auto hours = TakeUnit(text, 'h', 2, 23);
    if (hours && !takeSpace()) return std::nullopt;
    const auto minutes = TakeUnit(text, 'm', 2, 59);
    // Days and minutes need hours between them: "1d 30m" is refused, "1d 00h 30m" is read.
    if (!text.empty() || (!days && !hours && !minutes) || (days && minutes && !hours)) return std::nullopt;
    return std::chrono::days(days.value_or(0)) + std::chrono::hours(hours.value_or(0)) +
           std::chrono::minutes(minutes.value_or(0));
}

std::string FormatShortTimeSpan(TimeSpan span) {
    // The sign is dropped. 1500 minutes give "1d 01h 00m": 1500 / 1440 is 1, 25 % 24 is 1 and
    // nothing is left over.
    const auto minutes = std::chrono::abs(std::chrono::duration_cast<std::chrono::minutes>(span)).count();
    return fmt::format("{}d {:02}h {:02}m", minutes / 1440, minutes / 60 % 24, minutes % 60);
}

}  // namespace Velmora
