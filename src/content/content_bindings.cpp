/*
 * Binds the content services and mounts the packs that lie in the "packs" folder next to the
 * game's other content. Mounting is put off to a named point of the startup work, and
 * AreShippedPacksWhole can afterwards compare the folder with what was mounted. It looks for the
 * data files and bundles of each pack, or for the listed archives when the folder holds no packs.
 */
#include "content/content_bindings.h"

#include <algorithm>

#include "content/asset_resolution.h"
#include "content/build_info_provider.h"
#include "content/cached_resource_provider.h"
#include "content/content_abstraction_system.h"
#include "content/kzr_world_builder_lod_resolver.h"
#include "content/packs/pack_utils.h"
#include "core/utils/log_utils.h"
#include "core/utils/startup_work.h"

namespace Velmora::Content {

namespace {

std::vector<engine::Path> ShippedPacks() {
    std::vector<engine::Path> packs;
    // With an error code, a missing folder yields an empty list instead of an exception.
    // AreShippedPacksWhole then turns to the archives.
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(engine::Folders::Content() / "packs", error)) {
        if (entry.is_directory()) packs.push_back(entry.path());
    }
    // Directory order is unspecified; sorting gives the same mounting order at each start.
    std::sort(packs.begin(), packs.end());
    return packs;
}

// No path at all gives false without a line in the log; a path that leads to no regular file is
// logged.
bool IsThere(const std::optional<engine::Path>& file) {
    std::error_code error;
    const bool isThere = file && std::filesystem::is_regular_file(*file, error);
    if (file && !isThere) LogUtils::ErrorLog(fmt::format("{} is missing", file->string()));
    return isThere;
}

// Walks the folder tree and stops at the first missing file, so the log names that one and not
// those after it.
bool HasAllData(const Pack& pack, const VirtualFolderInfo& folder) {
    return std::ranges::all_of(folder.VirtualResources,
                               [&pack](const auto& resource) {
                                   // Other types pass here, as they have no data file of their
                                   // own; bundle files are checked in HasAllFiles.
                                   return resource.second->Type != VirtualResourceType::ConventionalData ||
                                          IsThere(pack.GetDataFile(*resource.second));
                               }) &&
           std::ranges::all_of(folder.VirtualSubFolders,
                               [&pack](const auto& inner) { return HasAllData(pack, *inner.second); });
}

bool HasAllFiles(const Pack& pack) {
    const auto hasBundle = [&pack](const auto& bundle) {
        return IsThere(
            pack.GetFullPathForPackRelativePath(PackUtils::GetAssetBundleFileRelativePathInPack(bundle.first)));
    };
    return pack.VirtualMap() && HasAllData(pack, *pack.VirtualMap()) &&
           std::ranges::all_of(pack.AssetBundles(), hasBundle);
}

// A small package brings them along packed.
bool HasShippedArchives(engine::Container& container) {
    auto* builds = container.Find<KZRBuildInfoProvider>();
    const KZRPostBuildInfo* build = builds ? builds->GetPostBuildInfo() : nullptr;
    // Called when no pack folder was found, so a build that lists no archives either has nothing
    // to show and counts as not whole.
    if (!build || build->PrePackedZips.empty()) return false;
    const std::vector<std::string> shipped = engine::Resources::List("PrePackedContent");
    return std::ranges::all_of(build->PrePackedZips, [&shipped](const std::string& archive) {
        // The binary search needs the resource list in sorted order. An archive "a.zip" is looked
        // up as "PrePackedContent/a.zip".
        const bool isThere = std::ranges::binary_search(shipped, "PrePackedContent/" + archive);
        if (!isThere) LogUtils::ErrorLog(archive + " is missing from the package");
        return isThere;
    });
}

}  // namespace

void BindContent(engine::Container& container) {
    container.Single<ContentPackManager>();
    container.Single<ContentPatchManager>();
    container.Single<AssetLoaders>();
    container.Single<AssetBundleManager>();
    container.Single<ContentAbstractionSystem>();
    container.Single<ResolvedAssetProvider>();
    container.Single<CachedResourceProvider>();
    container.Single<KZRWorldBuilderLODResolver>();
    // The call comes later and holds the container by reference, so the container must still exist
    // then.
    container.Get<StartupWork>().CallAt("InitializeDLCService", [&container] { MountShippedPacks(container); });
}

bool AreShippedPacksWhole(engine::Container& container) {
    const std::vector<engine::Path> packs = ShippedPacks();
    if (packs.empty()) return HasShippedArchives(container);
    return std::all_of(packs.begin(), packs.end(), [&container](const engine::Path& pack) {
        // The folder's name serves as the pack's name. A pack that wasn't mounted is not found and
        // gives false, so this has to run after MountShippedPacks.
        const PackPointer found = container.Get<ContentPackManager>().GetPack(pack.filename().string());
        return found && HasAllFiles(*found);
    });
}

void MountShippedPacks(engine::Container& container) {
    // Made first, since it hears of packs only from then on.
    container.Get<ContentAbstractionSystem>();
    auto& packs = container.Get<ContentPackManager>();
    for (const auto& pack : ShippedPacks()) {
        // A game that starts again has them.
        if (!packs.HasPack(pack.filename().string())) packs.AddPackWithPath(pack);
    }
}

}  // namespace Velmora::Content
