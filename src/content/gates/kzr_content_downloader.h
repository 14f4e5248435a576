#pragma once

#include <memory>
#include <optional>
#include <string>

#include "backend/transport/connectivity_service.h"
#include "content/dlc/files/dlc_service.h"
#include "content/gates/content_availability.h"
#include "content/gates/dependency_priority_manager.h"
#include "content/gates/pack_catalog.h"

namespace Velmora::Content {

// Speaks about packs with the downloads, which know them as files: lists them in the catalogue, hands over each that is
// installed, and tells how far the others are.
class KZRContentDownloader : public engine::Tracked {
public:
    KZRContentDownloader(PackCatalog& catalog, DLCService& files, const DependencyPriorityManager& priorities,
                         const ConnectivityService& connectivity);

    // Once for all that happened in a frame.
    engine::Event<> OnPackStateChanged;

    // None for a pack that nobody lists.
    std::shared_ptr<DLCFile> GetFile(const std::string& pack) const;
    AvailabilityStatus GetPackAvailability(const std::string& pack) const;
    // Of the list alone when nobody knows yet which packs are needed.
    AggregateAvailabilityStatus GetAvailability(const ContentDependency* content) const;
    // What is still to come; none while that isn't known.
    std::optional<std::int64_t> GetRemainingDownloadSize() const;

    // Begins anew with a pack that could not be had, and at once.
    void ClearPackError(const std::string& pack);
    // From now on the files for which a newer version of the content waits come, too, when nobody needs others.
    void FetchNewerVersion();
    // Asks again for the list of packs.
    void RefreshCatalog() { m_files.GameContent().RefreshNow(); }

private:
    engine::Task<> PopulateCatalog();
    void OnFileStateChanged(const DLCFile& file);
    void FetchForLater(const DLCFile& file);
    static engine::Task<> TellInNextFrame(engine::Ref<KZRContentDownloader> self);
    CatalogAvailabilityState GetCatalogAvailability() const;

    PackCatalog& m_catalog;
    DLCService& m_files;
    const DependencyPriorityManager& m_priorities;
    const ConnectivityService& m_connectivity;
    bool m_isAboutToTell = false;
    bool m_fetchesNewerVersion = false;
};

}  // namespace Velmora::Content
