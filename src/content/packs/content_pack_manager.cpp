/*
 * Keeps the tables of mounted packs and, on top of them, the folders that were laid over the game
 * as patches. Both ways of adding a pack end in Add, which enters it under its name and under its
 * path, so the two tables must change together. Listeners hear of a change only after the tables
 * show it. A patch is mounted like other packs, and is also remembered by its pack name so that
 * RemovePatch can find its folder again.
 */
#include "content/packs/content_pack_manager.h"

#include "content/packs/pack_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

bool ContentPackManager::AddPackWithPath(const engine::Path& path) {
    auto pack = std::make_shared<const Pack>(path);
    if (pack->IsValid()) return Add(std::move(pack));
    LogUtils::ErrorLog(fmt::format("Couldn't create a valid pack object from data at path {}", path.string()));
    return false;
}

// Unlike AddPackWithPath, this takes the caller's info as it is and doesn't ask IsValid.
bool ContentPackManager::AddPackWithPathAndInfo(const engine::Path& path, PackInfo info) {
    return Add(std::make_shared<const Pack>(path, std::move(info)));
}

bool ContentPackManager::Add(PackPointer pack) {
    const std::string path = pack->FileSystemPath().string();
    // Name and path must each be new: one folder can't be mounted twice, nor two folders under one
    // name.
    if (m_packs.contains(pack->Name()) || m_packNamesByPath.contains(path)) {
        LogUtils::ErrorLog(
            fmt::format("Couldn't add pack {} from {} because it is mounted already", pack->Name(), path));
        return false;
    }
    m_packs.emplace(pack->Name(), pack);
    m_packNamesByPath.emplace(path, pack->Name());
    OnPackAdded(pack);
    OnPackChanged(pack, true);
    return true;
}

bool ContentPackManager::RemovePackWithPath(const engine::Path& path, bool logError) {
    // Paths are compared as text, so this one must be spelled as the pack's own FileSystemPath is.
    const std::string* name = m_packNamesByPath.Find(path.string());
    const PackPointer pack = name ? GetPack(*name) : nullptr;
    if (!pack) {
        if (logError) {
            LogUtils::ErrorLog(
                fmt::format("Couldn't remove pack with path {} as it isn't tracked by the manager", path.string()));
        }
        return false;
    }
    // The local pointer keeps the pack alive for the listeners once both tables have dropped it.
    m_packs.erase(pack->Name());
    m_packNamesByPath.erase(path.string());
    OnPackRemoved(pack);
    OnPackChanged(pack, false);
    return true;
}

PackPointer ContentPackManager::GetPack(std::string_view name) const {
    const PackPointer* pack = m_packs.Find(name);
    return pack ? *pack : nullptr;
}

bool ContentPatchManager::ApplyPatch(const PatchInfo& patch) {
    if (m_appliedPatches.contains(patch.PackName)) {
        LogUtils::ErrorLog(fmt::format(
            "Can't apply patch {} because a patch with the same pack name is already applied", patch.PackName));
        return false;
    }
    if (m_contentPackManager.HasPack(patch.PackName)) {
        LogUtils::ErrorLog(fmt::format(
            "Can't apply patch {} because the ContentPackManager already has a pack with this name", patch.PackName));
        return false;
    }
    auto info = PackUtils::CreatePackInfoForRawDirectory(patch.FileSystemPath, patch.PackName, patch.VirtualMount, 0);
    if (!info || !m_contentPackManager.AddPackWithPathAndInfo(patch.FileSystemPath, std::move(*info))) return false;
    // Recorded only once the pack is mounted, so a failed try leaves no entry that would block the
    // next.
    m_appliedPatches.emplace(patch.PackName, patch);
    return true;
}

bool ContentPatchManager::RemovePatch(const std::string& packName) {
    const PatchInfo* patch = m_appliedPatches.Find(packName);
    if (!patch) {
        LogUtils::ErrorLog(
            fmt::format("Can't remove patch {} because no patch with that pack name is currently applied", packName));
        return false;
    }
    // patch points into m_appliedPatches, so its entry may be erased only after this use.
    const bool isRemoved = m_contentPackManager.RemovePackWithPath(patch->FileSystemPath, false);
    if (!isRemoved) {
        LogUtils::ErrorLog(
            fmt::format("Removing patch {} from ContentPatchManager but ContentPackManager does not recognize the "
                        "pack",
                        packName));
    }
    // The patch is forgotten even when the manager didn't know its pack; the caller then gets
    // false.
    m_appliedPatches.erase(packName);
    return isRemoved;
}

}  // namespace Velmora::Content
