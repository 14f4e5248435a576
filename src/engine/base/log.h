#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include <fmt/format.h>

namespace engine {

enum class LogLevel { Info, Warning, Error, Exception };

// The engine's log. Entries may come from any thread; listeners hear each one on the thread that wrote it.
// Entries also go to the standard error stream, so that a person at a terminal sees them.
class Log {
public:
    using Listener = std::function<void(LogLevel, const std::string& text)>;

    template <class... Args>
    static void Info(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Warning(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
    }
    template <class... Args>
    static void Error(fmt::format_string<Args...> text, Args&&... args) {
        Write(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
    }
    // An exception that was caught, and what was being done when it came.
    static void Exception(std::string_view doing, const std::exception& exception);
    // The same for use in a `catch (...)` block.
    static void CurrentException(std::string_view doing);

    static void Write(LogLevel level, const std::string& text);

    // Returns a number to remove the listener with.
    static int AddListener(Listener listener);
    static void RemoveListener(int number);
    // The lowest level that is printed to the terminal.
    static void SetPrintedLevel(LogLevel level);
};

// Keeps the warnings and errors written while it lives, for tests that expect them; they are not printed.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<std::string> Entries() const;
    // True when some entry holds the text.
    bool Has(std::string_view text) const;

private:
    int m_listener = 0;
    struct Kept;
    std::shared_ptr<Kept> m_kept;
};

}  // namespace engine
