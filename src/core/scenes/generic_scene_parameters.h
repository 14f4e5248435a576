#pragma once

#include <any>
#include <optional>
#include <string>
#include <type_traits>
#include <typeindex>
#include <utility>

#include "engine/base/ordered_map.h"

namespace Velmora {

// What one scene tells the next: where the player came from, which level to open.
// Every type has a table of its own, so a value is found only under the type it was set with, which is always named:
//
//     parameters.SetParameterOfType<std::string>("fromScene", "M3");
//     const auto from = parameters.GetParameterOfType<std::string>("fromScene");
class GenericSceneParameters {
public:
    template <class T>
    void SetParameterOfType(const std::string& key, std::type_identity_t<T> value) {
        m_parameters[std::type_index(typeid(T))][key] = std::move(value);
    }

    // None when the key is missing, and for pointers to nothing.
    template <class T>
    std::optional<T> TryGetParameterOfType(const std::string& key) const {
        const auto* table = m_parameters.Find(std::type_index(typeid(T)));
        const std::any* value = table ? table->Find(key) : nullptr;
        if (!value) return std::nullopt;
        const T& found = std::any_cast<const T&>(*value);
        if constexpr (requires { found == nullptr; }) {
            if (found == nullptr) return std::nullopt;
        }
        return found;
    }
    // A default value when the key is missing.
    template <class T>
    T GetParameterOfType(const std::string& key) const {
        return TryGetParameterOfType<T>(key).value_or(T{});
    }

private:
    engine::OrderedMap<std::type_index, engine::OrderedMap<std::string, std::any>> m_parameters;
};

}  // namespace Velmora
