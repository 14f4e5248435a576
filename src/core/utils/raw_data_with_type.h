#pragma once

#include "engine/base/json_mapping.h"

namespace Velmora {

// A record of data whose meaning depends on its type: what "data" holds is read by whoever knows the type.
template <class Type>
struct RawDataWithType {
    Type type{};
    engine::JsonValue data;
    DESCRIBE(RawDataWithType, (), type, data)
};

}  // namespace Velmora
