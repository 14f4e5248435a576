#pragma once

#include <string>
#include <string_view>

namespace Velmora {

// Rules by which a described record names its members in data: `using Naming = DeclaredNames;` in the record.

// Exactly as declared, "m_" included; for saved records that have always had such names.
struct DeclaredNames {
    static std::string ResolvePropertyName(std::string_view name) { return std::string(name); }
};

// As properties, with a capital: m_language becomes Language.
struct PropertyNames {
    static std::string ResolvePropertyName(std::string_view name) {
        std::string resolved(name.starts_with("m_") ? name.substr(2) : name);
        if (!resolved.empty() && resolved[0] >= 'a' && resolved[0] <= 'z') resolved[0] += 'A' - 'a';
        return resolved;
    }
};

// As the backend spells them: playerId becomes player-id.
struct HyphenatedNamingStrategy {
    static std::string ResolvePropertyName(std::string_view name) {
        std::string resolved;
        for (const char letter : name) {
            const bool isCapital = letter >= 'A' && letter <= 'Z';
            if (isCapital) resolved += '-';
            resolved += isCapital ? static_cast<char>(letter - 'A' + 'a') : letter;
        }
        return resolved;
    }
};

}  // namespace Velmora
