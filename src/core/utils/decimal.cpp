/*
 * Converts decimal numbers between whole units of a hundred-millionth, doubles, text and JSON, and
 * multiplies and divides them. Text is read digit by digit without passing through a double, which
 * keeps amounts exact. Products and quotients go through 128 bits and are rounded once, at the
 * end.
 */
#include "core/utils/decimal.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

#include <fmt/format.h>

namespace Velmora {

// Beyond this a number has no room for its eight places.
static constexpr double k_highestDecimal = 9e10;

namespace {

// Rounds halves away from zero: the half takes the sign of the dividend, so -7 / 2 becomes (-7 -
// 1) / 2 = -4. The divisor must not be 0.
std::int64_t Rounded(__int128 dividend, __int128 divisor) {
    const __int128 half = (dividend < 0) == (divisor < 0) ? divisor / 2 : -divisor / 2;
    return static_cast<std::int64_t>((dividend + half) / divisor);
}

}  // namespace

Decimal Decimal::From(double value) {
    // Written as a negation so that NaN, which fails every comparison, is refused too.
    if (!(std::abs(value) < k_highestDecimal)) throw std::out_of_range("a decimal number is too large");
    return FromUnits(std::llround(value * k_unitsPerWhole));
}

std::optional<Decimal> Decimal::FromText(std::string_view text) {
    const bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    std::int64_t units = 0;
    int places = -1;  // behind the point, once there is one
    bool hasDigits = false;
    for (const char letter : text) {
        if (letter == '.' && places < 0) {
            places = 0;
            continue;
        }
        if (letter < '0' || letter > '9') return std::nullopt;
        hasDigits = true;
        // Places beyond the eighth are checked for being digits but dropped, not rounded.
        if (places == k_places) continue;
        // Leaves room for the multiplication by ten and the digit added to it.
        if (units > INT64_MAX / 10 - 1) return std::nullopt;
        units = units * 10 + (letter - '0');
        if (places >= 0) ++places;
    }
    if (!hasDigits) return std::nullopt;
    // Fills up the missing places: "4.99" has 499 and two places, and six more tens make
    // 499,000,000 units.
    for (int place = std::max(places, 0); place < k_places; ++place) {
        if (__builtin_mul_overflow(units, 10, &units)) return std::nullopt;
    }
    return FromUnits(isNegative ? -units : units);
}

std::string Decimal::ToText() const {
    const std::uint64_t units =
        m_units < 0 ? 0 - static_cast<std::uint64_t>(m_units) : static_cast<std::uint64_t>(m_units);
    std::string text =
        fmt::format("{}{}.{:08}", m_units < 0 ? "-" : "", units / k_unitsPerWhole, units % k_unitsPerWhole);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

Decimal Decimal::operator*(Decimal other) const {
    // The raw product counts sixteen places, so one division by k_unitsPerWhole brings it back to
    // eight.
    return FromUnits(Rounded(static_cast<__int128>(m_units) * other.m_units, k_unitsPerWhole));
}

Decimal Decimal::operator/(Decimal other) const {
    if (other.m_units == 0) throw std::domain_error("a decimal number was divided by zero");
    return FromUnits(Rounded(static_cast<__int128>(m_units) * k_unitsPerWhole, other.m_units));
}

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::Decimal>::Read(Velmora::Decimal& value, const JsonValue& json, JsonReader& reader) {
    if (json.is_null()) return;
    // A number's own text is its shortest exact form, so 4.99 stays 4.99.
    const std::string text = json.is_string() ? json.get<std::string>() : json.dump();
    // FromText knows no exponents, so a number written like 1e-05 takes the way through double
    // below.
    if (const auto read = Velmora::Decimal::FromText(text)) value = *read;
    else if (json.is_number() && std::abs(json.get<double>()) < Velmora::k_highestDecimal)
        value = Velmora::Decimal::From(json.get<double>());
    else reader.Expected("a decimal number", json);
}

void JsonConverter<Velmora::Decimal>::Write(const Velmora::Decimal& value, JsonValue& json, JsonWriter&) {
    // Parsing the text makes it a JSON number rather than a string.
    json = JsonValue::parse(value.ToText());
}

}  // namespace engine
