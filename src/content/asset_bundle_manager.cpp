/*
 * Opens asset bundles with the bundles they depend on, loads assets from them and closes them
 * again by their retention mode. Packs supply the descriptions, and a bundle is opened from its
 * description when it is first asked for. While it is open, its name stands in m_dependants of its
 * dependencies, and closing it takes the name out again, which may close those too. The async
 * paths wait in between, so after each wait they look again at what others have done meanwhile.
 */
#include "content/asset_bundle_manager.h"

#include "content/loading_queue.h"
#include "content/packs/pack_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

AssetBundleManager::AssetBundleManager(ContentPackManager& packManager, AssetLoaders& loaders)
    : m_packManager(packManager), m_loaders(loaders) {
    m_packManager.OnPackAdded.Add(this, &AssetBundleManager::AddAssetBundleInfoFromPack);
    m_packManager.OnPackRemoved.Add(this, &AssetBundleManager::RemoveAssetBundleInfoForPack);
}

void AssetBundleManager::AddAssetBundleInfoFromPack(const PackPointer& pack) {
    // The first pack to supply a name keeps it. If packs A and B both bring a bundle "x" and A
    // came first, B's is logged and skipped.
    for (const auto& [name, info] : pack->AssetBundles()) {
        if (const AssetBundleInfo* known = FindInfo(name)) {
            LogUtils::ErrorLog(
                fmt::format("Can't add AssetBundleInfo for {} ({}) in pack {} because {} has already been supplied "
                            "by {}",
                            name, info.UnobfuscatedName, pack->Name(), name, known->Pack->Name()));
            continue;
        }
        AssetBundleInfo& added = m_assetBundleInfo[name];
        // The pack and the mode are set on the manager's copy, so the pack's own description stays
        // as it is.
        added = info;
        added.Pack = pack;
        if (added.RetentionMode == AssetBundleRetentionMode::Unspecified) {
            added.RetentionMode = AssetBundleUtils::k_defaultAssetBundleRetentionMode;
        }
    }
}

void AssetBundleManager::RemoveAssetBundleInfoForPack(const PackPointer& pack) {
    for (const auto& [name, info] : pack->AssetBundles()) {
        const AssetBundleInfo* known = FindInfo(name);
        // Only the supplier may take the entry away: when B from such a pair goes, A's description
        // stays. Bundles that are already open are not closed here.
        if (known && known->Pack == pack) {
            m_assetBundleInfo.erase(name);
            continue;
        }
        LogUtils::ErrorLog(fmt::format(
            "Can't remove AssetBundleInfo for {} ({}) in pack {} because it {}", name, info.UnobfuscatedName,
            pack->Name(),
            known ? "was supplied by another pack " + known->Pack->Name() : "isn't tracked by the manager"));
    }
}

bool AssetBundleManager::IsVirtualResourceProcessableBySystem(const VirtualResourceInfo* resource, bool logError) {
    // The text doubles as the result, so it is put together even when it won't be logged. Each
    // check relies on the ones before it, since the later ones look inside the resource and its
    // AssetBundle.
    std::string problem;
    if (!resource) {
        problem = "Can't process null VirtualResourceInfo";
    } else if (resource->Type != VirtualResourceType::AssetBundleResource) {
        problem =
            fmt::format("Can't process asset from VirtualResourceInfo {} because its type {} isn't AssetBundleResource",
                        resource->Name, engine::EnumName(resource->Type));
    } else if (!resource->AssetBundle) {
        problem = fmt::format("Can't process asset from VirtualResourceInfo {} because its AssetBundle field is null",
                              resource->Name);
    } else if (resource->AssetBundle->Name.empty()) {
        problem =
            fmt::format("Can't process asset from VirtualResourceInfo {} because its AssetBundle.Name is null or empty",
                        resource->Name);
    }
    if (!problem.empty() && logError) LogUtils::ErrorLog(problem);
    return problem.empty();
}

LoadedAssetBundlePointer AssetBundleManager::TryGetLoadedAssetBundle(const std::string& name) const {
    const auto* found = m_loadedAssetBundles.Find(name);
    return found ? *found : nullptr;
}

