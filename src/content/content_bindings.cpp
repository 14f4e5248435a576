#include "content/content_bindings.h"

#include <algorithm>

#include "content/asset_resolution.h"
#include "content/cached_resource_provider.h"
#include "content/content_abstraction_system.h"
#include "core/utils/startup_work.h"

namespace Velmora::Content {

namespace {

std::vector<engine::Path> ShippedPacks() {
    std::vector<engine::Path> packs;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(engine::Folders::Content() / "packs", error)) {
        if (entry.is_directory()) packs.push_back(entry.path());
    }
    std::sort(packs.begin(), packs.end());
    return packs;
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
    container.Get<StartupWork>().CallAt("InitializeDLCService", [&container] { MountShippedPacks(container); });
}

bool AreShippedPacksWhole(engine::Container& container) {
    const std::vector<engine::Path> packs = ShippedPacks();
    return !packs.empty() && std::all_of(packs.begin(), packs.end(), [&container](const engine::Path& pack) {
        return container.Get<ContentPackManager>().HasPack(pack.filename().string());
    });
}

void MountShippedPacks(engine::Container& container) {
    // Made first, since it hears of packs only from then on.
    container.Get<ContentAbstractionSystem>();
    for (const auto& pack : ShippedPacks()) container.Get<ContentPackManager>().AddPackWithPath(pack);
}

}  // namespace Velmora::Content
