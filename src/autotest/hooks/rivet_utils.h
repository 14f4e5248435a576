#pragma once

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "core/utils/date_time.h"

namespace Velmora::Rivet {

// What the whole test framework writes into the log, and how it names times.
class RivetUtils {
public:
    // Also tells of failures that a step passes over.
    static inline bool Verbose = false;

    static void Log(std::string_view message);
    static void LogVerbose(std::string_view message);
    static void LogError(std::string_view message);
    static void LogException(const std::exception_ptr& error);

    // A line for the failure and for each that led to it: its type and its text.
    static std::string TextOf(const std::exception_ptr& error);

    static std::string ElapsedFromTimeSpan(TimeSpan span);       // "1 min 5 secs 20 ms"
    static std::string ElapsedFromTimeSpanShort(TimeSpan span);  // "1m 5s"

    // The same for the same text, on every machine.
    static std::int32_t GetChecksum(std::string_view text);
};

}  // namespace Velmora::Rivet
