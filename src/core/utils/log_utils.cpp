/*
 * Tags messages with the class and method that called, and passes them to the engine's log or
 * throws them when an assertion fails. NameIn cuts the qualified name out of the compiler's
 * signature, PrefixOf puts dots into it, and LineOf sets it before the message. LogToFile goes
 * past the engine's log and appends to a file of its own.
 */
#include "core/utils/log_utils.h"

#include <fstream>
#include <iostream>
#include <mutex>
#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora {

namespace {

std::mutex s_lastErrorMutex;
std::string s_lastError;

std::string LineOf(std::string_view message, const LogUtils::Caller& caller) {
    return fmt::format("{} - {}", LogUtils::PrefixOf(caller), message);
}

// "void Velmora::Box<int, 2>::Open(int) const" -> "Velmora::Box<int, 2>::Open"
std::string_view NameIn(std::string_view signature) {
    int depth = 0;
    std::size_t start = 0;
    for (std::size_t i = 0; i < signature.size(); ++i) {
        if (signature[i] == '<') ++depth;
        if (signature[i] == '>') --depth;
        // Spaces and parentheses among template arguments must not count: the space in "Box<int,
        // 2>" would otherwise move the start of the name into the brackets.
        if (depth > 0) continue;
        if (signature[i] == '(') return signature.substr(start, i - start);
        if (signature[i] == ' ' || signature[i] == '*' || signature[i] == '&') start = i + 1;
    }
    return signature;
}

}  // namespace

void LogUtils::DebugLog(std::string_view message, const Caller& caller) {
    engine::Log::Write(engine::LogLevel::Info, LineOf(message, caller));
}
void LogUtils::WarningLog(std::string_view message, const Caller& caller) {
    engine::Log::Write(engine::LogLevel::Warning, LineOf(message, caller));
}
void LogUtils::ErrorLog(std::string_view message, const Caller& caller) {
    engine::Log::Write(engine::LogLevel::Error, LineOf(message, caller));
}
void LogUtils::ExceptionLog(const std::exception& exception, std::string_view context) {
    engine::Log::Exception(context, exception);
}

void LogUtils::Assert(bool condition, std::string_view message, const Caller& caller) {
    if (condition) return;
    const std::string text = LineOf(message, caller);
    {
        // The lock ends before the throw, which uses the local text, so another thread failing at
        // the same time can't change this exception's message.
        const std::lock_guard lock(s_lastErrorMutex);
        s_lastError = text;
    }
    throw std::runtime_error(text);
}

std::string LogUtils::LastError() {
    const std::lock_guard lock(s_lastErrorMutex);
    return s_lastError;
}

void LogUtils::LogToFile(std::string_view message) {
    const engine::Path path = engine::Folders::Persistent() / k_logFile;
    std::ofstream file(path, std::ios::app | std::ios::binary);
    file << message << '\n';
    // Buffered text may be written out only on closing, so the check has to come after it; a
    // failed opening shows up there too.
    file.close();
    if (file) return;
    const std::string text = "the log file " + path.string() + " can't be written";
    std::cout << text << std::endl;
    throw std::runtime_error(text);
}

std::string LogUtils::PrefixOf(const Caller& caller) {
    const std::string_view name = NameIn(caller.function_name());
    // The last "::" stands before the method and is kept, while those before it become dots. A
    // name without one returns unchanged.
    const auto method = name.rfind("::");
    if (method == name.npos) return std::string(name);
    std::string prefix(name.substr(0, method));
    for (auto colons = prefix.find("::"); colons != prefix.npos; colons = prefix.find("::")) {
        prefix.replace(colons, 2, ".");
    }
    return prefix + std::string(name.substr(method));
}

}  // namespace Velmora
