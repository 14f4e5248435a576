/*
 * Downloads files to a temporary place and moves each to its destination once it is complete.
 * DownloadFileAsync enters the file in m_activeDownloads, Fetch sends the request and has a worker
 * do the move, and the outcome goes back to the file. Failures are counted by file id in the
 * back-off tracker, which CanDownload asks before another attempt. Update has to be called
 * regularly, as it alone notices downloads that stand still.
 */
#include "content/dlc/files/dlc_file_downloader.h"

#include <algorithm>
#include <cerrno>
#include <cstring>

#include <fcntl.h>
#include <unistd.h>

#include "content/dlc/files/disk_room.h"
#include "content/dlc/files/dlc_log.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

// What went wrong; empty when the file lies at its new place, whatever happens to the machine from now on.
std::string MoveToDestination(const engine::Path& from, const engine::Path& to) {
    const int file = ::open(from.c_str(), O_RDONLY | O_CLOEXEC);
    // The content is flushed before the rename, so that a power cut can't leave the final name on
    // a file whose data never reached the disk. The first step that fails stops the rest.
    const bool isMoved = file >= 0 && ::fdatasync(file) == 0 && ::rename(from.c_str(), to.c_str()) == 0;
    // Read errno before close, which could change it.
    const std::string error = isMoved ? "" : to.string() + ": " + std::strerror(errno);
    if (file >= 0) ::close(file);
    return error;
}

// Networks that want a login first answer everything with a page of their own.
bool IsSomebodysPage(const engine::WebAnswer& answer, const engine::Path& wanted) {
    const std::string* type = engine::FindHeader(answer.headers, "Content-Type");
    // The header often goes on, as in "text/html; charset=utf-8", so only its start is compared. A
    // destination ending in .htm or .html may well be a page, and an answer without the header
    // passes.
    return type && type->starts_with("text/html") && !wanted.extension().string().starts_with(".htm");
}

}  // namespace

// Downloads that are only being moved don't count. With 3 slots and 3 entries, one of which has
// arrived, 2 are taken and another may begin.
bool DLCFileDownloader::HasFreeDownloadSlot() const {
    const auto taken =
        std::ranges::count_if(m_activeDownloads, [](const auto& each) { return !each.second.hasArrived; });
    return taken < static_cast<std::ptrdiff_t>(m_downloadSlotsCount);
}

// Says nothing about slots; HasFreeDownloadSlot has to be asked as well.
bool DLCFileDownloader::CanDownload(const DLCFile& file) const {
    return !m_activeDownloads.contains(file.Id()) && m_backOffTracker.CanMakeAttempt(file.Id(), DateTime::UtcNow());
}

std::optional<float> DLCFileDownloader::GetDownloadProgress(const std::string& id) const {
    const auto download = m_activeDownloads.find(id);
    return download == m_activeDownloads.end() ? std::nullopt : std::optional(download->second.request->Share());
}

engine::Task<> DLCFileDownloader::DownloadFileAsync(std::shared_ptr<DLCFile> file) {
    // Returns without telling the file anything. The back-off isn't checked here, so the caller
    // asks CanDownload first.
    if (!HasFreeDownloadSlot() || file->State() != DLCFile::FSMState::ReadyToDownload) co_return;
    Download& download = m_activeDownloads[file->Id()];
    // Without this, lastArrival would be 0, and Update would cancel the download at once: at time
    // 1000 with a timeout of 5, 1000 is far beyond 0 + 5.
    download.lastArrival = engine::Time::RealNow();
    file->OnDownloadStarted(download.request);
    const auto fetching = Fetch(file, download.request);
    const std::string error = co_await fetching;
    // The entry goes before the file is told, so that whoever reacts to the new state finds the
    // slot free and the file no longer under way.
    m_activeDownloads.erase(file->Id());
    if (error.empty()) {
        DlcLog().VerboseFormat("[DLCService] Download task for DLCFile '{0}' succeeded", file->Id());
        m_backOffTracker.TrackAttemptSuccessful(file->Id());
    }
    file->OnDownloadCompleted(error.empty() ? DLCFile::DownloadResult::Success : BookFailure(*file, error));
}