std::optional<engine::Path> AssetBundleManager::FileOf(const std::string& name, const AssetBundleInfo& info,
                                                       std::string_view doing) const {
    // When the pack gives no path, the empty result is passed on without a message from here.
    auto file = info.Pack->GetFullPathForPackRelativePath(PackUtils::GetAssetBundleFileRelativePathInPack(name));
    std::error_code error;
    // With the error code, trouble in the file system counts as no file instead of throwing.
    if (file && !std::filesystem::is_regular_file(*file, error)) {
        LogUtils::ErrorLog(
            fmt::format("Can't {} AssetBundle {} because the file {} doesn't exist", doing, name, file->string()));
        return std::nullopt;
    }
    // Bundles that need each other would wait for each other for ever.
    std::set<std::string> visited;
    // For A that needs B, which needs A, the search from A reaches B, finds A among its
    // dependencies and answers true.
    if (file && DependsOn(name, name, visited)) {
        LogUtils::ErrorLog(
            fmt::format("Can't {} AssetBundle {} because its dependencies lead back to it", doing, name));
        return std::nullopt;
    }
    return file;
}

bool AssetBundleManager::DependsOn(const std::string& name, const std::string& wanted,
                                   std::set<std::string>& visited) const {
    const AssetBundleInfo* info = FindInfo(name);
    // Visiting each bundle once ends the search on circles that don't include the wanted one. With
    // A needing B, and B and C needing each other, the search for A stops at the second B and
    // answers false; the circle shows up when B itself is loaded. An unknown bundle has no
    // dependencies to follow.
    if (!info || !visited.insert(name).second) return false;
    for (const auto& dependency : info->Dependencies) {
        if (dependency == wanted || DependsOn(dependency, wanted, visited)) return true;
    }
    return false;
}

// Opens the dependencies first, by calling itself for each. One that fails is logged and the
// bundle is still opened, unlike in LoadAssetBundleAsync, which gives up then.
LoadedAssetBundlePointer AssetBundleManager::GetOrLoadAssetBundle(const std::string& name) {
    if (auto loaded = TryGetLoadedAssetBundle(name)) return loaded;
    const AssetBundleInfo* known = FindInfo(name);
    if (!known) {
        LogUtils::ErrorLog(fmt::format("Can't load AssetBundle {} because the manager has no AssetBundleInfo", name));
        return nullptr;
    }
    const AssetBundleInfo info = *known;
    const auto file = FileOf(name, info, "load");
    if (!file) return nullptr;

    for (const auto& dependency : info.Dependencies) {
        if (const auto loaded = GetOrLoadAssetBundle(dependency)) {
            // The mark is set before the bundle itself is open, so a failure further down has to
            // take it back.
            loaded->m_dependants.insert(name);
        } else {
            LogUtils::ErrorLog(fmt::format("Failed to load dependency {} for AssetBundle {} ({})", dependency, name,
                                           info.UnobfuscatedName));
        }
    }
    if (auto bundle = AssetBundle::LoadFromFile(*file)) return Enter(name, info, std::move(bundle));
    LogUtils::ErrorLog(
        fmt::format("Failed to load AssetBundle {} ({}) from file {}", name, info.UnobfuscatedName, file->string()));
    // Some dependencies may never have been opened, so their absence is not reported.
    ReleaseDependencies(name, info, false);
    return nullptr;
}

