#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/virtual_folder_info.h"
#include "core/utils/date_time.h"
#include "engine/base/files.h"

namespace Velmora::Content {

// A way through a tree: the folders from the root down, and the resource at the end, if any.
// When it was made from a text it owns the tree that it goes through.
struct VirtualPathInfo {
    std::string FileSystemPath;
    std::vector<VirtualFolderInfo*> VirtualFolders;
    VirtualResourceInfo* VirtualResource = nullptr;
    std::unique_ptr<VirtualFolderInfo> Skeleton;

    VirtualPathInfo() = default;
    explicit VirtualPathInfo(VirtualFolderInfo& tip);
    explicit VirtualPathInfo(VirtualResourceInfo& resource);
    VirtualFolderInfo* Root() const { return VirtualFolders.empty() ? nullptr : VirtualFolders.front(); }
};

// The rules of virtual resources that depend on nothing else.
class VirtualUtils {
public:
    // Empty parts are kept: no folder has an empty name, so that "a//b" is never found.
    static std::vector<std::string> SplitVirtualPath(std::string_view path);
    static bool CanLoadVirtualResourceTypeAsAsset(VirtualResourceType type);
    static bool CanLoadVirtualResourceTypeAsData(const VirtualResourceInfo& resource);
    static bool CanLoadExtensionAsTextAsset(std::string_view extension);
    static std::string_view GetSymbolForVirtualResourceType(VirtualResourceType type);
    // A tree that holds nothing but this path.
    static VirtualPathInfo CreateSkeletonVirtualResourcePathFromString(std::string_view path, bool isResource);
};

// Finds and lists what is in a tree.
class BaseUtils {
public:
    // The empty path is the folder itself.
    static VirtualFolderInfo* GetFolder(const VirtualFolderInfo& folder, std::string_view path);
    static VirtualResourceInfo* GetResource(const VirtualFolderInfo& folder, std::string_view path);
    static std::vector<VirtualFolderInfo*> GetFolders(const VirtualFolderInfo& folder, bool recursive);
    static std::vector<VirtualResourceInfo*> GetResources(const VirtualFolderInfo& folder, bool recursive);
    // From the outermost folder down to this one.
    static std::vector<VirtualFolderInfo*> BuildFolderList(VirtualFolderInfo* tip);
    static std::string GetPathString(const VirtualPathInfo& path);
    // Whether a folder below the root, or a file in one whose name fits the pattern, was written after this time.
    static bool IsRecursiveFolderWriteTimeAfter(const engine::Path& rootPath, const DateTime& time,
                                                std::string_view searchPattern);
};

}  // namespace Velmora::Content
