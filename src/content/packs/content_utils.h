#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/packs/designations.h"
#include "engine/base/files.h"

namespace Velmora::Content {

class PermutationSet;

// The rules of paths: virtual ones, those inside packs, and those of the source trees that packs are made from.
// In a source tree, "P_ANDROID" folders hold variants and "_CH1_Chapter One" folders tell what packs hold.
class ContentUtils {
public:
    static constexpr char k_virtualFolderSeparator = '/';
    static constexpr char SystemDirectorySeparator = engine::Path::preferred_separator;
    static constexpr char k_controlSymbol = '_';
    static constexpr std::string_view k_resourcesFolderName = "Resources";
    static constexpr std::string_view k_disabledResourcesFolderName = "DisabledResources";
    static constexpr std::string_view k_resourcesPathFragment = "Resources/";
    // Data that may also be read from an asset.
    static constexpr std::array<std::string_view, 9> k_dataAssetExtensions{"txt",  "json", "bytes", "xml", "csv",
                                                                           "yaml", "fnt",  "htm",   "html"};

    static std::string ConvertToVirtualFolderSeparators(std::string path);
    static std::string ConvertToSystemDirectorySeparators(std::string path);

    // The file that a relative path names below a folder, or none when it would lie outside: packs come from afar.
    static std::optional<engine::Path> PathInside(const engine::Path& folder, std::string_view relativePath);

    struct FolderName {
        ContentFolderType Type;
        std::string BasicName;  // what it adds to virtual paths
    };
    static FolderName GetContentFolderTypeFromName(std::string_view name);
    static bool FolderTypeIncludedInVirtualPath(ContentFolderType type);
    static std::string ReformatPathAsVirtual(std::string path);

    // Every file of a source tree that a virtual path stands for. Without a set, all variants count.
    static std::vector<std::string> GetFilePathsForVirtualPath(std::string_view virtualPath,
                                                               const engine::Path& basePath,
                                                               const PermutationSet* permutations,
                                                               bool formatAsResource, bool validateAsResource);
    // The one file; none when there are several or none.
    static std::optional<std::string> TryResolveSingleFilePathFromVirtualPath(std::string_view virtualPath,
                                                                              const engine::Path& basePath,
                                                                              const PermutationSet* permutations,
                                                                              bool asResource, bool resourcesOnly,
                                                                              bool logFailure);
    static std::optional<std::string> TryResolveSingleResourcePathFromVirtualPath(std::string_view virtualPath,
                                                                                  const engine::Path& basePath,
                                                                                  const PermutationSet* permutations,
                                                                                  bool logFailure) {
        return TryResolveSingleFilePathFromVirtualPath(virtualPath, basePath, permutations, true, true, logFailure);
    }

    // Empty parts are kept.
    static std::vector<std::string> Split(std::string_view text, char separator);
    static std::string ToUpper(std::string_view text);
    // Blanks around the number are passed over.
    static std::optional<int> ParseInt(std::string_view text);
    // File names with '*' and '?'.
    static bool MatchesPattern(std::string_view name, std::string_view pattern);
};

}  // namespace Velmora::Content
