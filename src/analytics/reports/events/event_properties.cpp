#include "analytics/reports/events/event_properties.h"

#include <cmath>
#include <type_traits>

namespace Velmora {

namespace {

// Nobody reads more of a measured value, and every digit is kept and sent.
double Rounded(double value) { return std::round(value * 1000) / 1000; }

bool IsUnset(const EventValue& value) {
    // Zero and false count as unset, just like an empty text or list.
    return std::visit(
        [](const auto& held) {
            using Held = std::decay_t<decltype(held)>;
            if constexpr (std::is_same_v<Held, std::monostate>) return true;
            else if constexpr (std::is_arithmetic_v<Held>) return held == Held{};
            else return held.empty();
        },
        value);
}

}  // namespace

engine::JsonValue ToJson(const EventValue& value) {
    return std::visit(
        [](const auto& held) -> engine::JsonValue {
            using Held = std::decay_t<decltype(held)>;
            // An unset value becomes null here but an empty text in ToText.
            if constexpr (std::is_same_v<Held, std::monostate>) return nullptr;
            else if constexpr (std::is_floating_point_v<Held>) return Rounded(held);
            else return held;
        },
        value);
}

std::string ToText(const EventValue& value) {
    return std::visit(
        [](const auto& held) -> std::string {
            using Held = std::decay_t<decltype(held)>;
            // The test for bool must come before the last branch, where fmt would write "true" in
            // small letters.
            if constexpr (std::is_same_v<Held, std::monostate>) return "";
            else if constexpr (std::is_same_v<Held, bool>) return held ? "True" : "False";
            else if constexpr (std::is_same_v<Held, std::vector<std::string>>)
                return fmt::format("{}", fmt::join(held, ","));
            else if constexpr (std::is_floating_point_v<Held>) return fmt::format("{}", Rounded(held));
            else return fmt::format("{}", held);
        },
        value);
}

std::string InSmallLetters(std::string text) {
    for (char& letter : text) {
        // Changes only A to Z, whatever the locale; other bytes, such as those of UTF-8 letters,
        // stay.
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    }
    return text;
}

EventProperties& EventProperties::Add(const std::string& key, EventValue value, EventValue whenUnset) {
    return Add(key, IsUnset(value) ? std::move(whenUnset) : std::move(value));
}

}  // namespace Velmora
