/*
 * Keeps a tree of folders and files into which packs are merged and from which they are taken out
 * again. Merge and Remove walk two trees side by side by name and leave each file to MergeResource
 * and RemoveResource. Entries of one name form a chain linked through Hides, whose head is what
 * lookups return. Folders own their children, while VirtualParent and VirtualFolder only point
 * back and have to be set when something is put in. With test set, the same walk leaves the tree
 * unchanged.
 */
#include "content/virtual_folder_info.h"

#include "content/virtual_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

// Drops the entries whose content was taken out, all in one pass: packs may hold tens of thousands.
template <class Map>
void DropEmptied(Map& map) {
    // RemoveResource leaves a null pointer under a name whose last entry went. The others move to
    // a new map, which then replaces the old one.
    Map kept;
    kept.reserve(map.size());
    for (auto& [name, entry] : map) {
        if (entry) kept.emplace(name, std::move(entry));
    }
    map = std::move(kept);
}

template <class Map>
auto* FindIn(const Map& map, std::string_view name) {
    // Null both for an unknown name and for an entry that was emptied but not dropped yet.
    const auto* found = map.Find(name);
    return found ? found->get() : nullptr;
}

}  // namespace

// Hidden entries are copied by this same constructor, down to the end of the chain. VirtualFolder
// still points to the source's folder, so whoever puts the copy into a tree has to set it anew.
VirtualResourceInfo::VirtualResourceInfo(const VirtualResourceInfo& other)
    : Name(other.Name),
      FileSystemPath(other.FileSystemPath),
      Type(other.Type),
      Pack(other.Pack),
      Priority(other.Priority),
      AssetBundle(other.AssetBundle),
      VirtualFolder(other.VirtualFolder),
      Hides(other.Hides ? std::make_unique<VirtualResourceInfo>(*other.Hides) : nullptr) {}

std::string_view VirtualResourceInfo::NameWithoutExtension() const {
    // Cuts at the last dot: "a.b.json" gives "a.b". Without a dot, rfind gives npos and the whole
    // name is kept.
    return std::string_view(Name).substr(0, Name.rfind('.'));
}

std::string_view VirtualResourceInfo::Extension() const {
    const auto dot = Name.rfind('.');
    // The check is needed because npos + 1 wraps to 0, which would make the whole name the
    // extension.
    return dot == std::string::npos ? std::string_view{} : std::string_view(Name).substr(dot + 1);
}

bool VirtualResourceInfo::CanLoadAsAsset() const { return VirtualUtils::CanLoadVirtualResourceTypeAsAsset(Type); }
bool VirtualResourceInfo::CanLoadAsData() const { return VirtualUtils::CanLoadVirtualResourceTypeAsData(*this); }

std::string VirtualResourceInfo::GetStructureString() const {
    return fmt::format("{} ({})", Name, VirtualUtils::GetSymbolForVirtualResourceType(Type));
}

VirtualFolderInfo* VirtualFolderInfo::GetSubFolder(std::string_view name) const {
    return FindIn(VirtualSubFolders, name);
}
VirtualResourceInfo* VirtualFolderInfo::GetResource(std::string_view name) const {
    return FindIn(VirtualResources, name);
}

VirtualFolderInfo& VirtualFolderInfo::AddSubFolder(const std::string& name) {
    // The lookup makes an empty place for a new name, filled at once; a folder that is there
    // already comes back with its content untouched.
    auto& folder = VirtualSubFolders[name];
    if (!folder) folder = std::make_unique<VirtualFolderInfo>(name, this);
    return *folder;
}

VirtualResourceInfo& VirtualFolderInfo::AddResource(VirtualResourceInfo resource) {
    // The place is looked up before the resource, and its name with it, is moved away. Whatever
    // was there is destroyed along with all it hid, so MergeResource comes here only when the name
    // is free.
    auto& place = VirtualResources[resource.Name];
    place = std::make_unique<VirtualResourceInfo>(std::move(resource));
    place->VirtualFolder = this;
    return *place;
}

bool VirtualFolderInfo::Merge(const VirtualFolderInfo* mergeIn, VirtualConflictMode conflictMode, bool test) {
    if (!mergeIn) return true;
    bool isMerged = true;
    if (!test) VirtualResources.reserve(VirtualResources.size() + mergeIn->VirtualResources.size());
    for (const auto& [name, resource] : mergeIn->VirtualResources) {
        // The &= does not stop at a conflict, so that further ones are logged too and the rest
        // still gets in.
        if (resource) isMerged &= MergeResource(*resource, conflictMode, test);
    }
    for (const auto& [name, folder] : mergeIn->VirtualSubFolders) {
        VirtualFolderInfo* existing = GetSubFolder(name);
        // A folder that does not exist yet can hold no conflict, and a test must not create it.
        if (!existing && test) continue;
        if (!existing) existing = &AddSubFolder(name);
        isMerged &= existing->Merge(folder.get(), conflictMode, test);
    }
    return isMerged;
}

