/*
 * Takes the lists of files that three providers bring, keeps one catalog for each kind, and moves
 * the files on from there. A provider hands its list to LoadDLCManifest, which passes it to the
 * catalog of its type. Changes of a file's state come back through OnFileStateChange, which raises
 * m_isAnyFileWaiting. Update looks through the files only when that flag is up, and picks by
 * priority what to download and what to install. Code that makes a file eligible must therefore
 * raise the flag, or the file lies idle until something else does.
 */
#include "content/dlc/files/dlc_service.h"

#include "content/dlc/files/dlc_log.h"

namespace Velmora {

DLCService::DLCService(GameManagerService& gameManagerService, ContentEngineService& contentEngine,
                       bool useFileChecksum)
    : m_useFileChecksum(useFileChecksum),
      m_gameContentManifestProvider(*this, gameManagerService),
      m_otaContentManifestProvider(contentEngine, gameManagerService,
                                   [this](DLCManifest manifest) { return LoadDLCManifest(std::move(manifest)); }),
      m_eventContentManifestProvider(contentEngine, gameManagerService,
                                     [this](DLCManifest manifest) { return LoadDLCManifest(std::move(manifest)); }) {
    for (DLCFileCatalog& catalog : m_catalogs) catalog.OnFileStateChange.Add(this, &DLCService::OnFileStateChange);
}

engine::Task<> DLCService::Initialise(GameContentManifestProvider::StartupManifest startupPolicy,
                                      GameContentManifestProvider::ReloadPolicy reloadPolicy,
                                      std::string gameContentVersion) {
    const auto gameContent =
        m_gameContentManifestProvider.Initialise(startupPolicy, reloadPolicy, std::move(gameContentVersion));
    co_await gameContent;
    const auto overTheAir = m_otaContentManifestProvider.Initialise();
    co_await overTheAir;
    const auto events = m_eventContentManifestProvider.Initialise();
    co_await events;
    DlcLog().Verbose("DLCService Initialise method complete.");
}

// The game content's provider leaves None as soon as its Initialise begins, so its part says
// nothing about a list being in use. Initialise above starts the other two only after that one has
// ended.
bool DLCService::Initialised() const {
    return m_gameContentManifestProvider.State() != GameContentManifestProvider::FSMState::None &&
           m_otaContentManifestProvider.IsInitialised() && m_eventContentManifestProvider.IsInitialised();
}

engine::Task<> DLCService::LoadDLCManifest(DLCManifest manifest) {
    DLCFileCatalog& catalog = Catalog(manifest.ManifestType);
    return catalog.LoadDLCManifest(std::move(manifest), m_useFileChecksum);
}

void DLCService::OnFileStateChange(const DLCFile& file) {
    m_isAnyFileWaiting = true;
    OnDLCFileStateChange(file);
}

// With the same address in two catalogs the order of the array decides: game content, then OTA,
// then events.
std::shared_ptr<DLCFile> DLCService::GetDLCFile(const std::string& id) const {
    for (const DLCFileCatalog& catalog : m_catalogs) {
        if (auto file = catalog.GetDLCFile(id)) return file;
    }
    return nullptr;
}

DLCService::State DLCService::GetDLCFileState(const std::string& id) const {
    const auto file = GetDLCFile(id);
    return file ? file->State() : State::None;
}

engine::Path DLCService::GetDLCFileInstallationPath(const std::string& id) const {
    const auto file = GetDLCFile(id);
    return file ? file->InstallationFilePath() : engine::Path();
}

void DLCService::SetDLCFileDownloadPriority(const std::string& id, float priority) {
    if (const auto file = GetDLCFile(id)) file->SetDownloadPriority(priority);
    // A new priority is no change of state, so the flag is raised by hand; for an unknown address
    // this costs one look in vain.
    m_isAnyFileWaiting = true;
}

// Both steps are needed: Update takes only files that are ReadyToDownload, and of those only the
// ones that the downloader's CanDownload lets through.
void DLCService::TryAgain(const std::string& id) {
    m_fileDownloader.ForgetFailures(id);
    if (const auto file = GetDLCFile(id)) file->ResetErrorState();
}

void DLCService::TryFailedDownloadsAgain() {
    for (const auto& file : GetDLCFiles({}, State::CriticalError)) {
        // Other critical errors stay as they are, and so does what the downloader remembers of
        // failures.
        if (file->Error() == DLCFile::ErrorType::DownloadFailure) file->ResetErrorState();
    }
}

DLCService::Files DLCService::GetDLCFiles(std::optional<ManifestType> type, std::optional<State> state) const {
    Files files;
    for (const DLCFileCatalog& catalog : m_catalogs) {
        if (type && catalog.Type() != *type) continue;
        catalog.ForEach([&](const auto& file) {
            if (!state || file->State() == *state) files.push_back(file);
        });
    }
    return files;
}

std::int64_t DLCService::GetDownloadSizeOf(const Files& files) {
    std::int64_t size = 0;
    for (const auto& file : files) size += file->DownloadSize();
    return size;
}

void DLCService::Update() {
    // Catalogs and downloader go first, so that a change they report now is already seen by the
    // look below.
    for (DLCFileCatalog& catalog : m_catalogs) catalog.Update();
    m_fileDownloader.Update();
    // With thousands of files a look at each in every frame would be felt.
    if (!std::exchange(m_isAnyFileWaiting, false)) return;

    std::shared_ptr<DLCFile> download, install;
    std::uint32_t installing = 0;
    const auto look = [&](const std::shared_ptr<DLCFile>& file) {
        // Only a strictly higher priority replaces the file found so far, so among equals the
        // first one met wins.
        const auto isFirst = [&file](const std::shared_ptr<DLCFile>& other) {
            return !other || file->DownloadPriority() > other->DownloadPriority();
        };
        const State state = file->State();
        installing += state == State::Installing;
        const bool isWanted = state == State::ReadyToDownload && file->DownloadPriority() > 0;
        // The flag was cleared before the look. A file that still waits raises it again, even when
        // it is paused or not chosen, so the next Update looks anew; one with priority 0 that
        // could be downloaded doesn't.
        m_isAnyFileWaiting |= isWanted || state == State::ReadyToInstall;
        if (state == State::ReadyToInstall && isFirst(install)) install = file;
        if (isWanted && isFirst(download) && m_fileDownloader.CanDownload(*file)) download = file;
    };
    for (const DLCFileCatalog& catalog : m_catalogs) catalog.ForEach(look);
    if (download) m_fileDownloader.DownloadFileAsync(download).Forget();
    // The count is complete only after all catalogs were seen. With 1 slot and one file
    // Installing, 1 < 1 fails and the chosen file waits; with 2 slots it starts.
    if (install && installing < m_installSlotsCount) install->OnInstallStarted();
}

}  // namespace Velmora
