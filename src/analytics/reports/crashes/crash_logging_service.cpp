/*
 * Turns the crash record left by an earlier run into a report, kept as a text and as JSON, and
 * sends the JSON once that is allowed. Start does the first part on a worker and then sends if
 * consent has already come; otherwise a later SendReports does it. The files in the Crashes folder
 * are what joins the two halves, so a report can wait there through several runs.
 */
#include "analytics/reports/crashes/crash_logging_service.h"

#include <csignal>
#include <cstring>

#include "analytics/reports/crashes/stack_names.h"
#include "backend/time/time_service.h"
#include "core/log/debug_manager.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

constexpr std::size_t k_keptTexts = 10;

engine::Path Folder() { return engine::Folders::Persistent() / "Crashes"; }
engine::Path RecordFile() { return Folder() / "last.record"; }

ErrorReportData MakeReport(const engine::CrashRecord& record) {
    // Gives the name without its prefix, ABRT for SIGABRT, or null for a number it doesn't know. A
    // record without a signal skips the call, and both cases leave ReporterSignal empty.
    const char* signal = record.signal ? ::sigabbrev_np(record.signal) : nullptr;
    // Also the name of the files: died 5000 in process 42 gives 5000-42.
    return {.Id = fmt::format("{}-{}", record.died, record.processId),
            .AppVersion = record.version,
            .AppStartTime = TimeService::EpochSecondsToDateTime(record.started),
            .AppErrorTime = TimeService::EpochSecondsToDateTime(record.died),
            .ExceptionMessage = record.message,
            .ExceptionStackTrace = NameStack(record),
            .ProcessId = record.processId,
            .ReporterKey = "crash-handler",
            .ReporterSignal = signal ? fmt::format("SIG{}", signal) : ""};
}

std::string TextFor(const ErrorReportData& report, const engine::CrashRecord& record) {
    return fmt::format("Version {}, {} UTC, after {} seconds\n{}\n{}\n\n{}\nThe last lines of the log:\n{}\n",
                       report.AppVersion, report.AppErrorTime.ToText(), record.died - record.started,
                       report.ReporterSignal, report.ExceptionMessage, report.ExceptionStackTrace,
                       fmt::join(record.log, "\n"));
}

std::vector<engine::Path> FilesWith(const char* extension) {
    std::vector<engine::Path> files = engine::Files::ListBelow(Folder());
    std::erase_if(files, [extension](const engine::Path& file) { return file.extension() != extension; });
    return files;
}

// On a worker: finding the names takes a while.
void KeepReportOfLastRun() {
    const auto record = engine::CrashRecord::Read(RecordFile());
    if (!record) return;
    const ErrorReportData report = MakeReport(*record);
    const engine::Path file = Folder() / report.Id;
    const bool isKept = engine::Files::Write(file.string() + ".txt", TextFor(report, *record)) &&
                        engine::Files::Write(file.string() + ".json", engine::FormatJson(engine::ToJson(report)));
    std::error_code error;
    // The record goes only when both files are written; otherwise the next start tries again,
    // under the same names, since the Id comes from the record.
    if (isKept) std::filesystem::remove(RecordFile(), error);
    // Their names begin with the time.
    for (const char* extension : {".txt", ".json"}) {
        const auto files = FilesWith(extension);
        // With 12 files the first two go. Adding on the left avoids size() - 10, which would wrap
        // round to a huge number when there are fewer than ten.
        for (std::size_t i = 0; i + k_keptTexts < files.size(); ++i) std::filesystem::remove(files[i], error);
    }
}

}  // namespace

CrashLoggingService::CrashLoggingService(ReportSender& sender) : m_sender(sender) {
    SetUserId("");
    DebugManager::SetBreadcrumbListener([](const std::string& text) { engine::CrashHandler::NoteLine(text); });
}

// The listener is held by DebugManager, not by this object, so it has to be taken back here.
CrashLoggingService::~CrashLoggingService() { DebugManager::SetBreadcrumbListener({}); }

engine::Task<> CrashLoggingService::Start() {
    const engine::Ref<CrashLoggingService> self(this);
    const auto keeping = engine::OnWorker(KeepReportOfLastRun);
    co_await keeping;
    // The service may be gone when the worker is done, so self is tested before a member is
    // touched. A SendReports during the wait may have come too early for the new report, hence the
    // second call.
    if (self && m_isAllowed) SendReports(true);
}

void CrashLoggingService::SendReports(bool hasConsent) {
    m_isAllowed = hasConsent;
    m_sender.SetIsAllowed(hasConsent);
    // The files stay where they are, for a later call.
    if (!m_sender.IsOpen()) return;
    for (const engine::Path& file : FilesWith(".json")) {
        const std::string source = file.string();
        try {
            Send(engine::FromJson<ErrorReportData>(engine::ParseJson(engine::Files::Read(file).value_or(""), source),
                                                   source));
        } catch (const engine::DataError& error) { engine::Log::Warning("{}", error.what()); }
        std::error_code error;
        // Removed whether the report was sent, turned down by OnShouldProcessErrorReport or
        // unreadable as data, so a damaged file doesn't come back at each start. The text beside
        // it stays until newer ones push it out.
        std::filesystem::remove(file, error);
    }
}

void CrashLoggingService::Send(const ErrorReportData& report) {
    if (OnShouldProcessErrorReport && !OnShouldProcessErrorReport(report)) return;
    engine::JsonValue letter{{"userId", m_userId}, {"report", engine::ToJson(report)}};
    if (OnPackingErrorReport) letter["attachments"] = engine::ToJson(OnPackingErrorReport(report));
    m_sender.Add(std::move(letter));
    // Raised once the letter is handed to m_sender, which says nothing yet of its arrival.
    OnErrorReportSent.Raise(report);
}

}  // namespace Velmora
