#include "analytics/reports/sending/report_sender.h"

#include <algorithm>
#include <chrono>
#include <mutex>
#include <utility>
#include <vector>

#include "content/packs/hash_utils.h"
#include "engine/base/files.h"
#include "engine/base/frame_time.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/base/storage/journal.h"
#include "engine/net/web_request.h"

namespace Velmora {

namespace {

constexpr double k_usualPause = 10, k_longestPause = 600;  // seconds
constexpr std::size_t k_mostBytes = 4'500'000;

}  // namespace

// What waits, first in memory for whoever writes next, then on the disk.
class ReportSender::Outbox {
public:
    struct Letter {
        engine::Journal::Batch batch;
        std::string body;
    };

    explicit Outbox(engine::Path folder) : m_journal(std::move(folder), k_mostBytes) {}

    // True when nobody is writing, so that the caller must see to it.
    bool Add(engine::JsonValue report) {
        const std::lock_guard guard(m_waitingMutex);
        m_waiting.push_back(std::move(report));
        return !std::exchange(m_hasWriter, true);
    }
    void Write() {
        const std::lock_guard order(m_journalMutex);
        while (true) {
            std::vector<engine::JsonValue> reports;
            {
                const std::lock_guard guard(m_waitingMutex);
                reports.swap(m_waiting);
                m_hasWriter = !reports.empty();
            }
            if (reports.empty()) return;
            for (const engine::JsonValue& report : reports) m_journal.Add(report);
        }
    }
    std::optional<Letter> Oldest(engine::JsonValue envelope) {
        Write();
        auto batch = m_journal.Oldest();
        if (!batch) return std::nullopt;
        envelope["reports"] = batch->entries;
        // An answer may be lost: by this the service knows what it has already of this device.
        envelope["batch"] = Content::HashUtils::GetMD5HashStringForBytes(envelope.value("device", std::string()) +
                                                                         engine::FormatJson(envelope["reports"]));
        return Letter{std::move(*batch), engine::FormatJson(envelope)};
    }
    void Forget(const Letter& letter) { m_journal.Forget(letter.batch); }

private:
    std::mutex m_journalMutex;
    engine::Journal m_journal;
    std::mutex m_waitingMutex;  // guards the rest, and only for a moment
    std::vector<engine::JsonValue> m_waiting;
    bool m_hasWriter = false;
};

ReportSender::ReportSender(const std::string& address, const std::string& name)
    : m_url(address + "/" + name), m_pause(k_usualPause) {
    if (!address.empty()) m_outbox = std::make_shared<Outbox>(engine::Folders::Persistent() / "Reports" / name);
}

ReportSender::~ReportSender() = default;

void ReportSender::Add(engine::JsonValue report) {
    if (!IsOpen()) return;
    // It also tells batches apart that say the same, so it is the machine's: the clock of runs without a window begins
    // anew each time.
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    report["time"] = std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    if (!m_outbox->Add(std::move(report))) return;
    engine::WorkerPool::Run([outbox = m_outbox] { outbox->Write(); });
}

void ReportSender::Update() {
    const double now = engine::Time::RealNow();
    if (!IsOpen() || m_isSending || now < m_nextSending) return;
    Send().Forget();
}

engine::Task<> ReportSender::Send() {
    if (!IsOpen() || std::exchange(m_isSending, true)) co_return;
    const engine::Ref<ReportSender> self(this);
    while (true) {
        const engine::Task<bool> sending = SendOldest();
        const bool isSent = co_await sending;
        if (!self) co_return;
        if (!isSent || !IsOpen()) break;
    }
    m_isSending = false;
    m_nextSending = engine::Time::RealNow() + m_pause;
}

// False when there was nothing to send, or nobody to take it.
engine::Task<bool> ReportSender::SendOldest() {
    const engine::Ref<ReportSender> self(this);
    const auto outbox = m_outbox;
    const auto reading = engine::OnWorker([outbox, envelope = m_envelope] { return outbox->Oldest(envelope); });
    const std::optional<Outbox::Letter> letter = co_await reading;
    if (!letter || !self || !IsOpen()) co_return false;
    const auto asking = engine::Web::Send({.method = "POST",
                                           .url = m_url,
                                           .headers = {{"Content-Type", "application/json"}},
                                           .body = letter->body,
                                           .timeoutSeconds = 20});
    const engine::WebAnswer answer = co_await asking;
    constexpr int k_timeout = 408, k_tooMany = 429, k_serversFault = 500;
    const bool isLater = answer.hasNetworkError || answer.status == k_timeout || answer.status == k_tooMany ||
                         answer.status >= k_serversFault;
    // What the service will never take must not keep the rest from it.
    if (!isLater) {
        const auto forgetting = engine::OnWorker([outbox, letter] { outbox->Forget(*letter); });
        co_await forgetting;
    }
    if (!self) co_return false;
    m_pause = isLater ? std::min(m_pause * 2, k_longestPause) : k_usualPause;
    if (answer.hasHttpError && !isLater)
        engine::Log::Warning("{} refused {} reports: {}", m_url, letter->batch.entries.size(), answer.status);
    if (isLater || answer.hasHttpError || answer.body.empty()) co_return !isLater;
    try {
        AnsweredEvent.Raise(engine::ParseJson(answer.body, m_url));
    } catch (const engine::DataError& error) { engine::Log::Warning("{}", error.what()); }
    co_return true;
}

}  // namespace Velmora
