#pragma once

#include <array>
#include <string>

#include "content/gates/kzr_content_downloader.h"

namespace Velmora::Content {

// Lets only a few packs be downloaded at a time, and keeps most of the line free for those that somebody waits for.
class KZRDownloadSlotManager {
public:
    struct Slot {
        float MinPriority;  // packs that are less urgent have to wait for another one
        std::string Pack;   // empty while it is free
    };

    KZRDownloadSlotManager(KZRContentDownloader& downloader, DLCService& files, DependencyPriorityManager& priorities);

    const std::array<Slot, 4>& Slots() const { return m_slots; }

private:
    void UpdateSlots();
    Slot* FindVacantSlot(float priority);

    KZRContentDownloader& m_downloader;
    DLCService& m_files;
    DependencyPriorityManager& m_priorities;
    std::array<Slot, 4> m_slots{{{PriorityLevels::k_local, ""},
                                 {PriorityLevels::k_local, ""},
                                 {PriorityLevels::k_later, ""},
                                 {PriorityLevels::k_leastToDownload, ""}}};
};

}  // namespace Velmora::Content
