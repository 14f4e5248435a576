#pragma once

#include <string>

#include "engine/base/json_value.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Something about the player has changed that analytics keeps track of.
struct UserPropertiesSignal {
    engine::OrderedMap<std::string, engine::JsonValue> Properties;
};

}  // namespace Velmora
