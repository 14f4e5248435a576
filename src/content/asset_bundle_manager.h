#pragma once

#include <memory>
#include <set>
#include <string>
#include <unordered_map>

#include "content/asset_bundle.h"
#include "content/asset_loaders.h"
#include "content/packs/content_pack_manager.h"
#include "engine/base/task.h"

namespace Velmora::Content {

// An asset bundle that is open, and everything for which it must stay open.
class LoadedAssetBundle {
public:
    LoadedAssetBundle(std::string name, AssetBundleInfo info, std::shared_ptr<AssetBundle> bundle)
        : Name(std::move(name)), Info(std::move(info)), Bundle(std::move(bundle)) {}

    const std::string Name;
    const AssetBundleInfo Info;
    const std::shared_ptr<AssetBundle> Bundle;

    bool IsDependedUpon() const {
        return m_signalScope || !m_dependants.empty() || !m_countedAssets.empty() || m_loadsInFlight > 0;
    }
    bool IsSignalScope() const { return m_signalScope; }
    std::string LogName() const {
        return Info.UnobfuscatedName.empty() ? Name : fmt::format("{} ({})", Name, Info.UnobfuscatedName);
    }

private:
    friend class AssetBundleManager;

    std::set<std::string> m_dependants;    // loaded bundles that need this one
    std::map<Asset, int> m_countedAssets;  // how often each asset is out
    bool m_signalScope = false;            // stays until the next release signal
    int m_loadsInFlight = 0;
    bool m_isCheckDue = false;  // wanted to close while an asset was still being loaded
};
using LoadedAssetBundlePointer = std::shared_ptr<LoadedAssetBundle>;

// Opens the packs' asset bundles when something in them is wanted, with the bundles they need, and closes them again
// by the rules that their packs give.
class AssetBundleManager {
public:
    AssetBundleManager(ContentPackManager& packManager, AssetLoaders& loaders);

    // None, with an error in the log, when the asset can't be had.
    Asset LoadAsset(const VirtualResourceInfo& resource, std::type_index type);
    engine::Task<Asset> LoadAssetAsync(const VirtualResourceInfo& resource, std::type_index type, int priority);
    // Gives back an asset that was counted; false for all others.
    bool ReleaseAsset(const Asset& asset) { return RemoveCountedAssetFromLoadedAssetBundle(asset, false); }
    bool RemoveCountedAssetFromLoadedAssetBundle(const Asset& asset, bool logError);

    static bool IsVirtualResourceProcessableBySystem(const VirtualResourceInfo* resource, bool logError);
    LoadedAssetBundlePointer TryGetLoadedAssetBundle(const std::string& name) const;
    LoadedAssetBundlePointer GetOrLoadAssetBundle(const std::string& name);
    engine::Task<LoadedAssetBundlePointer> LoadAssetBundleAsync(std::string name, int priority);
    bool UnloadAssetBundle(const std::string& name);

    // Comes with every scene change, when nothing of the old scene is seen any more.
    void InvokeReleaseSignal();

private:
    void AddAssetBundleInfoFromPack(const PackPointer& pack);
    void RemoveAssetBundleInfoForPack(const PackPointer& pack);
    void CountAsset(const Asset& asset, const LoadedAssetBundlePointer& loaded);

    const AssetBundleInfo* FindInfo(const std::string& name) const { return m_assetBundleInfo.Find(name); }
    std::optional<engine::Path> FileOf(const std::string& name, const AssetBundleInfo& info,
                                       std::string_view doing) const;
    bool DependsOn(const std::string& name, const std::string& wanted, std::set<std::string>& visited) const;
    LoadedAssetBundlePointer Enter(const std::string& name, const AssetBundleInfo& info,
                                   std::shared_ptr<AssetBundle> bundle);
    void ReleaseDependencies(const std::string& name, const AssetBundleInfo& info, bool logMissing);
    void CheckForZeroReferenceCount(const LoadedAssetBundlePointer& loaded);
    void Unload(const LoadedAssetBundlePointer& loaded);
    void AfterAssetLoad(const LoadedAssetBundlePointer& loaded, const Asset& asset);
    engine::Task<Asset> LoadAssetAsync(std::string bundleName, std::string assetName, std::type_index type,
                                       int priority);

    ContentPackManager& m_packManager;
    AssetLoaders& m_loaders;
    engine::OrderedMap<std::string, AssetBundleInfo> m_assetBundleInfo;
    engine::OrderedMap<std::string, LoadedAssetBundlePointer> m_loadedAssetBundles;
    std::unordered_map<std::string, engine::Task<std::shared_ptr<AssetBundle>>> m_asyncLoadingAssetBundles;
    std::unordered_map<Asset, LoadedAssetBundlePointer> m_countedAssetsForAssetBundles;
};

}  // namespace Velmora::Content
