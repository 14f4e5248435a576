/*
 * Entries of all levels end in Write, which prints them to the standard error stream if the level
 * allows and then calls the listeners on the writing thread. The listeners, the printed level and
 * the count of captures sit in one shared record. LogCapture is itself a listener: while one
 * lives, warnings and errors go to its list instead of the terminal, and Info is still printed.
 */
#include "engine/base/log.h"

#include <atomic>
#include <cstdio>
#include <map>
#include <mutex>

namespace engine {

namespace {

struct Listeners {
    // Guards the map and lastNumber; the two atomics are read without it.
    std::mutex mutex;
    std::map<int, std::shared_ptr<Log::Listener>> byNumber;
    int lastNumber = 0;
    std::atomic<LogLevel> printed = LogLevel::Info;
    std::atomic<int> captures = 0;
};

Listeners& Shared() {
    // Never destroyed: entries may still come while the program ends.
    static Listeners* listeners = new Listeners;
    return *listeners;
}

const char* Prefix(LogLevel level) {
    switch (level) {
        case LogLevel::Info: return "";
        case LogLevel::Warning: return "Warning: ";
        default: return "Error: ";
    }
}

}  // namespace

void Log::Write(LogLevel level, const std::string& text) {
    Listeners& shared = Shared();
    if (level >= shared.printed && (shared.captures == 0 || level == LogLevel::Info)) {
        // Unlike fmt::print it doesn't throw when nobody can take it, such as a full disk.
        std::fputs(fmt::format("{}{}\n", Prefix(level), text).c_str(), stderr);
    }
    // Listeners are copied under the lock but called after its release, so that a listener may
    // itself write, add or remove without a deadlock. One that is removed meanwhile may still get
    // this entry; the shared pointer keeps it alive for the call.
    std::vector<std::shared_ptr<Listener>> listeners;
    {
        std::lock_guard lock(shared.mutex);
        for (const auto& [number, listener] : shared.byNumber) listeners.push_back(listener);
    }
    for (const auto& listener : listeners) (*listener)(level, text);
}

void Log::Exception(std::string_view doing, const std::exception& exception) {
    Write(LogLevel::Exception, fmt::format("{}: {}", doing, exception.what()));
}

void Log::CurrentException(std::string_view doing) {
    try {
        // Rethrows the exception being handled to learn its type; outside a catch block this ends
        // the program.
        throw;
    } catch (const std::exception& exception) { Exception(doing, exception); } catch (...) {
        Write(LogLevel::Exception, fmt::format("{}: an exception of unknown kind", doing));
    }
}

int Log::AddListener(Listener listener) {
    Listeners& shared = Shared();
    std::lock_guard lock(shared.mutex);
    shared.byNumber[++shared.lastNumber] = std::make_shared<Listener>(std::move(listener));
    return shared.lastNumber;
}

void Log::RemoveListener(int number) {
    Listeners& shared = Shared();
    std::lock_guard lock(shared.mutex);
    shared.byNumber.erase(number);
}

void Log::SetPrintedLevel(LogLevel level) { Shared().printed = level; }

struct LogCapture::Kept {
    std::mutex mutex;
    std::vector<std::string> entries;
};

LogCapture::LogCapture() : m_kept(std::make_shared<Kept>()) {
    ++Shared().captures;
    // The listener shares ownership of the list, since a call on another thread may outlast the
    // capture.
    m_listener = Log::AddListener([kept = m_kept](LogLevel level, const std::string& text) {
        if (level == LogLevel::Info) return;
        std::lock_guard lock(kept->mutex);
        kept->entries.push_back(text);
    });
}

LogCapture::~LogCapture() {
    Log::RemoveListener(m_listener);
    --Shared().captures;
}

std::vector<std::string> LogCapture::Entries() const {
    std::lock_guard lock(m_kept->mutex);
    return m_kept->entries;
}

bool LogCapture::Has(std::string_view text) const {
    for (const std::string& entry : Entries()) {
        if (entry.find(text) != std::string::npos) return true;
    }
    return false;
}

}  // namespace engine
