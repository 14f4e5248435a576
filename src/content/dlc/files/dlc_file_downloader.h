#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "backend/transport/back_off.h"
#include "content/dlc/files/dlc_file.h"

namespace Velmora {

// Fetches a few files at a time, each straight to the disk beside its destination, where it goes in one step at the
// end. What fails is tried again later, though not for ever.
class DLCFileDownloader {
public:
    static constexpr std::uint32_t k_maxSlots = 10, k_defaultSlots = 3;
    static constexpr std::uint32_t k_maxAttempts = 10, k_defaultMaxAttempts = 3;
    static constexpr std::int64_t k_minSecondsForRetries = 5, k_maxSecondsForRetries = 120;

    void SetDownloadSlots(std::uint32_t count) { m_downloadSlotsCount = std::clamp(count, 1u, k_maxSlots); }
    void SetMaxDownloadAttempts(std::uint32_t count) { m_maxDownloadAttempts = std::clamp(count, 1u, k_maxAttempts); }
    // How long nothing may arrive; 0: for any time.
    std::uint32_t DownloadRequestTimeoutInSeconds = 5;

    bool HasFreeDownloadSlot() const;
    // Whether it isn't under way already, nor too early after a failure.
    bool CanDownload(const DLCFile& file) const;
    // From now on it isn't, and all attempts are left.
    void ForgetFailures(const std::string& id) { m_backOffTracker.RemoveTracker(id); }
    // From 0 to 1; none while the file isn't downloaded.
    std::optional<float> GetDownloadProgress(const std::string& id) const;
    engine::Task<> DownloadFileAsync(std::shared_ptr<DLCFile> file);
    // Ends downloads that have come to a standstill.
    void Update();

    static engine::Path TemporaryPath(const DLCFile& file) { return file.DestinationFilePath().string() + ".temp"; }

private:
    struct Download {
        std::shared_ptr<engine::WebWatch> request = std::make_shared<engine::WebWatch>();
        std::int64_t receivedBytes = 0;
        double lastArrival = 0;   // real time
        bool hasArrived = false;  // only the disk is busy with it, and the next one may begin
    };

    // What went wrong; empty when the file is at its destination.
    engine::Task<std::string> Fetch(std::shared_ptr<DLCFile> file, std::shared_ptr<engine::WebWatch> request);
    DLCFile::DownloadResult BookFailure(const DLCFile& file, const std::string& error);

    std::uint32_t m_downloadSlotsCount = k_defaultSlots;
    std::uint32_t m_maxDownloadAttempts = k_defaultMaxAttempts;
    std::map<std::string, Download> m_activeDownloads;
    BackOffTracker<std::string> m_backOffTracker =
        BackOffTracker<std::string>::CreateBackOffTrackerFullJitter(k_minSecondsForRetries, k_maxSecondsForRetries);
};

}  // namespace Velmora
