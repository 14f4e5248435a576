#pragma once

#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "engine/base/ordered_map.h"

namespace engine {

template <class Key, class Value, class Compare, class Allocator>
using JsonObject = OrderedMap<Key, Value>;

// A JSON document in memory. Members keep their order, whole numbers stay exact, and 42.0 stays 42.0.
// To turn documents into objects and back, see json_mapping.h.
using JsonValue = nlohmann::basic_json<JsonObject>;

}  // namespace engine

// Its members are compiled once, in json_mapping.cpp, instead of in every file that touches a document.
extern template class nlohmann::basic_json<engine::JsonObject>;

namespace engine {

// Reads a text; an error names the source, the line and column, and what was expected there.
// Comments are allowed, so that designers can leave notes.
JsonValue ParseJson(std::string_view text, std::string_view source);

// The text of a document: on one line, or indented for people to read.
std::string FormatJson(const JsonValue& value, bool indented = false);

}  // namespace engine