engine::Task<std::string> DLCFileDownloader::Fetch(std::shared_ptr<DLCFile> file,
                                                   std::shared_ptr<engine::WebWatch> request) {
    const engine::Path temporary = TemporaryPath(*file);
    std::string problem;
    // Exceptions become text like other problems, so that the caller still gets to free the slot
    // and tell the file.
    try {
        std::filesystem::create_directories(temporary.parent_path());
        DiskRoom::Demand(temporary.parent_path(), file->DownloadSize());
        const auto sending = engine::Web::Send(
            {.url = file->SourceURL(), .timeoutSeconds = 0, .file = temporary, .watch = std::move(request)});
        const engine::WebAnswer answer = co_await sending;
        // Set for failed answers too. It frees the slot and keeps Update from taking the time of
        // the move, when no bytes arrive, for a standstill.
        m_activeDownloads[file->Id()].hasArrived = true;
        problem = answer.error;
        if (problem.empty() && IsSomebodysPage(answer, file->DestinationFilePath()))
            problem = "A web page came instead";
        if (problem.empty()) {
            // Flushing a large file can take long, hence the worker. It gets copies of the paths
            // only.
            const auto moving = engine::OnWorker([temporary, destination = file->DestinationFilePath()] {
                return MoveToDestination(temporary, destination);
            });
            problem = co_await moving;
        }
    } catch (const std::exception& error) { problem = error.what(); }
    std::error_code ignored;
    // The next attempt starts from nothing. After a successful move there is no temporary file
    // left.
    if (!problem.empty()) std::filesystem::remove(temporary, ignored);
    co_return problem;
}

DLCFile::DownloadResult DLCFileDownloader::BookFailure(const DLCFile& file, const std::string& error) {
    using Result = DLCFile::DownloadResult;
    const std::string& id = file.Id();
    // A cancelled request ends with an error as well, so this is asked first: what was stopped on
    // purpose mustn't count as a failed attempt.
    if (file.UninstallRequested()) {
        DlcLog().VerboseFormat("[DLCService] Download task for file '{0}' cancelled", id);
        m_backOffTracker.RemoveTracker(id);
        return Result::Cancelled;
    }
    DlcLog().WarnFormat("[DLCService] Download task for file '{0}' failed with error: {1}", id, error);
    m_backOffTracker.TrackAttemptFailed(id, DateTime::UtcNow());
    // With 3 attempts allowed, a count of 1 or 2 means another try and 3 is final. The count is
    // then dropped, so a later request starts afresh.
    if (m_backOffTracker.GetAttemptsCount(id) < m_maxDownloadAttempts) return Result::FailureToRetry;
    m_backOffTracker.RemoveTracker(id);
    return Result::CriticalFailure;
}

void DLCFileDownloader::Update() {
    if (DownloadRequestTimeoutInSeconds == 0) return;
    const double now = engine::Time::RealNow();
    for (auto& [id, download] : m_activeDownloads) {
        if (download.hasArrived) continue;
        const std::int64_t received = download.request->Received();
        // Only a growing byte count renews the time. With a timeout of 5 and the last growth seen
        // at 20.0, the first call after 25.0 cancels.
        if (received > download.receivedBytes) download.lastArrival = now;
        download.receivedBytes = received;
        // A cancelled download stays in the map until its task ends; without the second test it
        // would be cancelled and logged again on each call.
        if (now <= download.lastArrival + DownloadRequestTimeoutInSeconds || download.request->IsCancelled()) continue;
        DlcLog().Warn("[DLCService] EngineWebRequest aborted due to time out");
        download.request->Cancel();
    }
}

}  // namespace Velmora
