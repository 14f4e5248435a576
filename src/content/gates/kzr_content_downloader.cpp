/*
 * Stands between the catalogue, which knows packs, and the download service, which knows files. An
 * updated manifest fills the catalogue with the files whose names tell a pack; after that, changes
 * of a file's state set or empty its pack's path, and listeners hear of them together in the next
 * frame. Availability is worked out at each question from catalogue, priority, file state and
 * connection, and not stored here. Files for later stay out of the catalogue and are fetched at
 * the lowest priority, once FetchNewerVersion has been called.
 */
#include "content/gates/kzr_content_downloader.h"

#include "content/dlc/files/disk_room.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

using State = DLCFile::FSMState;
using ErrorType = DLCFile::ErrorType;

KZRContentDownloader::KZRContentDownloader(PackCatalog& catalog, DLCService& files,
                                           const DependencyPriorityManager& priorities,
                                           const ConnectivityService& connectivity)
    : m_catalog(catalog), m_files(files), m_priorities(priorities), m_connectivity(connectivity) {
    files.OnDLCFileStateChange.Add(this, &KZRContentDownloader::OnFileStateChanged);
    files.Catalog(ManifestType::GameContent).OnManifestUpdated.Add(this, [this](std::vector<engine::Task<>>& work) {
        work.push_back(PopulateCatalog());
    });
}

engine::Task<> KZRContentDownloader::PopulateCatalog() {
    std::vector<PackCatalog::Entry> entries;
    for (const auto& file : m_files.GetDLCFiles(ManifestType::GameContent)) {
        if (file->IsForLater()) continue;
        if (auto pack = PackUtils::GetPackNameOfFile(file->FileName()))
            entries.push_back({std::move(*pack), file->Id()});
        else LogUtils::WarningLog(fmt::format("{} is passed over: its name tells no pack", file->FileName()));
    }
    return m_catalog.Populate(std::move(entries));
}

void KZRContentDownloader::OnFileStateChanged(const DLCFile& file) {
    // A file for later reaches neither the catalogue nor the listeners.
    if (file.IsForLater()) return FetchForLater(file);
    const auto pack = PackUtils::GetPackNameOfFile(file.FileName());
    // Only the file that the catalogue lists for the pack counts: another whose name tells the
    // same pack must not change its path. Changes of packs that aren't listed yet end here, too.
    if (!pack || GetFile(*pack).get() != &file) return;
    if (file.State() == State::Installed) m_catalog.SetInstalled(*pack, file.InstallationFilePath());
    else if (file.State() == State::Uninstalling) m_catalog.SetInstalled(*pack, {});
    if (!std::exchange(m_isAboutToTell, true)) TellInNextFrame(this).Forget();
}

void KZRContentDownloader::FetchNewerVersion() {
    // Has to come before the loop, since FetchForLater does nothing without it. Files that become
    // ready only afterwards get there through OnFileStateChanged.
    m_fetchesNewerVersion = true;
    for (const auto& file : m_files.GetDLCFiles(ManifestType::GameContent)) FetchForLater(*file);
}

void KZRContentDownloader::FetchForLater(const DLCFile& file) {
    if (m_fetchesNewerVersion && file.IsForLater() && file.State() == State::ReadyToDownload)
        m_files.SetDLCFileDownloadPriority(file.Id(), PriorityLevels::k_leastToDownload);
}

// A start looks at all files within a few frames, and whoever listens looks at all packs.
engine::Task<> KZRContentDownloader::TellInNextFrame(engine::Ref<KZRContentDownloader> self) {
    co_await engine::NextFrame();
    // The downloader may be gone by the time the frame has passed.
    if (!self) co_return;
    // Falls before the event is raised, so that a change which a listener brings about is told in
    // a further frame and not lost.
    self->m_isAboutToTell = false;
    self->OnPackStateChanged();
}

std::shared_ptr<DLCFile> KZRContentDownloader::GetFile(const std::string& pack) const {
    const std::string* address = m_catalog.GetAddress(pack);
    return address ? m_files.GetDLCFile(*address) : nullptr;
}

