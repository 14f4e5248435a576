#pragma once

#include <optional>
#include <string>
#include <variant>

#include "engine/base/ordered_map.h"

namespace Velmora {

// Named texts and numbers that are put into ids and messages of data: "WorldBuilder.Collections.*.*.{ChoiceID}" speaks
// of whatever choice is being judged.
class ParameterProvider {
public:
    static constexpr const char* k_choiceID = "ChoiceID";
    static constexpr const char* k_collectionID = "CollectionID";

    // False when there is one of this name already, of whatever kind.
    bool TryAddStringParameter(const std::string& name, std::string value) { return TryAdd(name, std::move(value)); }
    bool TryAddIntParameter(const std::string& name, int value) { return TryAdd(name, value); }
    bool TryAddFloatParameter(const std::string& name, float value) { return TryAdd(name, value); }

    bool ParameterExists(const std::string& name) const { return m_parameters.contains(name); }
    // None when there is none of this name and kind.
    const std::string* TryGetStringParameter(const std::string& name) const { return TryGet<std::string>(name); }
    const int* TryGetIntParameter(const std::string& name) const { return TryGet<int>(name); }
    const float* TryGetFloatParameter(const std::string& name) const { return TryGet<float>(name); }
    // Of any kind, as it stands in texts.
    std::optional<std::string> TryGetParameter(const std::string& name) const;

    void RemoveParameter(const std::string& name) { m_parameters.erase(name); }
    void Clear() { m_parameters.clear(); }
    static std::string GetTokenWithBraces(const std::string& name) { return "{" + name + "}"; }
    // Tokens without a parameter stay as they are.
    std::string InsertParameters(std::string text) const;

private:
    using Parameter = std::variant<std::string, int, float>;

    bool TryAdd(const std::string& name, Parameter value) {
        return m_parameters.emplace(name, std::move(value)).second;
    }
    template <class Value>
    const Value* TryGet(const std::string& name) const {
        return std::get_if<Value>(m_parameters.Find(name));
    }

    engine::OrderedMap<std::string, Parameter> m_parameters;
};

}  // namespace Velmora
