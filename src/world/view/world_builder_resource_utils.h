#pragma once

#include <string>

#include "content/packs/permutation_names.h"
#include "world/model/world_resources.h"

namespace Velmora {

// Tells where the art of the world's resources lies: in the game's content, among the built-in resources, and in the
// project's sources, which have a folder for each quality. An abstract path is what all of these have in common, such
// as "Inn/STOVE_TILED"; it can also be found by a resource's id.
struct WorldBuilderResourceUtils {
    static constexpr const char* WorldBuilderAssetRootFolder = "Assets/Content/Resources/_WORLD/_ASSETS/_PLOTS/";
    static constexpr const char* LocationResourceID = "Core/Prefabs/PrefabLocation";
    static constexpr const char* TerrainTemplateResourceID = "Core/Prefabs/PrefabTerrainTile";
    static constexpr const char* EntityTemplateResourceID = "Core/Prefabs/PrefabWorldEntity";

    // Empty for ids that the library doesn't have.
    static std::string GetAbstractPathFromLibrary(const std::string& resourceID,
                                                  const WorldBuilderResourceDataLibrary& library);

    // --- in the game's content
    // "Inn/STOVE_TILED" is "WORLD/ASSETS/PLOTS/Inn/STOVE_TILED.prefab".
    static std::string ResolveWorldEntityVirtualPath(const std::string& abstractPath);
    static std::string ResolveTerrainVirtualPath(const std::string& abstractPath);
    // --- among the built-in resources; ground and things lie together
    static std::string ResolveWorldEntityResourcePath(const std::string& abstractPath);
    static std::string ResolveTerrainResourcePath(const std::string& abstractPath);
    // --- in the project
    static std::string ResolveWorldEntityAssetDatabasePath(const std::string& abstractPath);
    static std::string ResolveQualityEntityAssetDatabasePath(const std::string& abstractPath,
                                                             Content::ContentQuality quality);
    static std::string ResolveQualityTerrainAssetDatabasePath(const std::string& abstractPath,
                                                              Content::ContentQuality quality);
    // Back again: "Assets/.../_PLOTS/_Inn/STOVE.prefab" is "Inn/STOVE".
    static std::string ConvertBasePathToAbstractPath(std::string assetPath, char separator = '/');

    // --- qualities; people work on the high one, whose folder is "Q_HI"
    static std::string ResolveQualityPermutation(Content::ContentQuality quality);
    static std::string ConvertDefaultQualityToQualityAssetDatabasePath(const std::string& assetPath,
                                                                       Content::ContentQuality quality);
    static bool IsDefaultQualityAssetPath(const std::string& assetPath);
    static std::string GetDefaultQualityPath(const std::string& assetPath);
};

}  // namespace Velmora
