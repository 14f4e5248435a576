#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

class VirtualFolderInfo;

// How a resource is loaded.
enum class VirtualResourceType {
    ConventionalData,     // a plain file in the "Data" folder of its pack
    AssetBundleResource,  // an asset inside one of the packs' asset bundles
    Resources             // built into the game
};
DESCRIBE_ENUM(VirtualResourceType, ConventionalData, AssetBundleResource, Resources)

// What a merge does with a resource whose name is there already.
enum class VirtualConflictMode { PrioritizeIncoming, PrioritizeExisting, FailOnEqualPriority, FailOnExisting };

// One file of the virtual tree: where its content really lies, and which pack brought it.
// Several packs may bring the same file; the one of the highest priority is seen and hides the others.
struct VirtualResourceInfo {
    struct AssetBundleInfo {
        std::string Name;
        DESCRIBE(AssetBundleInfo, (), Name)
    };

    std::string Name;            // with its extension
    std::string FileSystemPath;  // in the terms of its type: a path inside "Data", an asset's name, a resource path
    VirtualResourceType Type = VirtualResourceType::ConventionalData;
    std::string Pack;
    int Priority = 0;
    std::optional<AssetBundleInfo> AssetBundle;
    VirtualFolderInfo* VirtualFolder = nullptr;
    std::unique_ptr<VirtualResourceInfo> Hides;

    VirtualResourceInfo() = default;
    // Copies what it hides as well, so that the two share nothing.
    VirtualResourceInfo(const VirtualResourceInfo& other);
    VirtualResourceInfo(VirtualResourceInfo&&) noexcept = default;
    VirtualResourceInfo& operator=(VirtualResourceInfo&&) noexcept = default;

    std::string_view NameWithoutExtension() const;
    // Without the dot; empty when there is none.
    std::string_view Extension() const;
    bool CanLoadAsAsset() const;
    bool CanLoadAsData() const;
    std::string GetStructureString() const;

    DESCRIBE(VirtualResourceInfo, (), Name, FileSystemPath, Type, Pack, Priority, AssetBundle)
};

// A folder of the virtual tree through which every asset and data file of the game is found.
// Each pack describes its own content as such a tree; packs that come and go are merged into the game's tree and
// taken out of it again. Paths look like "WORLD/PlotPacks.json": exact, and without a slash in front.
class VirtualFolderInfo {
public:
    using Folders = engine::OrderedMap<std::string, std::unique_ptr<VirtualFolderInfo>>;
    using Resources = engine::OrderedMap<std::string, std::unique_ptr<VirtualResourceInfo>>;

    std::string Name;
    std::string FileSystemPath;
    VirtualFolderInfo* VirtualParent = nullptr;
    Folders VirtualSubFolders;
    Resources VirtualResources;  // the visible one of each name

    VirtualFolderInfo() = default;
    explicit VirtualFolderInfo(std::string name, VirtualFolderInfo* parent = nullptr)
        : Name(std::move(name)), VirtualParent(parent) {}
    VirtualFolderInfo(const VirtualFolderInfo&) = delete;
    VirtualFolderInfo& operator=(const VirtualFolderInfo&) = delete;

    bool Empty() const { return VirtualSubFolders.empty() && VirtualResources.empty(); }
    VirtualFolderInfo* GetSubFolder(std::string_view name) const;
    VirtualResourceInfo* GetResource(std::string_view name) const;
    VirtualFolderInfo& AddSubFolder(const std::string& name);
    VirtualResourceInfo& AddResource(VirtualResourceInfo resource);

    // Takes in copies of everything in another tree. A conflict is logged and leaves that one resource out;
    // the result then is false. `test` only checks.
    bool Merge(const VirtualFolderInfo* mergeIn, VirtualConflictMode conflictMode, bool test = false);
    // Merges only when there are no conflicts at all.
    bool TestAndMerge(const VirtualFolderInfo* mergeIn, VirtualConflictMode conflictMode);
    // Takes out what the pack with this tree brought; what it hid is seen again.
    bool Remove(const VirtualFolderInfo* mergeIn, bool test = false);

    // The tree as text, for people to read.
    std::string GetStructureString(const std::string& tab, bool resources, bool folders, bool recurse) const;

private:
    bool MergeResource(const VirtualResourceInfo& incoming, VirtualConflictMode conflictMode, bool test);
    bool RemoveResource(const VirtualResourceInfo& removed, bool test);

    DESCRIBE(VirtualFolderInfo, (), Name, FileSystemPath, VirtualSubFolders, VirtualResources)
};

}  // namespace Velmora::Content
