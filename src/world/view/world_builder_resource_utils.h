#pragma once

#include <string>

#include "world/model/world_resources.h"

namespace Velmora {

// Tells where the art of the world's resources lies in the game's content.
struct WorldBuilderResourceUtils {
    // "Inn/STOVE_TILED" is "WORLD/ASSETS/PLOTS/Inn/STOVE_TILED.prefab".
    static std::string ResolveWorldEntityVirtualPath(const std::string& abstractPath) {
        return "WORLD/ASSETS/PLOTS/" + abstractPath + ".prefab";
    }
    // The same by a resource's id; empty for ids that the library doesn't have.
    static std::string ResolveWorldEntityVirtualPath(const std::string& resourceID,
                                                     const WorldBuilderResourceDataLibrary& library) {
        const auto* data = library.resourceData.TryGet(resourceID);
        return data ? ResolveWorldEntityVirtualPath(data->resourceID) : std::string{};
    }
};

}  // namespace Velmora
