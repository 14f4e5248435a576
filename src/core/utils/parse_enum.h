#pragma once

#include <charconv>
#include <optional>
#include <string_view>

#include "engine/base/json_mapping.h"

namespace Velmora {

// An enumeration's member by its exact name or its number; none when there is no such member.
template <class E>
std::optional<E> ParseEnum(std::string_view text) {
    if (const auto named = engine::EnumFromName<E>(text)) return named;
    std::int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return engine::EnumName(static_cast<E>(number)).empty() ? std::nullopt : std::optional(static_cast<E>(number));
}

}  // namespace Velmora