// The first answer that fits wins. The catalogue is asked before the file, so a file that is
// installed while its pack isn't available yet counts as progressing, not as available.
AvailabilityStatus KZRContentDownloader::GetPackAvailability(const std::string& pack) const {
    if (!m_catalog.Ready()) return {};
    const auto file = GetFile(pack);
    if (!file) return {.State = AvailabilityState::DoesNotExist};
    AvailabilityStatus status{.TotalBytes = file->DownloadSize()};
    // The disk is asked only about a pack that isn't progressing; for others HasRoom keeps its
    // default.
    const auto is = [&status, &file](AvailabilityState state, float progress = 0, ErrorType error = ErrorType::None) {
        status.State = state;
        status.Progress = progress;
        status.Error = error;
        // A full disk is nothing that a better line would help.
        if (state == AvailabilityState::NotProgressing)
            status.HasRoom = DiskRoom::Has(file->DestinationFilePath().parent_path(), file->DownloadSize());
        return status;
    };
    if (m_catalog.IsPackAvailable(pack)) return is(AvailabilityState::Available, 1);
    if (m_catalog.IsPackBroken(pack)) return is(AvailabilityState::NotProgressing, 0, ErrorType::VerificationFailure);
    // The lowest level still counts as wanted, while the 0 of a pack that nobody asked for
    // doesn't.
    const bool isWanted = m_priorities.GetPackPriority(pack) >= PriorityLevels::k_leastToDownload;
    switch (file->State()) {
        case State::ReadyToDownload:
            if (!isWanted) return is(AvailabilityState::NotRequested);
            // Nobody should look at a bar that can't move.
            return m_connectivity.ConnectionStatus() && !m_files.IsPausedAfterFailure(*file)
                       ? is(AvailabilityState::Progressing)
                       : is(AvailabilityState::NotProgressing, 0, ErrorType::DownloadFailure);
        case State::Downloading:
            return is(AvailabilityState::Progressing, m_files.GetDownloadProgressForFile(file->Id()).value_or(0));
        // All is downloaded but not usable yet. The full progress lets the gate speak of
        // installing when the other packs are as far.
        case State::ReadyToInstall:
        case State::Installing:
        case State::Installed: return is(AvailabilityState::Progressing, 1);
        case State::CriticalError: return is(AvailabilityState::NotProgressing, 0, file->Error());
        default: return is(AvailabilityState::GatheringInformation);
    }
}

CatalogAvailabilityState KZRContentDownloader::GetCatalogAvailability() const {
    // While the catalogue is ready, a failed refresh doesn't show: its result is asked last.
    if (m_catalog.Ready()) return CatalogAvailabilityState::Available;
    if (!m_files.Initialised()) return CatalogAvailabilityState::Uninitialized;
    return m_files.GameContent().LastRemoteRefreshResult().WasError ? CatalogAvailabilityState::Retrying
                                                                    : CatalogAvailabilityState::Requesting;
}

AggregateAvailabilityStatus KZRContentDownloader::GetAvailability(const ContentDependency* content) const {
    AggregateAvailabilityStatus status{
        GetCatalogAvailability(), {}, m_files.GameContent().CurrentContentVersion, m_connectivity.ConnectionStatus()};
    if (!content) return status;
    for (const PackDependency& pack : content->Packs) status.Packs[pack.Name()] = GetPackAvailability(pack.Name());
    return status;
}

std::optional<std::int64_t> KZRContentDownloader::GetRemainingDownloadSize() const {
    if (!m_catalog.Ready()) return std::nullopt;
    std::int64_t size = 0;
    for (const std::string& pack : m_catalog.GetAllPackNames()) {
        const AvailabilityStatus status = GetPackAvailability(pack);
        // One pack whose state is unknown makes the whole sum unknown, where leaving it out would
        // make the sum too small.
        if (status.State == AvailabilityState::GatheringInformation) return std::nullopt;
        // A pack of 100 bytes with 40 of progress adds 60.
        size += status.TotalBytes - status.ProgressBytes();
    }
    return size;
}

// A pack without a listed file is passed over. Others are tried again, and a broken one is removed
// as well; when its file reports Uninstalling, OnFileStateChanged empties its path.
void KZRContentDownloader::ClearPackError(const std::string& pack) {
    const auto file = GetFile(pack);
    if (!file) return;
    m_files.TryAgain(file->Id());
    // What was unpacked is no pack: it has to come anew.
    if (m_catalog.IsPackBroken(pack)) file->RequestUninstall();
}

}  // namespace Velmora::Content
