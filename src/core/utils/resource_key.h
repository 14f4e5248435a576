#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Velmora {

// Names one property of something: the owner's id and the property's, which run together as one text in data.
struct ResourceKey {
    std::string OwnerID;
    std::string PropertyID;
    char KeySeparator = ':';

    std::string Value() const { return OwnerID + KeySeparator + PropertyID; }
    bool operator==(const ResourceKey&) const = default;
};

struct ResourceKeyUtils {
    // The first separator divides the text; none without one.
    static std::optional<ResourceKey> TryParseResourceKey(std::string_view text, char separator) {
        const auto at = text.find(separator);
        if (at == std::string_view::npos) return std::nullopt;
        return ResourceKey{std::string(text.substr(0, at)), std::string(text.substr(at + 1)), separator};
    }
};

}  // namespace Velmora

template <>
struct std::hash<Velmora::ResourceKey> {
    std::size_t operator()(const Velmora::ResourceKey& key) const {
        return std::hash<std::string>{}(key.OwnerID) * 31 + std::hash<std::string>{}(key.PropertyID);
    }
};
