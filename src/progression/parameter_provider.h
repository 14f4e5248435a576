#pragma once

#include <string>

#include "engine/base/ordered_map.h"

namespace Velmora {

// Named texts that are put into ids and messages of data: "WorldBuilder.Collections.*.*.{ChoiceID}" speaks of whatever
// choice is being judged.
class ParameterProvider {
public:
    static constexpr const char* k_choiceID = "ChoiceID";
    static constexpr const char* k_collectionID = "CollectionID";

    // False when there is one of this name already.
    bool TryAddStringParameter(const std::string& name, std::string value) {
        return m_parameters.emplace(name, std::move(value)).second;
    }
    // None when there is none of this name.
    const std::string* TryGetStringParameter(const std::string& name) const { return m_parameters.Find(name); }
    void RemoveStringParameter(const std::string& name) { m_parameters.erase(name); }
    void Clear() { m_parameters.clear(); }
    static std::string GetTokenWithBraces(const std::string& name) { return "{" + name + "}"; }
    // Tokens without a parameter stay as they are.
    std::string InsertParameters(std::string text) const;

private:
    engine::OrderedMap<std::string, std::string> m_parameters;
};

}  // namespace Velmora
