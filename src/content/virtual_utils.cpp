/*
 * Turns path texts into places in the virtual tree and back, lists what a tree holds, and decides
 * which resources can be loaded as asset or as data. Lookups go down the tree by peeling parts off
 * the text, while folder lists are built upwards through VirtualParent. The pointers handed out
 * belong to the tree and last only as long as it keeps the entries; a skeleton path carries its
 * own tree along. The final function looks at real folders on disk instead.
 */
#include "content/virtual_utils.h"

#include <algorithm>
#include <stdexcept>

#include "content/packs/content_utils.h"

namespace Velmora::Content {

namespace {

// Splits off the first part of a path. Walks without copying, since every load of the game looks a path up.
std::string_view TakePart(std::string_view& path) {
    // "WORLD/PlotPacks.json" gives "WORLD" and leaves "PlotPacks.json". Without a separator the
    // whole text is the part and nothing is left, which is also what "WORLD/" leaves, so a caller
    // who cares has to look for the trailing separator beforehand.
    const auto separator = path.find(ContentUtils::k_virtualFolderSeparator);
    const std::string_view part = path.substr(0, separator);
    path = separator == path.npos ? std::string_view{} : path.substr(separator + 1);
    return part;
}

// An entry whose time cannot be read, perhaps because it has just vanished, gets k_min instead of
// raising an exception. File times run on a clock of their own and have to be converted before
// they can be compared.
DateTime WriteTime(const std::filesystem::directory_entry& entry) {
    std::error_code error;
    const auto time = entry.last_write_time(error);
    return error ? DateTime::k_min
                 : DateTime::From(std::chrono::time_point_cast<std::chrono::system_clock::duration>(
                       std::chrono::file_clock::to_sys(time)));
}

}  // namespace

VirtualPathInfo::VirtualPathInfo(VirtualFolderInfo& tip)
    : FileSystemPath(tip.FileSystemPath), VirtualFolders(BaseUtils::BuildFolderList(&tip)) {}
// Relies on VirtualFolder being set, as AddResource does; a resource in no folder gets an empty
// list, and Root() then is null.
VirtualPathInfo::VirtualPathInfo(VirtualResourceInfo& resource)
    : FileSystemPath(resource.FileSystemPath),
      VirtualFolders(BaseUtils::BuildFolderList(resource.VirtualFolder)),
      VirtualResource(&resource) {}

std::vector<std::string> VirtualUtils::SplitVirtualPath(std::string_view path) {
    return ContentUtils::Split(path, ContentUtils::k_virtualFolderSeparator);
}

bool VirtualUtils::CanLoadVirtualResourceTypeAsAsset(VirtualResourceType type) {
    return type == VirtualResourceType::AssetBundleResource || type == VirtualResourceType::Resources;
}

bool VirtualUtils::CanLoadVirtualResourceTypeAsData(const VirtualResourceInfo& resource) {
    // Plain files qualify whatever their extension; the other types only if the extension marks
    // them as text.
    if (resource.Type == VirtualResourceType::ConventionalData) return true;
    return CanLoadVirtualResourceTypeAsAsset(resource.Type) && CanLoadExtensionAsTextAsset(resource.Extension());
}

bool VirtualUtils::CanLoadExtensionAsTextAsset(std::string_view extension) {
    const auto& known = ContentUtils::k_dataAssetExtensions;
    // Compared exactly, so upper and lower case differ.
    return std::find(known.begin(), known.end(), extension) != known.end();
}

std::string_view VirtualUtils::GetSymbolForVirtualResourceType(VirtualResourceType type) {
    switch (type) {
        case VirtualResourceType::ConventionalData: return "D";
        case VirtualResourceType::AssetBundleResource: return "A";
        case VirtualResourceType::Resources: return "R";
    }
    // Reached only by a value outside the enum.
    return "?";
}

VirtualPathInfo VirtualUtils::CreateSkeletonVirtualResourcePathFromString(std::string_view path, bool isResource) {
    auto parts = SplitVirtualPath(path);
    std::string resourceName;
    if (isResource) {
        // The last part names the resource, the others become folders: "WORLD/PlotPacks.json"
        // gives a nameless root, WORLD in it, and PlotPacks.json in that.
        resourceName = parts.back();
        parts.pop_back();
    }
    auto root = std::make_unique<VirtualFolderInfo>();
    VirtualFolderInfo* tip = root.get();
    for (const auto& part : parts) tip = &tip->AddSubFolder(part);

    VirtualPathInfo info(*tip);
    if (isResource) {
        VirtualResourceInfo resource;
        resource.Name = resourceName;
        info.VirtualResource = &tip->AddResource(std::move(resource));
    }
    // Handing over the root does not move the folders in memory, so the pointers already stored in
    // info stay valid.
    info.Skeleton = std::move(root);
    return info;
}

VirtualFolderInfo* BaseUtils::GetFolder(const VirtualFolderInfo& folder, std::string_view path) {
    const auto* found = &folder;
    if (path.empty()) return const_cast<VirtualFolderInfo*>(found);
    // Has to be noted before the loop, which uses the path up. For "WORLD/" the loop ends at
    // WORLD, and the step after it then asks for a sub-folder with an empty name, so that a
    // trailing separator is not silently ignored.
    const bool endsInSeparator = path.back() == ContentUtils::k_virtualFolderSeparator;
    while (found && !path.empty()) found = found->GetSubFolder(TakePart(path));
    if (found && endsInSeparator) found = found->GetSubFolder({});
    return const_cast<VirtualFolderInfo*>(found);
}

VirtualResourceInfo* BaseUtils::GetResource(const VirtualFolderInfo& folder, std::string_view path) {
    const VirtualFolderInfo* holder = &folder;
    // Folders are taken off until no separator is left; the rest is the resource's name. A path
    // without any is looked up in the given folder itself.
    while (holder && path.find(ContentUtils::k_virtualFolderSeparator) != path.npos) {
        holder = holder->GetSubFolder(TakePart(path));
    }
    return holder ? holder->GetResource(path) : nullptr;
}

std::vector<VirtualFolderInfo*> BaseUtils::GetFolders(const VirtualFolderInfo& folder, bool recursive) {
    std::vector<VirtualFolderInfo*> list;
    for (const auto& [name, subFolder] : folder.VirtualSubFolders) {
        list.push_back(subFolder.get());
        if (!recursive) continue;
        // Each folder comes before those below it: if A holds A1 and B stands next to A, the list
        // is A, A1, B.
        const auto below = GetFolders(*subFolder, true);
        list.insert(list.end(), below.begin(), below.end());
    }
    return list;
}

std::vector<VirtualResourceInfo*> BaseUtils::GetResources(const VirtualFolderInfo& folder, bool recursive) {
    std::vector<VirtualResourceInfo*> list;
    // The folder's own resources come first, then those below in the order of GetFolders. What a
    // visible resource hides is not listed.
    for (const auto& [name, resource] : folder.VirtualResources) list.push_back(resource.get());
    if (!recursive) return list;
    for (const VirtualFolderInfo* subFolder : GetFolders(folder, true)) {
        for (const auto& [name, resource] : subFolder->VirtualResources) list.push_back(resource.get());
    }
    return list;
}

std::vector<VirtualFolderInfo*> BaseUtils::BuildFolderList(VirtualFolderInfo* tip) {
    std::vector<VirtualFolderInfo*> list;
    for (; tip; tip = tip->VirtualParent) list.push_back(tip);
    // The climb collects the innermost folder first.
    std::reverse(list.begin(), list.end());
    return list;
}

std::string BaseUtils::GetPathString(const VirtualPathInfo& path) {
    std::string text;
    for (const VirtualFolderInfo* folder : path.VirtualFolders) {
        text += folder->Name;
        // A resource's name follows the last folder, so that one needs a separator too: folders A
        // and B give "A/B", and with c.json "A/B/c.json".
        if (path.VirtualResource || folder != path.VirtualFolders.back())
            text += ContentUtils::k_virtualFolderSeparator;
    }
    return path.VirtualResource ? text + path.VirtualResource->Name : text;
}

bool BaseUtils::IsRecursiveFolderWriteTimeAfter(const engine::Path& rootPath, const DateTime& time,
                                                std::string_view searchPattern) {
    std::error_code error;
    // A root that cannot be opened ends the loop at once and gives false.
    for (std::filesystem::recursive_directory_iterator entry(rootPath, error), end; !error && entry != end;
         entry.increment(error)) {
        const bool isDirectory = entry->is_directory(error);
        // Folders count whatever their name, since adding or deleting a file usually changes only
        // the time of the folder around it. Depth 0 is the root's own level, where files are
        // passed over.
        const bool counts = isDirectory || (entry.depth() > 0 && ContentUtils::MatchesPattern(
                                                                     entry->path().filename().string(), searchPattern));
        // A time equal to the given one does not count as later.
        if (counts && WriteTime(*entry) > time) return true;
    }
    return false;
}

}  // namespace Velmora::Content
