#pragma once

#include <exception>
#include <source_location>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/base/ref.h"

namespace Velmora {

// The game's log functions. Each entry is tagged with the class and method that wrote it:
//
//     LogUtils::WarningLog(fmt::format("no rule for level {}", level));
//     -> Velmora.LevelRules::Find - no rule for level 12
//
// Callable from any thread.
class LogUtils {
public:
    using Caller = std::source_location;

    static void DebugLog(std::string_view message, const Caller& caller = Caller::current());
    static void WarningLog(std::string_view message, const Caller& caller = Caller::current());
    static void ErrorLog(std::string_view message, const Caller& caller = Caller::current());
    // context names the object that the failure happened to.
    static void ExceptionLog(const std::exception& exception, std::string_view context = {});

    // Tells listeners of what has happened: one that fails is logged, and the teller goes on.
    template <class Raise>
    static void Tell(std::string_view what, Raise raise) {
        try {
            raise();
        } catch (const std::exception& exception) { ExceptionLog(exception, what); }
    }

    // Throws, and remembers the text, when the condition does not hold. Whoever catches it decides what to log.
    static void Assert(bool condition, std::string_view message, const Caller& caller = Caller::current());
    // The text of the last failed assertion.
    static std::string LastError();

    // A map as one text, for people to read; "null" when there is none.
    template <class Map>
    static std::string DictionaryToLog(const Map* dictionary, std::string_view pairSeparator = "\r\n\t",
                                       std::string_view keyValueSeparator = "→") {
        if (!dictionary) return "null";
        std::string text;
        for (const auto& [key, value] : *dictionary) {
            text += fmt::format("{}{}{}{}", pairSeparator, key, keyValueSeparator, value);
        }
        return text;
    }

    // Adds a line to the log file that stays with the player's data. Throws when it can't be written.
    static void LogToFile(std::string_view message);

    // "Velmora.TransitionService::StartTransition"
    static std::string PrefixOf(const Caller& caller);

private:
    static constexpr const char* k_logFile = "KZRLog.txt";
};

}  // namespace Velmora
