#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packs/pack.h"
#include "content/packs/permutations.h"

namespace Velmora::Content {

// What the name of a pack or a request says.
struct PackNameParts {
    PermutationSet Permutations;
    DesignationList Designations;
};

// Names of packs, such as V1_ANDROID_HI_EN_MATCH_LEVELS_1TO20, and where things lie inside a pack's folder.
class PackUtils {
public:
    static constexpr std::string_view k_packPermutationSpacer = "_";
    static constexpr std::string_view k_packInfoFileName = "Info.json";
    static constexpr std::string_view PackInfoRelativeFilePath = k_packInfoFileName;
    static constexpr std::string_view k_assetBundlesFolder = "AssetBundles", k_dataFolder = "Data",
                                      k_retainedResourcesFolder = "RetainedResources";
    // Of the pack that gathers the consolidated resources.
    static constexpr std::string_view k_defaultConsolidatedResourcesPackName = "CONSOLIDATEDRESOURCES";

    static std::string GetPackPrefix(const PermutationSet& permutations);
    static std::string GetPackName(const PermutationSet& permutations, std::string_view name);
    static std::string GetPackName(const PermutationSet& permutations, const DesignationList& designations) {
        return GetPackName(permutations, designations.FullName());
    }
    // Files are called after their pack and what it adds up to: "V1_ALL_ANY_UNI_MATCH_BG_0a1b2c.zip".
    static std::optional<std::string> GetPackNameOfFile(const std::string& fileName);
    struct NameRules {
        bool allowInvalidPermutations = false;
        bool localOnly = false;  // the name has designations only
        bool logErrors = true;
        bool filter = false;
    };
    static std::optional<PackNameParts> GetPermutationsAndDesignationsFromPackName(std::string_view packName,
                                                                                   NameRules rules);
    // Every name under which a pack would suit this client.
    static std::vector<std::string> GetAllCompatiblePackPrefixes(const PermutationSet& permutations);
    static std::vector<std::string> GetAllCompatiblePackNames(const PermutationSet& permutations,
                                                              const DesignationList& designations);

    static std::string GetAssetBundleFileRelativePathInPack(const std::string& assetBundleName);
    static std::string GetDataFileRelativePathInPack(const std::string& dataPath);
    static std::string GetResourceRelativePathInRetainedResources(const std::string& dataPath);

    // Describes a plain folder, whose files are all data, so that it can be mounted as a pack.
    static std::optional<PackInfo> CreatePackInfoForRawDirectory(const engine::Path& path, const std::string& packName,
                                                                 std::string_view virtualMount, int priority);
};

}  // namespace Velmora::Content