// The name is taken by value because the coroutine goes on after the caller's string may be gone.
engine::Task<LoadedAssetBundlePointer> AssetBundleManager::LoadAssetBundleAsync(std::string name, int priority) {
    const AssetBundleInfo* known = FindInfo(name);
    if (!known) {
        LogUtils::ErrorLog(
            fmt::format("Can't async load AssetBundle {} because the manager has no AssetBundleInfo", name));
        co_return nullptr;
    }
    // A copy, since the pack may be removed during a wait, and the entry would go with it.
    const AssetBundleInfo info = *known;
    const auto file = FileOf(name, info, "async load");
    if (!file) co_return nullptr;

    for (const auto& dependency : info.Dependencies) {
        // The dependencies are awaited one after the other, so those before a failing one already
        // carry the mark of this bundle.
        LoadedAssetBundlePointer loaded = TryGetLoadedAssetBundle(dependency);
        if (!loaded) {
            const auto loading = LoadAssetBundleAsync(dependency, 0);
            loaded = co_await loading;
        }
        if (loaded) {
            loaded->m_dependants.insert(name);
            continue;
        }
        LogUtils::ErrorLog(fmt::format("Failed to async load dependency {} for AssetBundle {} ({})", dependency, name,
                                       info.UnobfuscatedName));
        // If X was marked and Y then fails, X is let go again. But if somebody has opened this
        // bundle meanwhile, the marks belong to that one and must stay.
        if (!TryGetLoadedAssetBundle(name)) ReleaseDependencies(name, info, false);
        co_return nullptr;
    }

    // Whoever asks for the same bundle meanwhile waits for the same request.
    auto& request = m_asyncLoadingAssetBundles[name];
    if (!request.IsValid())
        request = LoadingQueue::Run(priority, [path = *file] { return AssetBundle::LoadFromFile(path); });
    // A copy, because the first waiter to go on erases the entry that the reference points to,
    // while others still wait.
    const auto ownRequest = request;
    std::shared_ptr<AssetBundle> bundle = co_await ownRequest;
    m_asyncLoadingAssetBundles.erase(name);

    // Another waiter or a direct load may have entered the bundle during the wait. Theirs is
    // returned and the archive opened here is dropped, so there is one LoadedAssetBundle for the
    // name and its counts stay together.
    if (auto loaded = TryGetLoadedAssetBundle(name)) co_return loaded;
    if (bundle) co_return Enter(name, info, std::move(bundle));
    LogUtils::ErrorLog(fmt::format("Failed to async load AssetBundle {} ({}) from file {}", name, info.UnobfuscatedName,
                                   file->string()));
    ReleaseDependencies(name, info, false);
    co_return nullptr;
}

// An entry of the same name would be replaced and its counts lost to the manager, so callers make
// sure first that none is open.
LoadedAssetBundlePointer AssetBundleManager::Enter(const std::string& name, const AssetBundleInfo& info,
                                                   std::shared_ptr<AssetBundle> bundle) {
    auto loaded = std::make_shared<LoadedAssetBundle>(name, info, std::move(bundle));
    // InvokeReleaseSignal picks bundles by this flag; in the other modes the signal passes them
    // by.
    loaded->m_signalScope = info.RetentionMode == AssetBundleRetentionMode::ReleaseOnSignal ||
                            info.RetentionMode == AssetBundleRetentionMode::ReleaseAndOnSignalAndKillAssets;
    m_loadedAssetBundles[name] = loaded;
    return loaded;
}

// Looks for an asset that somebody still has before it reads the file, so two callers that ask for
// the same name and type share one object. A type without a loader gives null without a message
// from here.
Asset AssetBundleManager::LoadAsset(const VirtualResourceInfo& resource, std::type_index type) {
    const auto* loader = m_loaders.Find(type);
    if (!loader || !IsVirtualResourceProcessableBySystem(&resource, true)) return nullptr;
    const std::string& bundleName = resource.AssetBundle->Name;
    const auto loaded = GetOrLoadAssetBundle(bundleName);
    if (!loaded) {
        LogUtils::ErrorLog(fmt::format("Failed to load AssetBundle {}", bundleName));
        return nullptr;
    }
    Asset asset = loaded->Bundle->FindMade(resource.FileSystemPath, type);
    if (!asset) {
        if (auto file = loaded->Bundle->Read(resource.FileSystemPath))
            asset = AssetLoaders::Load(*loader, std::move(*file));
        if (asset) loaded->Bundle->RememberMade(resource.FileSystemPath, type, asset);
        else
            LogUtils::ErrorLog(
                fmt::format("Failed to load asset {} from AssetBundle {}", resource.FileSystemPath, loaded->LogName()));
    }
    // Called also when the asset failed, as the bundle may have been opened just for it and has to
    // get its chance to close.
    AfterAssetLoad(loaded, asset);
    return asset;
}

