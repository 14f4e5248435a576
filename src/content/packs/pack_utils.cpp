/*
 * Builds and takes apart the names of packs, and describes a plain folder as a pack. A name is
 * four permutations in the order version, platform, quality, locale, followed by designations;
 * GetPackPrefix writes that order, and the parser and the list of compatible prefixes must keep to
 * it. A plain folder is walked recursively, and its files are entered as resources in a virtual
 * tree below the mount.
 */
#include "content/packs/pack_utils.h"

#include <algorithm>

#include "content/packs/content_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

std::string InFolder(std::string_view folder, const std::string& path) {
    return fmt::format("{}{}{}", folder, ContentUtils::SystemDirectorySeparator,
                       ContentUtils::ConvertToSystemDirectorySeparators(path));
}

// Mirrors directory into folder, calling itself for each sub-directory. root stays the same all
// the way down, as the files' paths are written relative to it.
void FillFromDirectory(VirtualFolderInfo& folder, const engine::Path& root, const engine::Path& directory,
                       const std::string& packName, int priority) {
    std::vector<std::filesystem::directory_entry> entries;
    std::error_code error;
    // A directory that can't be opened gives an empty iteration instead of an exception, so it
    // ends up as an empty folder.
    for (const auto& entry : std::filesystem::directory_iterator(directory, error)) entries.push_back(entry);
    // Directory iteration has no fixed order; sorting by path makes the resources come in the same
    // order each time.
    std::sort(entries.begin(), entries.end());
    for (const auto& entry : entries) {
        const std::string name = entry.path().filename().string();
        if (entry.is_directory(error)) {
            FillFromDirectory(folder.AddSubFolder(name), root, entry.path(), packName, priority);
            continue;
        }
        VirtualResourceInfo resource;
        resource.Name = name;
        // With root "mods/a" the file "mods/a/Data/x.json" gets "Data/x.json", with forward
        // slashes on Windows too.
        resource.FileSystemPath = entry.path().lexically_relative(root).generic_string();
        resource.Pack = packName;
        resource.Priority = priority;
        folder.AddResource(std::move(resource));
    }
}

}  // namespace

std::string PackUtils::GetPackPrefix(const PermutationSet& permutations) {
    return fmt::format("{}_{}_{}_{}", permutations.Version().Name(), permutations.Platform().Name(),
                       permutations.Quality().Name(), permutations.Locale().Name());
}

// With a new PermutationSet and "MATCH_BG" this is "V1_ALL_ANY_UNI_MATCH_BG".
std::string PackUtils::GetPackName(const PermutationSet& permutations, std::string_view name) {
    return fmt::format("{}{}{}", GetPackPrefix(permutations), k_packPermutationSpacer, name);
}

std::optional<std::string> PackUtils::GetPackNameOfFile(const std::string& fileName) {
    // stem() drops the folder and the last extension, so "V1_ALL_ANY_UNI_MATCH_BG_0a1b2c.zip"
    // leaves "V1_ALL_ANY_UNI_MATCH_BG_0a1b2c", and the cut at the last underscore gives
    // "V1_ALL_ANY_UNI_MATCH_BG".
    const std::string name = engine::Path(fileName).stem();
    const std::size_t hash = name.rfind('_');
    // There must be text on both sides of that underscore: "MATCH.zip", "_1a.zip" and "MATCH_.zip"
    // give no pack name.
    if (hash == std::string::npos || hash == 0 || hash + 1 == name.size()) return std::nullopt;
    return name.substr(0, hash);
}

