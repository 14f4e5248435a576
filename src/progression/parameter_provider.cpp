#include "progression/parameter_provider.h"

namespace Velmora {

std::string ParameterProvider::InsertParameters(std::string text) const {
    for (const auto& [name, value] : m_parameters) {
        const std::string token = GetTokenWithBraces(name);
        for (auto at = text.find(token); at != std::string::npos; at = text.find(token, at + value.size())) {
            text.replace(at, token.size(), value);
        }
    }
    return text;
}

}  // namespace Velmora
