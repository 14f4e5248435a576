/*
 * Drives a file through its states, from looking at the disk through download and installation to
 * removal. NextState announces a change and, for states that need the disk, sends DoWork to a
 * worker; its outcome comes back through OnWorkDone, which picks the next state. The download
 * events move the file on in the same way. Removals and restarts asked for at a bad moment are
 * only noted in flags, and OnSettled takes them up once neither disk work nor a download is under
 * way.
 */
#include "content/dlc/files/dlc_file.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "content/dlc/files/dlc_file_zip.h"
#include "content/dlc/files/dlc_log.h"
#include "content/packs/hash_utils.h"
#include "engine/base/resources.h"

namespace Velmora {

using State = DLCFile::FSMState;

std::shared_ptr<DLCFile> DLCFile::Create(DLCFileManifest manifest, engine::Path destination, bool useChecksum,
                                         OnStateChange onStateChange) {
    if (manifest.type == DLCFileManifest::Type::Zip)
        return std::make_shared<DLCFileZip>(std::move(manifest), std::move(destination), useChecksum,
                                            std::move(onStateChange));
    // The constructor is protected and out of reach for make_shared, hence the plain new.
    return std::shared_ptr<DLCFile>(
        new DLCFile(std::move(manifest), std::move(destination), useChecksum, std::move(onStateChange)));
}

DLCFile::DLCFile(DLCFileManifest manifest, engine::Path destination, bool useChecksum, OnStateChange onStateChange)
    : m_manifest(std::move(manifest)),
      m_destinationFilePath(std::move(destination)),
      m_useChecksum(useChecksum),
      m_onStateChange(std::move(onStateChange)) {}

// The listener is called after the state is set but before priority and flags are cleared, so it
// still sees the old ones. A priority set during the call for Initialise is therefore lost. If the
// listener has moved the file on from Initialise, nothing is cleared.
void DLCFile::ChangeState(FSMState next, ErrorType error) {
    DlcLog().VerboseFormat("[DLCService] File '{0}' is changing state from '{1}' to '{2}' - Error: {3}", Id(),
                           engine::EnumName(m_state), engine::EnumName(next), engine::EnumName(error));
    m_state = next;
    m_error = next == State::CriticalError ? error : ErrorType::None;
    if (m_onStateChange) m_onStateChange(*this);
    if (m_state != State::Initialise) return;
    m_downloadPriority = 0;
    m_uninstallRequested = m_purgeRequested = false;
}

void DLCFile::NextState(FSMState next, ErrorType error) {
    // This also ends the work for CriticalError: once the files are deleted the outcome is
    // CriticalError again, which changes nothing and keeps the first error.
    if (next == m_state) return;
    ChangeState(next, error);
    // Whoever heard of it may have sent the file on already.
    const bool needsDisk = next == State::Initialise || next == State::Installing || next == State::Uninstalling ||
                           next == State::CriticalError;
    if (m_state == next && needsDisk) WorkOnDisk({shared_from_this()}).Forget();
}

// The shared pointers in the list keep the files alive until the worker is done. Outcomes are
// handed out only when the whole list has been worked through, so one slow file holds back the
// others.
engine::Task<> DLCFile::WorkOnDisk(std::vector<std::shared_ptr<DLCFile>> files) {
    for (const auto& file : files) file->m_isAtWork = true;
    const auto working = engine::OnWorker([files] {
        std::vector<Outcome> outcomes;
        for (const auto& file : files) outcomes.push_back(file->DoWork());
        return outcomes;
    });
    const std::vector<Outcome> outcomes = co_await working;
    for (std::size_t i = 0; i < files.size(); ++i) files[i]->OnWorkDone(outcomes[i]);
}

DLCFile::Outcome DLCFile::DoWork() try {
    if (m_state == State::Initialise) return FindInstalled();
    // Uninstalling and CriticalError both come down to deleting the files.
    if (m_state != State::Installing) {
        DeleteAllFiles();
        return {m_state};
    }
    const ErrorType error = VerifyDestinationFile();
    if (error == ErrorType::None) return Install();
    DlcLog().ErrorFormat("[DLCService] Integrity check of the file '{0}' failed, error: '{1}'",
                         m_destinationFilePath.string(), engine::EnumName(error));
    return {State::CriticalError, error};
} catch (const std::exception& error) {
    DlcLog().ErrorFormat("[DLCService] The file '{0}' could not be dealt with: {1}", Id(), error.what());
    return {State::CriticalError, ErrorType::InstallationFailure};
}

void DLCFile::OnWorkDone(Outcome outcome) {
    m_isAtWork = false;
    // After an uninstall the worker's outcome is overruled, even a failure. The purge flag is read
    // only now, so a purge called off during the deletion leads back to Initialise.
    if (m_state == State::Uninstalling) outcome.next = m_purgeRequested ? State::ReadyToPurge : State::Initialise;
    NextState(outcome.next, outcome.error);
    OnSettled();
}

DLCFile::Outcome DLCFile::FindInstalled() {
    // Nobody else has such a file, and a newer version of the game may bring a newer one.
    const bool isPackaged = !m_manifest.source_url.starts_with("http");
    if (isPackaged && TryToCopyFromResources()) return {State::Installed};
    const ErrorType error = VerifyDestinationFile();
    if (error == ErrorType::None) return {State::Installed};
    // A file that is there but fails its check goes to CriticalError, whose disk work deletes it.
    if (error != ErrorType::MissingFiles) return {State::CriticalError, error};
    return {TryToCopyFromResources() ? State::Installed : State::ReadyToDownload};
}

void DLCFile::DeleteAllFiles() {
    std::error_code error;
    std::filesystem::remove(m_destinationFilePath, error);
    if (error)
        DlcLog().ErrorFormat("[DLCService] Encountered problems deleting the installed files in '{0}' - Error: {1}",
                             m_destinationFilePath.string(), error.message());
}

bool DLCFile::Exists(const engine::Path& file) {
    std::error_code error;
    return std::filesystem::exists(file, error);
}

DLCFile::ErrorType DLCFile::VerifyDestinationFile() const {
    if (!Exists(m_destinationFilePath)) return ErrorType::MissingFiles;
    // Without checksums it is enough that the file exists. Otherwise both sides are compared in
    // lower case, so the manifest may use capitals.
    const bool isSound = !m_useChecksum || CalculateFileChecksum(m_destinationFilePath) ==
                                               boost::algorithm::to_lower_copy(m_manifest.checksum);
    return isSound ? ErrorType::None : ErrorType::VerificationFailure;
}

std::string DLCFile::CalculateFileChecksum(const engine::Path& file) {
    return boost::algorithm::to_lower_copy(Content::HashUtils::GetMD5HashStringForFileAtPath(file));
}

bool DLCFile::TryToCopyFromResources() const {
    // The place of an archive from the web depends on its address, which may change while the archive stays the same.
    const bool isFetchedArchive =
        m_manifest.type == DLCFileManifest::Type::Zip && m_manifest.source_url.starts_with("http");
    // The folder and the last extension are dropped: a destination ending in regatta_boats.json is
    // looked up as PrePackedContent/regatta_boats.
    const engine::Path name = isFetchedArchive ? engine::Path(m_manifest.asset_id) : m_destinationFilePath;
    const auto shipped = engine::Resources::Text(k_builtInResourcesFolder + name.stem().string());
    if (!shipped) return false;
    // A copy with the same content isn't written again.
    const bool isThere = engine::Files::Read(m_destinationFilePath) == shipped;
    return isThere || engine::Files::Write(m_destinationFilePath, *shipped);
}

void DLCFile::OnSettled() {
    // Both callers come here after a change of state that may have started new disk work; the
    // flags then wait for the end of that work.
    if (m_isAtWork || m_state == State::Downloading) return;
    if (m_uninstallRequested) HeedRemoval();
    // The flag is cleared before Restart because CanRestart may set it again, for instance when
    // the removal above has just sent the file to Uninstalling.
    if (std::exchange(m_isRestartDue, false)) Restart();
}

void DLCFile::Restart() {
    if (CanRestart()) NextState(State::Initialise);
}

engine::Task<> DLCFile::RestartAll(std::vector<std::shared_ptr<DLCFile>> files) {
    std::erase_if(files, [](const auto& file) { return !file->CanRestart(); });
    // ChangeState is used instead of NextState, which would start separate disk work for each
    // file; here they share one run.
    for (const auto& file : files) file->ChangeState(State::Initialise);
    return WorkOnDisk(std::move(files));
}

// More than a question: when the file is busy, the answer is no, but the restart is noted for
// OnSettled. A file marked for purging or already at Initialise is turned down without a note.
bool DLCFile::CanRestart() {
    if (m_purgeRequested || m_state == State::Initialise) return false;
    m_isRestartDue = m_isAtWork || m_state == State::Downloading;
    return !m_isRestartDue;
}

void DLCFile::ResetErrorState() {
    if (m_state == State::CriticalError) Restart();
}

bool DLCFile::IsAt(FSMState state, const char* event) const {
    if (m_state == state) return true;
    DlcLog().ErrorFormat("[DLCService] DLCFile::{0}: The file '{1}' can't do that now. Current state {2}", event, Id(),
                         engine::EnumName(m_state));
    return false;
}

void DLCFile::OnDownloadStarted(std::shared_ptr<engine::WebWatch> request) {
    if (!IsAt(State::ReadyToDownload, "OnDownloadStarted")) return;
    // Stored before the change of state, so that a listener asking for removal during that change
    // finds a request to cancel.
    m_webDownloadRequest = std::move(request);
    NextState(State::Downloading);
}

void DLCFile::OnDownloadCompleted(DownloadResult result) {
    if (!IsAt(State::Downloading, "OnDownloadCompleted")) return;
    m_webDownloadRequest.reset();
    switch (result) {
        case DownloadResult::Success: NextState(State::ReadyToInstall); break;
        // The file doesn't pass through Initialise here, so it keeps its priority for the next
        // attempt.
        case DownloadResult::FailureToRetry: NextState(State::ReadyToDownload); break;
        case DownloadResult::CriticalFailure: NextState(State::CriticalError, ErrorType::DownloadFailure); break;
        case DownloadResult::Cancelled: NextState(m_purgeRequested ? State::ReadyToPurge : State::Initialise); break;
    }
    // A removal asked for during the download may come too late to cancel it. The file then stands
    // at ReadyToInstall, and this call sends it on to Uninstalling.
    OnSettled();
}

void DLCFile::OnInstallStarted() {
    if (IsAt(State::ReadyToInstall, "OnInstallStarted")) NextState(State::Installing);
}

void DLCFile::RequestRemoval(bool purge) {
    m_uninstallRequested = true;
    // The latest request counts: a plain uninstall after a purge takes the purge back.
    m_purgeRequested = purge;
    HeedRemoval();
}

void DLCFile::CallPurgeOff() {
    if (!std::exchange(m_purgeRequested, false)) return;
    // The download has been called off already, and nobody may take that for a failure.
    m_uninstallRequested = m_state == State::Downloading;
}

void DLCFile::HeedRemoval() {
    switch (m_state) {
        case State::ReadyToDownload:
            // Nothing has been installed yet, so a plain uninstall is already fulfilled and the
            // request is dropped.
            m_uninstallRequested = false;
            if (m_purgeRequested) NextState(State::ReadyToPurge);
            break;
        case State::Downloading:
            // Cancelling doesn't change the state here; that happens when OnDownloadCompleted
            // reports the result.
            if (m_webDownloadRequest) m_webDownloadRequest->Cancel();
            break;
        case State::ReadyToInstall:
        case State::Installed: NextState(State::Uninstalling); break;
        case State::CriticalError:
            // The disk work of CriticalError deletes the files, so a purge only has to wait for
            // its end. A plain uninstall leaves the file in its error state.
            if (m_purgeRequested && !m_isAtWork) NextState(State::ReadyToPurge);
            break;
        default: break;  // as soon as its work is done
    }
}

}  // namespace Velmora
