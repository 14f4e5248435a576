#pragma once

#include <optional>
#include <string>

#include "core/utils/raw_data_with_type.h"
#include "progression/prerequisite_type.h"

namespace Velmora {

// A prerequisite as data files write it. When this build does not know the type, the fallback stands in; without one,
// the condition is always met or never, as fallbackValue says.
struct RawPrerequisite {
    std::string type;
    engine::JsonValue data;
    std::string fallbackType;
    engine::JsonValue fallbackData;
    bool fallbackValue = false;
    DESCRIBE(RawPrerequisite, (), type, data, fallbackType, fallbackData, fallbackValue)
};

// The shorter form of settings models, without fallback: records of an unknown type are passed over. The type stays a
// text, so that one record from a later version doesn't spoil the settings around it.
using TypedPrerequisite = RawDataWithType<std::string>;

}  // namespace Velmora