// Not a coroutine itself: it copies the names out of the resource before it returns, so the
// resource need not outlive the call. For an unusable one the task is complete at once, with null.
engine::Task<Asset> AssetBundleManager::LoadAssetAsync(const VirtualResourceInfo& resource, std::type_index type,
                                                       int priority) {
    if (IsVirtualResourceProcessableBySystem(&resource, true)) {
        return LoadAssetAsync(resource.AssetBundle->Name, resource.FileSystemPath, type, priority);
    }
    engine::TaskSource<Asset> nothing;
    nothing.Complete(nullptr);
    return nothing.GetTask();
}

engine::Task<Asset> AssetBundleManager::LoadAssetAsync(std::string bundleName, std::string assetName,
                                                       std::type_index type, int priority) {
    const auto* loader = m_loaders.Find(type);
    if (!loader) co_return nullptr;
    LoadedAssetBundlePointer loaded = TryGetLoadedAssetBundle(bundleName);
    if (!loaded) {
        const auto loading = LoadAssetBundleAsync(bundleName, priority);
        loaded = co_await loading;
    }
    if (!loaded) {
        LogUtils::ErrorLog(fmt::format("Failed to load AssetBundle {}", bundleName));
        co_return nullptr;
    }

    Asset asset = loaded->Bundle->FindMade(assetName, type);
    if (!asset) {
        // Counted, so that a release signal that comes meanwhile does not close the bundle underneath.
        ++loaded->m_loadsInFlight;
        AssetLoaders::Finish finish;
        try {
            const auto reading =
                LoadingQueue::Run(priority, [bundle = loaded->Bundle, assetName, loader]() -> AssetLoaders::Finish {
                    auto file = bundle->Read(assetName);
                    // An empty Finish stands for an unreadable file; the asset then stays null and
                    // is logged below.
                    if (!file) return {};
                    // A loader that is fit for workers does its first part within the job, and
                    // only the returned Finish runs after the wait. For the others the job just
                    // reads the bytes, and both parts run after it.
                    if (loader->isForWorkers) return loader->begin(std::move(*file));
                    return [loader, kept = std::move(*file)] { return loader->begin(kept)(); };
                });
            finish = co_await reading;
            // Somebody else may have made it by now.
            asset = loaded->Bundle->FindMade(assetName, type);
            if (!asset && finish) asset = finish();
        } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, assetName); }
        // Must come before AfterAssetLoad, whose check would otherwise still find this load in
        // flight.
        --loaded->m_loadsInFlight;
        if (asset) loaded->Bundle->RememberMade(assetName, type, asset);
        else
            LogUtils::ErrorLog(
                fmt::format("Failed to load asset {} from AssetBundle {}", assetName, loaded->LogName()));
    }
    AfterAssetLoad(loaded, asset);
    co_return asset;
}

void AssetBundleManager::AfterAssetLoad(const LoadedAssetBundlePointer& loaded, const Asset& asset) {
    const auto mode = loaded->Info.RetentionMode;
    // A counted asset holds its bundle from now on, so there is nothing to close. In the same mode
    // a failed load goes on to the check, since it may leave the bundle without any use.
    if (mode == AssetBundleRetentionMode::ReferenceCount && asset) return CountAsset(asset, loaded);
    // In the other modes a check follows only if one was put off. If the signal comes during a
    // load, the check notes itself as due, and the end of that load brings it up again here.
    const bool mayCloseNow = mode == AssetBundleRetentionMode::ImmediateRelease ||
                             mode == AssetBundleRetentionMode::ReferenceCount || loaded->m_isCheckDue;
    if (mayCloseNow) CheckForZeroReferenceCount(loaded);
}

void AssetBundleManager::CountAsset(const Asset& asset, const LoadedAssetBundlePointer& loaded) {
    // An asset stays bound to the bundle that it was first counted for, and further loads raise
    // the count there. Three loads need three calls of RemoveCountedAssetFromLoadedAssetBundle.
    const auto& bound = m_countedAssetsForAssetBundles.try_emplace(asset, loaded).first->second;
    ++bound->m_countedAssets[asset];
}

