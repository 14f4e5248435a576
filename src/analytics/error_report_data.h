#pragma once

#include <string>

#include "core/utils/date_time.h"
#include "engine/base/describe.h"

namespace Velmora {

// A run of the game that ended badly, as it is told to those who mend it.
struct ErrorReportData {
    std::string Id;
    std::string AppVersion;
    DateTime AppStartTime, AppErrorTime;  // UTC
    std::string ExceptionMessage;
    std::string ExceptionStackTrace;
    int ProcessId = 0;
    std::string ReporterKey;
    std::string ReporterSignal;  // "SIGSEGV"
    bool IsCrash = true;
    bool IsAppKill = false;

    std::string ToString() const;

    DESCRIBE(ErrorReportData, (), Id, AppVersion, AppStartTime, AppErrorTime, ExceptionMessage, ExceptionStackTrace,
             ProcessId, ReporterKey, ReporterSignal, IsCrash, IsAppKill)
};

}  // namespace Velmora
