#pragma once

#include <any>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Velmora {

using StringDictionary = engine::OrderedMap<std::string, std::string>;
// What a game event carries: texts, numbers, flags and whole objects.
using ObjectDictionary = engine::OrderedMap<std::string, std::any>;

// Something that data waits for or asks for: "TokenCollected?colour=red&count=3".
struct RequestInfo {
    std::string Key;
    std::optional<std::string> Query;
    std::optional<StringDictionary> Parameters;
};

// Reads request texts, with which tutorials wait for events, and compares them with what happened.
class RequestUtils {
public:
    // Requests are separated by ';'. None for a blank text.
    static std::vector<RequestInfo> ParseAllRequestInfoFromString(std::string_view text);
    static std::optional<RequestInfo> ParseRequestInfoFromString(std::string_view text,
                                                                 bool parseQueryIntoParameters = true);
    // Throws when a key stands there twice.
    static StringDictionary StringDictionaryFromQuery(std::string_view query);

    // True when every wanted value is there and equal. Texts, ints, floats and bools can be compared; numbers are read
    // with a decimal point in every language.
    static bool CompareStringDictionaryToObjectDictionary(const StringDictionary* wanted,
                                                          const ObjectDictionary* values);
    static bool CompareStringToObject(std::string_view text, const std::any& value);
};

}  // namespace Velmora
