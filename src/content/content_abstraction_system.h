#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/asset_bundle_manager.h"
#include "content/asset_loaders.h"
#include "content/packs/content_pack_manager.h"
#include "content/virtual_folder_info.h"
#include "engine/base/task.h"

namespace Velmora::Content {

// The one door through which the game loads its content. Whoever wants something names its virtual path, and never
// learns whether it is a file of a downloaded pack, an asset in a bundle or built into the game.
// What can't be had is answered with nothing; a path that no pack has is no error. Main thread only.
class ContentAbstractionSystem {
public:
    ContentAbstractionSystem(ContentPackManager& packManager, AssetBundleManager& assetBundleManager,
                             AssetLoaders& loaders);

    const VirtualResourceInfo* GetVirtualResourceInfo(std::string_view path) const;
    bool CanLoadResourceAsAsset(std::string_view path) const;

    struct ListRules {
        bool full = false;  // names begin with the path
        bool recursive = false;
        bool includeAssets = true;
        bool includeData = true;
    };
    // None when there is no such folder.
    std::optional<std::vector<std::string>> GetResourceNamesAtPath(std::string_view path, ListRules rules) const;

    template <class T>
    std::shared_ptr<T> LoadAsset(std::string_view path) {
        return std::static_pointer_cast<T>(LoadAsset(path, typeid(T)));
    }
    // Of several loads that wait, the one with the higher priority is served first.
    template <class T>
    engine::Task<std::shared_ptr<T>> LoadAssetAsync(std::string path, int priority = 0) {
        const auto loading = LoadAssetAsync(std::move(path), typeid(T), priority);
        const Asset asset = co_await loading;
        co_return std::static_pointer_cast<T>(asset);
    }
    // Tells that one load of this asset is not needed any more. True when its bundle counts its assets.
    template <class T>
    bool ReleaseAsset(const std::shared_ptr<T>& asset) {
        return m_assetBundleManager.ReleaseAsset(ToAsset(asset));
    }
    // Comes when the old scene is hidden and the next one is not loaded yet.
    void InvokeReleaseSignal() { m_assetBundleManager.InvokeReleaseSignal(); }

    // Data files may also have been packed as assets; the caller can't tell.
    std::optional<std::string> LoadAllText(std::string_view path);
    std::optional<std::string> LoadAllBytes(std::string_view path);
    engine::Task<std::optional<std::string>> LoadAllTextAsync(std::string path);

    // Adds a tree that belongs to no pack.
    void AddToVirtualMap(const VirtualFolderInfo& appendMap);
    void ResetVirtualMap() { m_virtualMap = std::make_unique<VirtualFolderInfo>(); }
    std::string GetVirtualMapStructureString(bool showResources) const;
    std::string GetVirtualMapFolderString(std::string_view path, bool showResources, bool showSubFolders,
                                          bool recurse) const;

private:
    void OnPackAdded(const PackPointer& pack);
    void OnPackRemoved(const PackPointer& pack);

    Asset LoadAsset(std::string_view path, std::type_index type);
    engine::Task<Asset> LoadAssetAsync(std::string path, std::type_index type, int priority);
    // The file of a data resource; none, with an error in the log, when its pack has no such file.
    std::optional<engine::Path> FileOf(const VirtualResourceInfo& resource) const;

    ContentPackManager& m_packManager;
    AssetBundleManager& m_assetBundleManager;
    AssetLoaders& m_loaders;
    std::unique_ptr<VirtualFolderInfo> m_virtualMap;
};

}  // namespace Velmora::Content