std::optional<PackNameParts> PackUtils::GetPermutationsAndDesignationsFromPackName(std::string_view packName,
                                                                                   NameRules rules) {
    const auto parts = ContentUtils::Split(ContentUtils::ToUpper(packName), ContentUtils::k_controlSymbol);
    const std::size_t permutationCount = rules.localOnly ? 0 : PermutationSet::IndexedPermutationCount;
    const auto fail = [&](const std::string& message) {
        if (rules.logErrors) LogUtils::ErrorLog(message);
        return std::nullopt;
    };
    // With four permutations a name needs at least five parts; with localOnly one is enough.
    if (parts.size() <= permutationCount) {
        return fail(
            fmt::format("pack name {} doesn't contain enough parts to specify permutations and at least one "
                        "designation",
                        packName));
    }

    PackNameParts result{PermutationSet(rules.filter), {}};
    // The places stand in the order of the name's parts and point into result, so setting them
    // fills it directly.
    const std::array places{&result.Permutations.Version(), &result.Permutations.Platform(),
                            &result.Permutations.Quality(), &result.Permutations.Locale()};
    for (std::size_t i = 0; i < permutationCount; ++i) {
        // SetName turns the platform NATIVE into ANDROID before the check. In a filter, wildcards
        // pass as well.
        places[i]->SetName(parts[i]);
        if (places[i]->IsValid() || rules.allowInvalidPermutations) continue;
        return fail(fmt::format("pack name has invalid {} permutation {}", places[i]->Category().CategoryName,
                                places[i]->Name()));
    }
    for (std::size_t i = permutationCount; i < parts.size(); ++i)
        result.Designations.AddDesignation(parts[i], parts[i]);
    return result;
}

std::vector<std::string> PackUtils::GetAllCompatiblePackPrefixes(const PermutationSet& permutations) {
    // The version turns fastest.
    std::vector<std::string> prefixes;
    // Each list has the name itself first and then the universal one, if there is another. V1,
    // ANDROID, HI and EN give 1 * 2 * 2 * 2 = 8 prefixes, beginning with V1_ANDROID_HI_EN and
    // V1_ALL_HI_EN and ending with V1_ALL_ANY_UNI. The locale weighs most in this order: the EN
    // prefixes all come before the UNI ones.
    for (const auto& locale : permutations.Locale().GetCompatiblePermutationNames()) {
        for (const auto& quality : permutations.Quality().GetCompatiblePermutationNames()) {
            for (const auto& platform : permutations.Platform().GetCompatiblePermutationNames()) {
                for (const auto& version : permutations.Version().GetCompatiblePermutationNames()) {
                    prefixes.push_back(fmt::format("{}_{}_{}_{}", version, platform, quality, locale));
                }
            }
        }
    }
    return prefixes;
}

std::vector<std::string> PackUtils::GetAllCompatiblePackNames(const PermutationSet& permutations,
                                                              const DesignationList& designations) {
    auto names = GetAllCompatiblePackPrefixes(permutations);
    const std::string ending = std::string(k_packPermutationSpacer) + designations.FullName();
    for (auto& name : names) name += ending;
    return names;
}

std::string PackUtils::GetAssetBundleFileRelativePathInPack(const std::string& name) {
    return InFolder(k_assetBundlesFolder, name);
}
std::string PackUtils::GetDataFileRelativePathInPack(const std::string& path) { return InFolder(k_dataFolder, path); }
std::string PackUtils::GetResourceRelativePathInRetainedResources(const std::string& path) {
    return InFolder(k_retainedResourcesFolder, path);
}

std::optional<PackInfo> PackUtils::CreatePackInfoForRawDirectory(const engine::Path& path, const std::string& packName,
                                                                 std::string_view virtualMount, int priority) {
    std::error_code error;
    if (!std::filesystem::is_directory(path, error)) {
        LogUtils::ErrorLog(fmt::format("Couldn't find directory at {} to create pack info", path.string()));
        return std::nullopt;
    }
    PackInfo info;
    info.Name = packName;
    info.DataFolder.clear();
    info.VirtualMap = std::make_unique<VirtualFolderInfo>();
    VirtualFolderInfo* mount = info.VirtualMap.get();
    for (const auto& part : ContentUtils::Split(virtualMount, ContentUtils::k_virtualFolderSeparator)) {
        // Blank parts add no level, so an empty mount puts the files at the top of the virtual
        // tree.
        if (part.find_first_not_of(" \t") != std::string::npos) mount = &mount->AddSubFolder(part);
    }
    FillFromDirectory(*mount, path, path, packName, priority);
    return info;
}

}  // namespace Velmora::Content
