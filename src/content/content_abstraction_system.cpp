/*
 * Answers requests for content by virtual path from one merged tree of folders, which follows the
 * packs as they are added and removed. A lookup finds the resource, a check decides whether it may
 * serve as an asset or as data, and its type then picks the source: a bundle, a built-in file or a
 * data file of its pack. Data that was packed as an asset is loaded as a TextAsset, copied out and
 * released. The async methods take the same branches, with their own file reads handed to
 * LoadingQueue.
 */
#include "content/content_abstraction_system.h"

#include "content/loading_queue.h"
#include "content/text_encoding.h"
#include "content/virtual_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// Lists a folder's own resources before going down into its subfolders. The prefix grows on the
// way: with prefix "a/" and subfolder "b", a resource "c" there is listed as "a/b/c".
void AddNames(const VirtualFolderInfo& folder, const std::string& prefix,
              const ContentAbstractionSystem::ListRules& rules, std::vector<std::string>& names) {
    for (const auto& [name, resource] : folder.VirtualResources) {
        // A resource that can be loaded both ways is still listed once.
        const bool isWanted =
            (rules.includeAssets && resource->CanLoadAsAsset()) || (rules.includeData && resource->CanLoadAsData());
        if (isWanted) names.push_back(prefix + name);
    }
    if (!rules.recursive) return;
    for (const auto& [name, subFolder] : folder.VirtualSubFolders)
        AddNames(*subFolder, prefix + name + "/", rules, names);
}

bool CheckIsAsset(std::string_view path, const VirtualResourceInfo& resource) {
    if (resource.CanLoadAsAsset()) return true;
    LogUtils::ErrorLog(
        fmt::format("resource {} is of type {} and not an engine asset", path, engine::EnumName(resource.Type)));
    return false;
}

bool CheckIsData(std::string_view path, const VirtualResourceInfo& resource) {
    if (resource.CanLoadAsData()) return true;
    LogUtils::ErrorLog(
        fmt::format("resource {} is not Conventional Data and cannot be simulated as Conventional Data (type: {}  "
                    "extension: {})",
                    path, engine::EnumName(resource.Type), resource.Extension()));
    return false;
}

}  // namespace

ContentAbstractionSystem::ContentAbstractionSystem(ContentPackManager& packManager,
                                                   AssetBundleManager& assetBundleManager, AssetLoaders& loaders)
    : m_packManager(packManager), m_assetBundleManager(assetBundleManager), m_loaders(loaders) {
    // The tree must exist before the handlers are added, since both of them dereference it. It
    // starts empty, and packs added before this point are not merged here.
    ResetVirtualMap();
    m_packManager.OnPackAdded.Add(this, &ContentAbstractionSystem::OnPackAdded);
    m_packManager.OnPackRemoved.Add(this, &ContentAbstractionSystem::OnPackRemoved);
}

void ContentAbstractionSystem::OnPackAdded(const PackPointer& pack) {
    m_virtualMap->Merge(pack->VirtualMap(), VirtualConflictMode::FailOnEqualPriority);
}
void ContentAbstractionSystem::OnPackRemoved(const PackPointer& pack) { m_virtualMap->Remove(pack->VirtualMap()); }
void ContentAbstractionSystem::AddToVirtualMap(const VirtualFolderInfo& appendMap) {
    m_virtualMap->Merge(&appendMap, VirtualConflictMode::FailOnEqualPriority);
}

const VirtualResourceInfo* ContentAbstractionSystem::GetVirtualResourceInfo(std::string_view path) const {
    return BaseUtils::GetResource(*m_virtualMap, path);
}

bool ContentAbstractionSystem::CanLoadResourceAsAsset(std::string_view path) const {
    const auto* resource = GetVirtualResourceInfo(path);
    return resource && resource->CanLoadAsAsset();
}

std::optional<std::vector<std::string>> ContentAbstractionSystem::GetResourceNamesAtPath(std::string_view path,
                                                                                         ListRules rules) const {
    const VirtualFolderInfo* folder = BaseUtils::GetFolder(*m_virtualMap, path);
    if (!folder) return std::nullopt;
    std::vector<std::string> names;
    // With full rules, "x" in "a/b" is listed as "a/b/x". The root has an empty path and gets no
    // prefix, or its names would begin with a slash.
    AddNames(*folder, rules.full && !path.empty() ? fmt::format("{}/", path) : std::string{}, rules, names);
    return names;
}

std::string ContentAbstractionSystem::GetVirtualMapStructureString(bool showResources) const {
    return GetVirtualMapFolderString({}, showResources, true, true);
}

std::string ContentAbstractionSystem::GetVirtualMapFolderString(std::string_view path, bool showResources,
                                                                bool showSubFolders, bool recurse) const {
    const VirtualFolderInfo* folder = BaseUtils::GetFolder(*m_virtualMap, path);
    return folder ? folder->GetStructureString({}, showResources, showSubFolders, recurse) : std::string{};
}

