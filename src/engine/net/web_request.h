#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"
#include "engine/base/ordered_map.h"
#include "engine/base/task.h"

namespace engine {

using Headers = OrderedMap<std::string, std::string>;
// The value of a header, whatever the case of its name; none when it is missing.
const std::string* FindHeader(const Headers& headers, std::string_view name);
// A moment as the web writes it: "Tue, 05 Jan 2027 10:00:00 GMT".
std::optional<std::chrono::system_clock::time_point> ParseHttpDate(const std::string& text);

// Follows a request while it is under way. Callable from any thread.
class WebProgress {
public:
    std::uint64_t ReceivedBytes() const { return m_received; }
    // From 0 to 1; 0 while nobody knows how much will come.
    float Share() const { return m_expected ? static_cast<float>(m_received) / static_cast<float>(m_expected) : 0.0f; }
    // Ends the request within a second, as one that failed.
    void Abort() { m_isAborted = true; }
    bool IsAborted() const { return m_isAborted; }
    void Set(std::uint64_t received, std::uint64_t expected) {
        m_received = received;
        m_expected = expected;
    }

private:
    std::atomic<std::uint64_t> m_received = 0, m_expected = 0;
    std::atomic<bool> m_isAborted = false;
};

struct WebRequest {
    std::string method = "GET";
    std::string url;
    Headers headers;
    std::string body;
    std::uint32_t timeoutSeconds = 5;  // 0: it may take any time
    Path file;                         // takes the answer's body; it comes in memory when this is empty
    std::shared_ptr<WebProgress> progress;
};

struct WebAnswer {
    int status = 0;
    bool hasNetworkError = false;  // nobody answered, or not to the end
    bool hasHttpError = false;     // somebody answered that it can't be done
    std::string error;             // in words; empty when all went well
    Headers headers;
    std::string body;
    std::chrono::milliseconds duration{0};
};

// Sends requests over one shared pool of connections, on a thread of its own that begins with the first request.
// Certificates are always checked.
class Web {
public:
    // Throws when the request itself is impossible, such as a header with a line break.
    static Task<WebAnswer> Send(WebRequest request);

    // For servers that run beside the game: encrypted requests go to this "host:port" whatever the address says, and
    // the certificates in this file are trusted instead of those of the system.
    struct Detour {
        std::string connectTo;
        Path certificates;
    };
    static void TakeDetour(Detour detour);
    static const Detour& GetDetour();

    // Drops what is under way and ends the thread.
    static void Stop();
};

}  // namespace engine
