#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora {

// Names one thing of a board: a tile, a token, a cover, an objective. Unique among the ids of one generator only.
class NumericID {
public:
    static const NumericID Invalid;

    NumericID() = default;  // invalid
    explicit constexpr NumericID(std::uint32_t value) : m_value(value) {}

    constexpr std::uint32_t Value() const { return m_value; }
    bool IsValid() const { return m_value != k_invalidValue; }
    std::string ToString() const { return IsValid() ? std::to_string(m_value) : "Invalid"; }
    auto operator<=>(const NumericID&) const = default;

private:
    static constexpr std::uint32_t k_invalidValue = ~0u;
    std::uint32_t m_value = k_invalidValue;
};
inline constexpr NumericID NumericID::Invalid{~0u};

// Hands out fresh ids, from 0 on.
class NumericIDGenerator {
public:
    NumericID GenerateID() { return NumericID(m_currentValue++); }

private:
    std::uint32_t m_currentValue = 0;
};

}  // namespace Velmora

template <>
struct std::hash<Velmora::NumericID> {
    std::size_t operator()(Velmora::NumericID id) const { return id.Value(); }
};
template <>
struct engine::JsonConverter<Velmora::NumericID> {
    static void Read(Velmora::NumericID& value, const JsonValue& json, JsonReader& reader) {
        std::uint32_t number = value.Value();
        reader.Read(number, json);
        value = Velmora::NumericID(number);
    }
    static void Write(const Velmora::NumericID& value, JsonValue& json, JsonWriter&) { json = value.Value(); }
};