Asset ContentAbstractionSystem::LoadAsset(std::string_view path, std::type_index type) {
    const auto* resource = GetVirtualResourceInfo(path);
    if (!resource || !CheckIsAsset(path, *resource)) return nullptr;
    if (resource->Type == VirtualResourceType::AssetBundleResource)
        return m_assetBundleManager.LoadAsset(*resource, type);

    // What is no bundle resource is read from its own path by the loader for the wanted type. A
    // type without a loader, or a file that can't be read, gives null.
    const auto* loader = m_loaders.Find(type);
    auto file = loader ? AssetLoaders::ReadBuiltInFile(resource->FileSystemPath, *loader) : std::nullopt;
    return file ? AssetLoaders::Load(*loader, std::move(*file)) : nullptr;
}

// The path is taken by value so that the coroutine owns it; a view could dangle once the caller
// goes on during a wait.
engine::Task<Asset> ContentAbstractionSystem::LoadAssetAsync(std::string path, std::type_index type, int priority) {
    const auto* resource = GetVirtualResourceInfo(path);
    if (!resource || !CheckIsAsset(path, *resource)) co_return nullptr;
    if (resource->Type == VirtualResourceType::AssetBundleResource) {
        const auto loading = m_assetBundleManager.LoadAssetAsync(*resource, type, priority);
        co_return co_await loading;
    }
    const auto* loader = m_loaders.Find(type);
    if (!loader) co_return nullptr;
    // The job gets its own copy of the path, so it needn't reach into the virtual map, which may
    // change while it waits. The loader is passed as a pointer and has to stay registered until
    // the load is done.
    const auto reading = LoadingQueue::Run(priority, [builtInPath = resource->FileSystemPath, loader] {
        return AssetLoaders::ReadBuiltInFile(builtInPath, *loader);
    });
    // Only the reading is queued; the asset is made from the bytes after the wait. The resource is
    // not used from here on, as its pack may be gone by then.
    auto file = co_await reading;
    co_return file ? AssetLoaders::Load(*loader, std::move(*file)) : nullptr;
}

std::optional<engine::Path> ContentAbstractionSystem::FileOf(const VirtualResourceInfo& resource) const {
    const PackPointer pack = m_packManager.GetPack(resource.Pack);
    if (pack) return pack->GetDataFile(resource);
    LogUtils::ErrorLog(fmt::format("resource {} belongs to pack {}, which is not there", resource.Name, resource.Pack));
    return std::nullopt;
}

std::optional<std::string> ContentAbstractionSystem::LoadAllBytes(std::string_view path) {
    const auto* resource = GetVirtualResourceInfo(path);
    if (!resource || !CheckIsData(path, *resource)) return std::nullopt;
    if (resource->Type == VirtualResourceType::ConventionalData) {
        const auto file = FileOf(*resource);
        auto bytes = file ? engine::Files::Read(*file) : std::nullopt;
        // Without a file there is nothing to add here: FileOf has already logged a missing pack.
        if (file && !bytes) LogUtils::ErrorLog(fmt::format("{} can't be read from {}", path, file->string()));
        return bytes;
    }
    const auto text = LoadAsset<TextAsset>(path);
    if (!text) {
        LogUtils::ErrorLog(fmt::format("{} failed to load as a text asset to be simulated as Conventional Data", path));
        return std::nullopt;
    }
    // The bytes are copied before the asset is given back. The release matches the load above;
    // without it, a bundle that counts its assets would go on counting this one.
    auto bytes = text->bytes;
    ReleaseAsset(text);
    return bytes;
}

std::optional<std::string> ContentAbstractionSystem::LoadAllText(std::string_view path) {
    auto bytes = LoadAllBytes(path);
    // Only a failed load gives none; an empty file still counts as found.
    return bytes ? std::optional(DecodeText(std::move(*bytes))) : std::nullopt;
}

engine::Task<std::optional<std::string>> ContentAbstractionSystem::LoadAllTextAsync(std::string path) {
    const auto* resource = GetVirtualResourceInfo(path);
    if (!resource || !CheckIsData(path, *resource)) co_return std::nullopt;
    if (resource->Type == VirtualResourceType::ConventionalData) {
        const auto file = FileOf(*resource);
        if (!file) co_return std::nullopt;
        // Reading and decoding both happen in the job, on a copy of the file's path. The original
        // stays in the coroutine for the error message below.
        const auto reading = LoadingQueue::Run(0, [file = *file]() -> std::optional<std::string> {
            auto bytes = engine::Files::Read(file);
            return bytes ? std::optional(DecodeText(std::move(*bytes))) : std::nullopt;
        });
        auto text = co_await reading;
        if (!text) LogUtils::ErrorLog(fmt::format("{} can't be read from {}", path, file->string()));
        co_return text;
    }
    // The path is copied, not moved, because the error message still needs it after the wait.
    const auto loading = LoadAssetAsync<TextAsset>(path);
    const auto asset = co_await loading;
    if (!asset) {
        LogUtils::ErrorLog(
            fmt::format("{} failed to asynchronously load as a text asset to be simulated as Conventional Data", path));
        co_return std::nullopt;
    }
    // Decoded before the release, while this load still holds the asset.
    auto text = DecodeText(asset->bytes);
    ReleaseAsset(asset);
    co_return text;
}

}  // namespace Velmora::Content
