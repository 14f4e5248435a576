#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// An exact decimal number for sums of money, with eight places behind the point.
class Decimal {
public:
    Decimal() = default;
    Decimal(int whole) : m_units(whole * k_unitsPerWhole) {}
    // Rounded to the nearest unit.
    static Decimal From(double value);
    // "4.99"; none when the text is no such number or too large.
    static std::optional<Decimal> FromText(std::string_view text);
    std::string ToText() const;
    double ToDouble() const { return static_cast<double>(m_units) / k_unitsPerWhole; }

    Decimal operator+(Decimal other) const { return FromUnits(m_units + other.m_units); }
    Decimal operator-(Decimal other) const { return FromUnits(m_units - other.m_units); }
    Decimal operator*(Decimal other) const;
    Decimal operator/(Decimal other) const;
    Decimal& operator+=(Decimal other) { return *this = *this + other; }
    Decimal& operator-=(Decimal other) { return *this = *this - other; }
    friend auto operator<=>(const Decimal&, const Decimal&) = default;

private:
    static constexpr std::int64_t k_unitsPerWhole = 100'000'000;
    static constexpr int k_places = 8;
    static Decimal FromUnits(std::int64_t units) {
        Decimal value;
        value.m_units = units;
        return value;
    }
    std::int64_t m_units = 0;
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::Decimal> {
    static void Read(Velmora::Decimal& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::Decimal& value, JsonValue& json, JsonWriter& writer);
};
