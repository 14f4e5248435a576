/*
 * Turns an error report into text for logs and readers, with its flags as True or False.
 */
#include "analytics/error_report_data.h"

#include <fmt/format.h>

namespace Velmora {

namespace {

// Day before month, padded with zeros: "05/03/2024 07:08:09 +00:00" is the fifth of March. The
// offset is fixed text, so the time must be in UTC already.
std::string BritishTime(const DateTime& time) {
    return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02} +00:00", time.Day(), time.Month(), time.Year(), time.Hour(),
                       time.Minute(), time.Second());
}

}  // namespace

std::string ErrorReportData::ToString() const {
    return fmt::format(
        "ErrorReportData Id={} - AppStartTime={} - AppErrorTime={} - ExceptionMessage={} - ExceptionStackTrace={} - "
        "ProcessId={} - ReporterKey={} - ReporterSignal={} - IsCrash={} - IsAppKill={}",
        Id, BritishTime(AppStartTime), BritishTime(AppErrorTime), ExceptionMessage, ExceptionStackTrace, ProcessId,
        ReporterKey, ReporterSignal, IsCrash ? "True" : "False", IsAppKill ? "True" : "False");
}

}  // namespace Velmora
