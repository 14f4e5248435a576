#pragma once

#include <functional>
#include <memory>
#include <string>

#include "content/dlc/files/dlc_manifest.h"
#include "engine/base/files.h"
#include "engine/base/task.h"
#include "engine/net/web_request.h"

namespace Velmora {

// A file that a manifest names, on its way from the web to its place on the device. Its state says where it is on that
// way; what it finds on the disk at each start decides where it goes on. States change on the main thread, and workers
// do what touches the disk.
class DLCFile : public std::enable_shared_from_this<DLCFile> {
public:
    enum class FSMState {
        None = -1,
        Initialise,  // looks for what is there
        ReadyToDownload,
        Downloading,
        ReadyToInstall,
        Installing,
        Installed,
        Uninstalling,
        ReadyToPurge,  // nothing is left of it, so that its catalogue may forget it
        CriticalError  // its files are gone; it stays so until somebody resets it
    };
    enum class ErrorType { None = -1, MissingFiles, VerificationFailure, DownloadFailure, InstallationFailure };
    enum class DownloadResult { Success, FailureToRetry, CriticalFailure, Cancelled };
    using OnStateChange = std::function<void(const DLCFile&)>;

    // Some files ship with the game and need no download.
    static constexpr const char* k_builtInResourcesFolder = "PrePackedContent/";

    static std::shared_ptr<DLCFile> Create(DLCFileManifest manifest, engine::Path destination, bool useChecksum,
                                           OnStateChange onStateChange);
    virtual ~DLCFile() = default;

    const std::string& Id() const { return m_manifest.source_url; }
    const std::string& FileName() const { return m_manifest.asset_id; }
    const std::string& SourceURL() const { return m_manifest.source_url; }
    std::int64_t DownloadSize() const { return m_manifest.size; }
    bool IsForLater() const { return m_manifest.isForLater; }
    const engine::Path& DestinationFilePath() const { return m_destinationFilePath; }
    virtual const engine::Path& InstallationFilePath() const { return m_destinationFilePath; }
    FSMState State() const { return m_state; }
    ErrorType Error() const { return m_error; }

    // From 0 to 1, or -1. Only files above 0 are downloaded. Back at 0 whenever the file starts from Initialise; who
    // wants it then tells the service so as soon as it is ReadyToDownload.
    float DownloadPriority() const { return m_downloadPriority; }

    // Looks again for what is there, as soon as nothing is under way.
    void Restart();
    // The same for many, whose work is done in one go. Ends when they know what is there.
    static engine::Task<> RestartAll(std::vector<std::shared_ptr<DLCFile>> files);
    void ResetErrorState();

    void OnDownloadStarted(std::shared_ptr<engine::WebWatch> request);
    void OnDownloadCompleted(DownloadResult result);
    void OnInstallStarted();

    // Deletes what is there; a purged file is then forgotten.
    void RequestUninstall() { RequestRemoval(false); }
    void RequestPurge() { RequestRemoval(true); }
    // A newer list names it again.
    void CallPurgeOff();
    bool UninstallRequested() const { return m_uninstallRequested; }
    bool PurgeRequested() const { return m_purgeRequested; }

    DESCRIBE_NESTED_ENUM(FSMState, None, Initialise, ReadyToDownload, Downloading, ReadyToInstall, Installing,
                         Installed, Uninstalling, ReadyToPurge, CriticalError)
    DESCRIBE_NESTED_ENUM(ErrorType, None, MissingFiles, VerificationFailure, DownloadFailure, InstallationFailure)

protected:
    // Where work on the disk leads.
    struct Outcome {
        FSMState next;
        ErrorType error = ErrorType::None;
    };

    DLCFile(DLCFileManifest manifest, engine::Path destination, bool useChecksum, OnStateChange onStateChange);

    // On a worker:
    virtual Outcome FindInstalled();
    virtual Outcome Install() { return {FSMState::Installed}; }
    virtual void DeleteAllFiles();

    ErrorType VerifyDestinationFile() const;
    // Whether there was a shipped copy to take.
    bool TryToCopyFromResources() const;
    // 32 small hexadecimal digits; empty when the file can't be read.
    static std::string CalculateFileChecksum(const engine::Path& file);
    static bool Exists(const engine::Path& file);
    bool UsesChecksum() const { return m_useChecksum; }

private:
    friend class DLCService;  // it has to know when a file waits for it
    void SetDownloadPriority(float priority) { m_downloadPriority = priority < 0 ? -1 : std::min(priority, 1.0f); }

    void NextState(FSMState next, ErrorType error = ErrorType::None);
    void ChangeState(FSMState next, ErrorType error = ErrorType::None);
    bool CanRestart();
    bool IsAt(FSMState state, const char* event) const;
    void RequestRemoval(bool purge);
    void HeedRemoval();
    // What their states ask for.
    static engine::Task<> WorkOnDisk(std::vector<std::shared_ptr<DLCFile>> files);
    Outcome DoWork();
    void OnWorkDone(Outcome outcome);
    void OnSettled();

    const DLCFileManifest m_manifest;
    const engine::Path m_destinationFilePath;
    const bool m_useChecksum;
    const OnStateChange m_onStateChange;
    FSMState m_state = FSMState::None;
    ErrorType m_error = ErrorType::None;
    float m_downloadPriority = 0;
    bool m_uninstallRequested = false, m_purgeRequested = false;
    bool m_isAtWork = false, m_isRestartDue = false;
    std::shared_ptr<engine::WebWatch> m_webDownloadRequest;
};

}  // namespace Velmora