bool VirtualFolderInfo::MergeResource(const VirtualResourceInfo& incoming, VirtualConflictMode mode, bool test) {
    VirtualResourceInfo* visible = GetResource(incoming.Name);
    if (!visible) {
        if (!test) AddResource(incoming);
        return true;
    }
    if (mode == VirtualConflictMode::FailOnExisting) {
        LogUtils::ErrorLog(fmt::format("Failed to merge {} into {} because of existing resource {}", incoming.Name,
                                       Name, incoming.Name));
        return false;
    }

    // Down the chain, to the place that the priority gives.
    std::unique_ptr<VirtualResourceInfo>* place = VirtualResources.Find(incoming.Name);
    if (incoming.Priority < visible->Priority) {
        const VirtualResourceInfo* above = visible;
        const auto passes = [&](const VirtualResourceInfo& next) {
            return next.Priority > incoming.Priority ||
                   (next.Priority == incoming.Priority && mode != VirtualConflictMode::PrioritizeIncoming);
        };
        // The walk keeps the address of the link rather than the entry, so that the new one can be
        // hung in right there. Priority 5 against a chain of 10, 7, 3 passes 7, stops at 3 and
        // gives 10, 7, 5, 3.
        for (place = &visible->Hides; *place && passes(**place); place = &(*place)->Hides) above = place->get();
        if (above->Priority == incoming.Priority && mode == VirtualConflictMode::FailOnEqualPriority) {
            LogUtils::ErrorLog(
                fmt::format("Failed to merge {} into {} because of existing resource {} with equal priority {}",
                            incoming.Name, Name, visible->Name, incoming.Priority));
            return false;
        }
    }
    if (test) return true;
    auto added = std::make_unique<VirtualResourceInfo>(incoming);
    added->VirtualFolder = this;
    // The rest of the chain has to be taken over first; overwriting the link before that would
    // destroy it.
    added->Hides = std::move(*place);
    *place = std::move(added);
    return true;
}

bool VirtualFolderInfo::TestAndMerge(const VirtualFolderInfo* mergeIn, VirtualConflictMode conflictMode) {
    // Merge changes the tree as it goes, so a conflict halfway would leave part of the pack in.
    // The dry run finds it while nothing has been touched.
    if (!Merge(mergeIn, conflictMode, true)) return false;
    if (Merge(mergeIn, conflictMode)) return true;
    LogUtils::ErrorLog("Test merge succeeded but real merge failed");
    return false;
}

// The tree passed in must not be this one, since entries are destroyed here while it is still
// being walked.
bool VirtualFolderInfo::Remove(const VirtualFolderInfo* mergeIn, bool test) {
    if (!mergeIn) return true;
    bool isRemoved = true;
    for (const auto& [name, resource] : mergeIn->VirtualResources) {
        if (resource) isRemoved &= RemoveResource(*resource, test);
    }
    // Done once after the loop, because each call goes through the whole map.
    if (!test) DropEmptied(VirtualResources);

    for (const auto& [name, folder] : mergeIn->VirtualSubFolders) {
        auto* existing = VirtualSubFolders.Find(name);
        if (existing) {
            isRemoved &= (*existing)->Remove(folder.get(), test);
            // Sub-folders are cleaned before this check, so a branch left without content
            // disappears from the bottom up.
            if (!test && (*existing)->Empty()) VirtualSubFolders.erase(name);
            continue;
        }
        isRemoved = false;
        if (test) continue;
        LogUtils::ErrorLog(fmt::format(
            "Failed to remove contents of folder {} because no such sub-folder exists in folder {}", name, Name));
    }
    return isRemoved;
}

// Finds the entry by its pack alone, wherever it sits in the chain, and takes out the topmost
// match only. A test fails without logging.
bool VirtualFolderInfo::RemoveResource(const VirtualResourceInfo& removed, bool test) {
    const auto fail = [&](const std::string& reason) {
        if (!test) LogUtils::ErrorLog(fmt::format("Failed to remove resource {} because {}", removed.Name, reason));
        return false;
    };
    if (VirtualResources.empty()) return fail(fmt::format("no resources exist in the folder {}.", Name));
    auto* place = VirtualResources.Find(removed.Name);
    if (!place || !*place) return fail(fmt::format("no such resource exists in folder {}", Name));

    const std::string visiblePack = (*place)->Pack;
    int examined = 0;
    for (; *place; place = &(*place)->Hides, ++examined) {
        if ((*place)->Pack != removed.Pack) continue;
        // Links past the entry: with packs A, B, C from the top, removing B leaves A, C, and
        // removing A makes B the visible one. A sole entry leaves a null pointer for DropEmptied.
        if (!test) *place = std::move((*place)->Hides);
        return true;
    }
    if (examined == 1) {
        return fail(
            fmt::format("the existing resource in folder {} originated from pack {} whereas the resource to be removed "
                        "originated from pack {}",
                        Name, visiblePack, removed.Pack));
    }
    // The visible entry was counted too, hence the minus one.
    return fail(
        fmt::format("neither visible resource in folder nor {} hidden resources with the same name matched the pack "
                    "of the resource to be removed ({}).",
                    examined - 1, removed.Pack));
}

// Without recurse, sub-folders appear as bare names. With it, their resources are listed as well
// if they are listed here, each level indented by three more spaces. Hidden entries are not shown.
std::string VirtualFolderInfo::GetStructureString(const std::string& tab, bool resources, bool folders,
                                                  bool recurse) const {
    std::string text = fmt::format("{}[{}]\n", tab, Name);
    if (resources) {
        for (const auto& [name, resource] : VirtualResources) {
            text += fmt::format("{} - {}\n", tab, resource->GetStructureString());
        }
    }
    if (folders) {
        for (const auto& [name, folder] : VirtualSubFolders) {
            text += folder->GetStructureString(tab + "   ", resources && recurse, recurse, recurse);
        }
    }
    return text;
}

}  // namespace Velmora::Content
