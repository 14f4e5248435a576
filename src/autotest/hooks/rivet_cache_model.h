#pragma once

#include <string>
#include <vector>

#include "engine/base/json_mapping.h"

namespace Velmora::Rivet {

// A method that tests may call: "Velmora.UI.ScreenCoveringController.OnInvisibleButtonClick".
struct RawTestMethodMeta {
    std::string Name, MethodName, OwnerName;
    DESCRIBE(RawTestMethodMeta, (), Name, MethodName, OwnerName)
};

// What a kind of step can be told.
struct RawTestActionProperty {
    std::string Name, FriendlyName, Description;
    std::string Type;  // "float", or the full name of an enumeration
    DESCRIBE(RawTestActionProperty, (), Name, FriendlyName, Description, Type)
};

struct RawTestActionMeta {
    std::string Name, FriendlyName, Description;
    std::vector<RawTestActionProperty> Properties;
    DESCRIBE(RawTestActionMeta, (), Name, FriendlyName, Description, Properties)
};

// All that test data can name; see TestModule::Scan.
struct RivetCacheModel {
    std::vector<RawTestMethodMeta> TestMethods;
    std::vector<RawTestActionMeta> TestActions;
    DESCRIBE(RivetCacheModel, (), TestMethods, TestActions)
};

}  // namespace Velmora::Rivet
