/*
 * Shares out the slots in one pass, UpdateSlots, which runs whenever the order of the packs or the
 * state of one changes. Each pass compares the slots with the files' present states and then walks
 * the packs in the order of the priority list. A file gets its pack's priority along with a slot,
 * and 0 without one.
 */
#include "content/gates/kzr_download_slot_manager.h"

namespace Velmora::Content {

KZRDownloadSlotManager::KZRDownloadSlotManager(KZRContentDownloader& downloader, DLCService& files,
                                               DependencyPriorityManager& priorities)
    : m_downloader(downloader), m_files(files), m_priorities(priorities) {
    m_priorities.OnPackPriorityListReordered.Add(this, &KZRDownloadSlotManager::UpdateSlots);
    m_downloader.OnPackStateChanged.Add(this, &KZRDownloadSlotManager::UpdateSlots);
}

KZRDownloadSlotManager::Slot* KZRDownloadSlotManager::FindVacantSlot(float priority) {
    // Takes the first that fits in the order of the array, not the one with the closest
    // MinPriority.
    const auto slot = std::ranges::find_if(
        m_slots, [priority](const Slot& each) { return each.Pack.empty() && each.MinPriority <= priority; });
    return slot == m_slots.end() ? nullptr : &*slot;
}

// What comes already keeps its slot. The others are given out anew each time: files forget their priorities whenever
// they begin again.
void KZRDownloadSlotManager::UpdateSlots() {
    using State = DLCFile::FSMState;
    // Slots are freed before any is given out, so that the loop below sees all the room there is.
    for (Slot& slot : m_slots) {
        const auto file = m_downloader.GetFile(slot.Pack);
        if (!file || file->State() != State::Downloading) slot.Pack.clear();
    }
    for (const PackDependency& pack : m_priorities.PrioritizedPacks()) {
        const auto file = m_downloader.GetFile(pack.Name());
        // Files that are downloading are passed over, so a pack that kept its slot doesn't get a
        // second one.
        if (!file || file->State() != State::ReadyToDownload) continue;
        Slot* slot = FindVacantSlot(pack.Priority());
        if (slot) slot->Pack = pack.Name();
        m_files.SetDLCFileDownloadPriority(file->Id(), slot ? pack.Priority() : 0);
    }
}

}  // namespace Velmora::Content
