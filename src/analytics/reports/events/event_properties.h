#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include <fmt/format.h>

#include "engine/base/json_value.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// One thing that an event tells. Some of the outside services treat short and long numbers differently.
using EventValue = std::variant<std::monostate, bool, std::int32_t, std::int64_t, float, double, std::string,
                                std::vector<std::string>>;
engine::JsonValue ToJson(const EventValue& value);
// For services that take only texts: "5", "True".
std::string ToText(const EventValue& value);
std::string InSmallLetters(std::string text);

// What an event tells, by the names that the outside services know.
class EventProperties : public engine::OrderedMap<std::string, EventValue> {
public:
    using OrderedMap::OrderedMap;

    EventProperties& Add(const std::string& key, EventValue value) {
        (*this)[key] = std::move(value);
        return *this;
    }
    // For a value that is 0, false or empty unless somebody has set it.
    EventProperties& Add(const std::string& key, EventValue value, EventValue whenUnset);
    // One for each entry, with the entry's key in small letters: "{}_added" makes "coin_added".
    template <class Map>
    EventProperties& AddEach(const char* format, const Map& entries) {
        for (const auto& [key, value] : entries)
            Add(fmt::format(fmt::runtime(format), InSmallLetters(key)), EventValue(value));
        return *this;
    }
    // The same; without any entry the name alone says "none".
    template <class Map>
    EventProperties& AddEachOrNone(const std::string& name, const char* format, const Map& entries) {
        if (entries.empty()) return Add(name, "none");
        return AddEach(format, entries);
    }
};

}  // namespace Velmora
