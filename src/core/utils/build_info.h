#pragma once

#include <string>

#include "engine/base/resources.h"

namespace Velmora::BuildManager {

enum class GameManagerEnvironment { Disabled, Development, Integration, Staging, Production };
DESCRIBE_ENUM(GameManagerEnvironment, Disabled, Development, Integration, Staging, Production)
enum class StoreVendor { Undefined, Apple, GooglePlay, Amazon };
DESCRIBE_ENUM(StoreVendor, Undefined, Apple, GooglePlay, Amazon)

// How this program was built, in "BuildData".
struct BuildData {
    GameManagerEnvironment GMEnvironment = GameManagerEnvironment::Disabled;
    StoreVendor Vendor = StoreVendor::Undefined;
    std::string ApplicationIdentifier;
    std::string ApplicationVersion;
    std::string StorePage;  // an address of the web or of a store; may be empty
    DESCRIBE(BuildData, (), GMEnvironment, Vendor, ApplicationIdentifier, ApplicationVersion, StorePage)
};

inline const BuildData& Data() {
    static const auto data = engine::Resources::Record<BuildData>("BuildData");
    return *data;
}

}  // namespace Velmora::BuildManager
