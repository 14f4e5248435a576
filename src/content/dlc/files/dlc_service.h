#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "content/dlc/files/catalog_manifest_provider.h"
#include "content/dlc/files/dlc_file_catalog.h"
#include "content/dlc/files/dlc_file_downloader.h"
#include "content/dlc/files/game_content_manifest_provider.h"
#include "engine/base/container.h"

namespace Velmora {

// Brings files to the device while the game runs: those of its own content, those of live events, and what the
// operators send. A file is downloaded as soon as somebody gives it a priority above 0, the most urgent ones first.
//
//     m_dlcService.OnDLCFileStateChange.Add(this, [this](const DLCFile& file) { ... });
//     m_dlcService.SetDLCFileDownloadPriority(address, 1);
class DLCService : public engine::IUpdatable, public engine::Tracked {
public:
    using State = DLCFile::FSMState;
    using Files = std::vector<std::shared_ptr<DLCFile>>;
    static constexpr std::uint32_t k_maxInstallSlots = 5;

    // The game does without checksums: the names of its files carry them.
    DLCService(GameManagerService& gameManagerService, ContentEngineService& contentEngine,
               bool useFileChecksum = false);

    // Ends when all lists of files are known.
    engine::Task<> Initialise(GameContentManifestProvider::StartupManifest startupPolicy,
                              GameContentManifestProvider::ReloadPolicy reloadPolicy, std::string gameContentVersion);
    bool Initialised() const;
    engine::Task<> LoadDLCManifest(DLCManifest manifest);

    engine::Event<const DLCFile&> OnDLCFileStateChange;
    DLCFileCatalog& Catalog(ManifestType type) { return m_catalogs[static_cast<std::size_t>(type)]; }
    const DLCFileCatalog& Catalog(ManifestType type) const { return m_catalogs[static_cast<std::size_t>(type)]; }
    GameContentManifestProvider& GameContent() { return m_gameContentManifestProvider; }
    const GameContentManifestProvider& GameContent() const { return m_gameContentManifestProvider; }

    // A file goes by its address. None when no list names it.
    std::shared_ptr<DLCFile> GetDLCFile(const std::string& id) const;
    State GetDLCFileState(const std::string& id) const;
    engine::Path GetDLCFileInstallationPath(const std::string& id) const;
    void SetDLCFileDownloadPriority(const std::string& id, float priority);
    // Somebody waits: neither an error nor the pause after one keeps the file from coming any longer.
    void TryAgain(const std::string& id);
    // What was given up for want of a connection comes after all.
    void TryFailedDownloadsAgain();
    // It failed a moment ago, and will be tried again by itself.
    bool IsPausedAfterFailure(const DLCFile& file) const { return !m_fileDownloader.CanDownload(file); }
    std::optional<float> GetDownloadProgressForFile(const std::string& id) const {
        return m_fileDownloader.GetDownloadProgress(id);
    }
    // Of all kinds and in all states, unless one is named.
    Files GetDLCFiles(std::optional<ManifestType> type = {}, std::optional<State> state = {}) const;
    static std::int64_t GetDownloadSizeOf(const Files& files);

    void SetDownloadSlots(std::uint32_t count) { m_fileDownloader.SetDownloadSlots(count); }
    void SetInstallSlots(std::uint32_t count) { m_installSlotsCount = std::clamp(count, 1u, k_maxInstallSlots); }
    void SetMaxDownloadAttempts(std::uint32_t count) { m_fileDownloader.SetMaxDownloadAttempts(count); }
    void SetDownloadRequestTimeoutInSeconds(std::uint32_t seconds) {
        m_fileDownloader.DownloadRequestTimeoutInSeconds = seconds;
    }

    // Begins one download and one installation at most.
    void Update() override;

private:
    void OnFileStateChange(const DLCFile& file);

    const bool m_useFileChecksum;
    std::array<DLCFileCatalog, 3> m_catalogs{DLCFileCatalog(ManifestType::GameContent, "DLC"),
                                             DLCFileCatalog(ManifestType::OTAContent, "OTA"),
                                             DLCFileCatalog(ManifestType::EventContent, "Events")};
    DLCFileDownloader m_fileDownloader;
    std::uint32_t m_installSlotsCount = 1;
    bool m_isAnyFileWaiting = false;
    GameContentManifestProvider m_gameContentManifestProvider;
    CatalogManifestProvider<OTAContentManifest> m_otaContentManifestProvider;
    CatalogManifestProvider<EventContentManifest> m_eventContentManifestProvider;
};

}  // namespace Velmora
