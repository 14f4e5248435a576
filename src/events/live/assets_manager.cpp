/*
 * Maps the asset names of each event to download addresses and asks the DLC service for their
 * priority, state and path. Update replaces the whole catalog, and until it has run, no event is
 * known here. The addresses serve as file IDs in the service, and m_wanted gathers them across
 * events so that a state change can be matched quickly.
 */
#include "events/live/assets_manager.h"

#include <algorithm>

namespace Velmora {

AssetsManager::AssetsManager(DLCService& dlcService) : m_dlcService(dlcService) {
    dlcService.OnDLCFileStateChange.Add(this, &AssetsManager::OnFileStateChange);
}

void AssetsManager::Update(const EventCatalogModel& events) {
    m_assetCatalogs.clear();
    m_wanted.clear();
    for (const auto& [id, event] : events.Catalog) {
        Addresses& addresses = m_assetCatalogs[id];
        for (const auto& asset : event.Assets) {
            addresses[asset.rel] = asset.href;
            m_wanted.insert(asset.href);
            m_dlcService.SetDLCFileDownloadPriority(asset.href, k_downloadPriority);
        }
    }
}

// A file that begins anew has forgotten how urgent it is.
void AssetsManager::OnFileStateChange(const DLCFile& file) {
    // Files that no event in the catalog wants keep their own priority.
    if (file.State() == DLCFile::FSMState::ReadyToDownload && m_wanted.contains(file.Id()))
        m_dlcService.SetDLCFileDownloadPriority(file.Id(), k_downloadPriority);
}

bool AssetsManager::AllAssetsInstalledForEvent(const std::string& eventId) const {
    const Addresses* addresses = m_assetCatalogs.Find(eventId);
    // An event that is unknown or has no assets counts as installed, since there is nothing to
    // wait for.
    return !addresses || std::ranges::all_of(*addresses, [this](const auto& asset) {
        return m_dlcService.GetDLCFileState(asset.second) == DLCFile::FSMState::Installed;
    });
}

engine::Path AssetsManager::GetAssetPath(const std::string& eventId, const std::string& rel) const {
    const Addresses* addresses = m_assetCatalogs.Find(eventId);
    const std::string* address = addresses ? addresses->Find(rel) : nullptr;
    // An unknown event or asset name gives an empty path, but a known one gives its path without a
    // check that the file is installed.
    return address ? m_dlcService.GetDLCFileInstallationPath(*address) : engine::Path();
}

}  // namespace Velmora
