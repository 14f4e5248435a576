/*
 * Turns stored parameters of any kind into text and puts them in place of their tokens in braces,
 * one parameter after another in the map's order.
 */
#include "progression/parameter_provider.h"

#include <fmt/format.h>

namespace Velmora {

std::optional<std::string> ParameterProvider::TryGetParameter(const std::string& name) const {
    const Parameter* found = m_parameters.Find(name);
    if (!found) return std::nullopt;
    return std::visit([](const auto& value) { return fmt::format("{}", value); }, *found);
}

std::string ParameterProvider::InsertParameters(std::string text) const {
    for (const auto& [name, parameter] : m_parameters) {
        const std::string token = GetTokenWithBraces(name), value = *TryGetParameter(name);
        // Searching on behind the inserted value keeps one that contains its own token from being
        // replaced endlessly.
        for (auto at = text.find(token); at != std::string::npos; at = text.find(token, at + value.size())) {
            text.replace(at, token.size(), value);
        }
    }
    return text;
}

}  // namespace Velmora
