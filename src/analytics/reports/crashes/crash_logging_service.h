#pragma once

#include <functional>
#include <string>
#include <vector>

#include "analytics/error_report_data.h"
#include "analytics/reports/sending/report_sender.h"
#include "engine/base/device/crash_handler.h"

namespace Velmora {

// Goes with a report, for who mends the game.
struct ErrorReportAttachment {
    std::string FileName;
    std::string Text;
    DESCRIBE(ErrorReportAttachment, (), FileName, Text)
};

// Makes reports of the crashes that the game has left behind. Each stays on the disk as a text that people can read,
// with the last lines of the log; once the player has agreed, it also goes out, without them.
class CrashLoggingService : public engine::Tracked {
public:
    explicit CrashLoggingService(ReportSender& sender);
    ~CrashLoggingService() override;

    engine::Event<const ErrorReportData&> OnErrorReportSent;
    // Both may be missing: then every report is sent, and nothing goes with it.
    std::function<bool(const ErrorReportData&)> OnShouldProcessErrorReport;
    std::function<std::vector<ErrorReportAttachment>(const ErrorReportData&)> OnPackingErrorReport;

    // The player, as the backend knows him.
    void SetUserId(const std::string& id) { m_userId = id.empty() ? "No user ID available" : id; }

    // Reads what the last run has left behind.
    engine::Task<> Start();
    // All reports that wait; more may come until the game ends.
    void SendReports(bool hasConsent);

private:
    void Send(const ErrorReportData& report);

    ReportSender& m_sender;
    std::string m_userId;
    bool m_isAllowed = false;
};

}  // namespace Velmora
