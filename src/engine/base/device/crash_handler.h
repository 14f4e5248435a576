#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/files.h"

namespace engine {

// Writes down how the game died, for the next start to read. It works when memory is broken and the stack is full,
// since it uses neither; after it the system makes its own dump as always.
class CrashHandler {
public:
    // Where the record goes. Listens to the log from now on, to keep its last lines.
    static void Install(const Path& file);
    static void SetVersion(std::string_view version);
    // Something that isn't in the log, such as what the player did last.
    static void NoteLine(std::string_view line);
    // For threads that may fill their stack: gives the calling one a second stack to crash on. The one that installs
    // the handler has it.
    static void GuardThread();
    // For an exception that ends the game without a crash. A crash that follows from it isn't written any more.
    static void Record(const std::exception& error);
};

// What the handler has written.
struct CrashRecord {
    int signal = 0;  // 0 when an error ended the game without one
    int processId = 0;
    std::int64_t started = 0, died = 0;  // Unix seconds
    std::string version;
    std::string program;                // tells whether this is still the same one
    std::string message;                // of the exception that nobody caught
    std::vector<std::uint64_t> frames;  // where each call stood, the last one first
    std::string memoryMap;              // as the system writes it
    std::vector<std::string> log;       // the oldest first

    // None when the game ended well, or when nothing of the record can be read.
    static std::optional<CrashRecord> Read(const Path& file);
    static std::string CurrentProgram();
};

}  // namespace engine
