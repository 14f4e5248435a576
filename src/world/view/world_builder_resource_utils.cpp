/*
 * Each path here is put together by plain text work around an abstract path, without touching the
 * disk or keeping any state. The Resolve functions put a fixed root, sometimes a quality folder,
 * and an extension around it, and ConvertBasePathToAbstractPath takes a project path apart again.
 * Paths that already name a quality are turned into another by swapping the folder's text. All of
 * these get that folder from ResolveQualityPermutation, so its spelling has to change in one place
 * only.
 */
#include "world/view/world_builder_resource_utils.h"

#include <algorithm>

#include <fmt/format.h>

#include "content/packs/content_utils.h"

namespace Velmora {

using Content::ContentQuality;
using Content::ContentUtils;

namespace {

// Goes on searching behind the inserted text, so the loop also ends when the new text contains the
// old one. The old text must not be empty, since that would be found again at each step.
std::string Replace(std::string text, const std::string& old, const std::string& with) {
    for (auto at = text.find(old); at != std::string::npos; at = text.find(old, at + with.size()))
        text.replace(at, old.size(), with);
    return text;
}

}  // namespace

std::string WorldBuilderResourceUtils::GetAbstractPathFromLibrary(const std::string& resourceID,
                                                                  const WorldBuilderResourceDataLibrary& library) {
    const WorldBuilderResourceData* data = library.resourceData.TryGet(resourceID);
    return data ? data->resourceID : std::string{};
}

std::string WorldBuilderResourceUtils::ResolveWorldEntityVirtualPath(const std::string& abstractPath) {
    return fmt::format("WORLD/ASSETS/PLOTS/{}.prefab", abstractPath);
}

std::string WorldBuilderResourceUtils::ResolveTerrainVirtualPath(const std::string& abstractPath) {
    return fmt::format("WORLD/ASSETS/PLOTS/{}.png", abstractPath);
}

std::string WorldBuilderResourceUtils::ResolveWorldEntityResourcePath(const std::string& abstractPath) {
    // Only the first folder gets the underscore, and there is no extension: "Inn/STOVE" becomes
    // "_WORLD/_ASSETS/_PLOTS/_Inn/STOVE".
    return "_WORLD/_ASSETS/_PLOTS/_" + abstractPath;
}

std::string WorldBuilderResourceUtils::ResolveTerrainResourcePath(const std::string& abstractPath) {
    return ResolveWorldEntityResourcePath(abstractPath);
}

std::string WorldBuilderResourceUtils::ResolveWorldEntityAssetDatabasePath(const std::string& abstractPath) {
    return fmt::format("{}_{}.prefab", WorldBuilderAssetRootFolder, abstractPath);
}

std::string WorldBuilderResourceUtils::ResolveQualityEntityAssetDatabasePath(const std::string& abstractPath,
                                                                             ContentQuality quality) {
    // The root already ends in a slash, so the quality folder follows directly: "Inn/STOVE" in
    // high quality ends in "_PLOTS/Q_HI/_Inn/STOVE.prefab".
    return fmt::format("{}{}/_{}.prefab", WorldBuilderAssetRootFolder, ResolveQualityPermutation(quality),
                       abstractPath);
}

std::string WorldBuilderResourceUtils::ResolveQualityTerrainAssetDatabasePath(const std::string& abstractPath,
                                                                              ContentQuality quality) {
    return fmt::format("{}{}/_{}.png", WorldBuilderAssetRootFolder, ResolveQualityPermutation(quality), abstractPath);
}

std::string WorldBuilderResourceUtils::ConvertBasePathToAbstractPath(std::string assetPath, char separator) {
    std::ranges::replace(assetPath, ContentUtils::SystemDirectorySeparator, separator);
    const auto parts = ContentUtils::Split(assetPath, '/');
    // The last part is the file's name. It also bounds the search below, so that a file called
    // "_PLOTS" isn't taken for the folder.
    const auto file = std::prev(parts.end());
    std::string folders;
    // Without a "_PLOTS" folder the search stops at the file, no folders are collected, and the
    // bare file name is left.
    for (auto part = std::find(parts.begin(), file, "_PLOTS"); part != file; ++part)
        if (*part != "_PLOTS") folders += *part + separator;
    // Only the folders are reformatted. The file name stays as it is, up to its last dot, or whole
    // if it has none.
    return ContentUtils::ReformatPathAsVirtual(folders) + file->substr(0, file->rfind('.'));
}

std::string WorldBuilderResourceUtils::ResolveQualityPermutation(ContentQuality quality) {
    return fmt::format("Q_{}", Content::QualityUtils::GetPermutationForContentQuality(quality));
}

std::string WorldBuilderResourceUtils::ConvertDefaultQualityToQualityAssetDatabasePath(const std::string& assetPath,
                                                                                       ContentQuality quality) {
    // A path without the high folder comes back unchanged.
    return Replace(assetPath, ResolveQualityPermutation(ContentQuality::High), ResolveQualityPermutation(quality));
}

bool WorldBuilderResourceUtils::IsDefaultQualityAssetPath(const std::string& assetPath) {
    return assetPath.find(ResolveQualityPermutation(ContentQuality::High)) != std::string::npos;
}

std::string WorldBuilderResourceUtils::GetDefaultQualityPath(const std::string& assetPath) {
    const std::string high = ResolveQualityPermutation(ContentQuality::High);
    // A path that is already in high quality passes through both steps untouched.
    return Replace(Replace(assetPath, ResolveQualityPermutation(ContentQuality::Low), high),
                   ResolveQualityPermutation(ContentQuality::Medium), high);
}

}  // namespace Velmora