bool AssetBundleManager::RemoveCountedAssetFromLoadedAssetBundle(const Asset& asset, bool logError) {
    const auto found = m_countedAssetsForAssetBundles.find(asset);
    if (found == m_countedAssetsForAssetBundles.end()) {
        if (logError) LogUtils::ErrorLog("Asset not tracked in a LoadedAssetBundle");
        return false;
    }
    // A pointer of its own, since the entry that holds the other one is erased before the last
    // check needs it.
    const LoadedAssetBundlePointer loaded = found->second;
    const auto counted = loaded->m_countedAssets.find(asset);
    // From a count of 2, the first call leaves 1 and changes nothing else. The second reaches 0,
    // takes the asset out of both maps and lets the bundle close if nothing else needs it. The two
    // maps are changed together, so the asset is found in this one as well.
    if (--counted->second > 0) return true;
    loaded->m_countedAssets.erase(counted);
    m_countedAssetsForAssetBundles.erase(found);
    CheckForZeroReferenceCount(loaded);
    return true;
}

void AssetBundleManager::CheckForZeroReferenceCount(const LoadedAssetBundlePointer& loaded) {
    // Remembers that somebody wanted to close the bundle during a load. Without loads in flight it
    // clears an older note, as this check settles it.
    loaded->m_isCheckDue = loaded->m_loadsInFlight > 0;
    if (!loaded->IsDependedUpon()) Unload(loaded);
}

void AssetBundleManager::ReleaseDependencies(const std::string& name, const AssetBundleInfo& info, bool logMissing) {
    for (const auto& dependency : info.Dependencies) {
        if (const auto loaded = TryGetLoadedAssetBundle(dependency)) {
            // Only a bundle that really carried the mark is checked, so calling this twice for the
            // same name does no more than once. Closing a dependency releases its own in turn:
            // when A goes, B may follow and then C, until one is still needed by something else.
            if (loaded->m_dependants.erase(name) > 0) CheckForZeroReferenceCount(loaded);
        } else if (logMissing) {
            LogUtils::ErrorLog(fmt::format(
                "Failed to decrement dependency for {} on {} because the dependency isn't loaded", name, dependency));
        }
    }
}

// Closes the bundle at once, without asking whether others depend on it. Whoever has a pointer to
// it keeps the object, but the manager no longer hands it out.
bool AssetBundleManager::UnloadAssetBundle(const std::string& name) {
    if (const auto loaded = TryGetLoadedAssetBundle(name)) {
        Unload(loaded);
        return true;
    }
    LogUtils::ErrorLog(fmt::format("Can't unload AssetBundle {} because the AssetBundle isn't loaded", name));
    return false;
}

void AssetBundleManager::Unload(const LoadedAssetBundlePointer& loaded) {
    // Compares the pointers and not just the names, because another bundle may have been opened
    // under this name since.
    if (TryGetLoadedAssetBundle(loaded->Name) != loaded) return;  // closed already
    // Callers must pass a pointer of their own and not the one in the map, which is destroyed
    // here. The entry goes before the dependencies are released, so that a call that leads back
    // here finds the bundle closed.
    m_loadedAssetBundles.erase(loaded->Name);
    // Counted assets go when whoever uses them lets go of them.
    for (const auto& [asset, count] : loaded->m_countedAssets) m_countedAssetsForAssetBundles.erase(asset);
    loaded->m_countedAssets.clear();
    ReleaseDependencies(loaded->Name, loaded->Info, true);
}

void AssetBundleManager::InvokeReleaseSignal() {
    // Collected first, because closing a bundle changes the map and would break a loop over it.
    // The pointers also keep bundles alive that an earlier one in the list has closed along with
    // itself; Unload then returns early for them.
    std::vector<LoadedAssetBundlePointer> waiting;
    for (const auto& [name, loaded] : m_loadedAssetBundles) {
        if (loaded->IsSignalScope()) waiting.push_back(loaded);
    }
    for (const auto& loaded : waiting) {
        // The signal works once for each opened bundle. What still depends on it keeps it open,
        // and it closes with the last of these; if it is opened anew, Enter sets the flag again.
        loaded->m_signalScope = false;
        CheckForZeroReferenceCount(loaded);
    }
}

}  // namespace Velmora::Content
