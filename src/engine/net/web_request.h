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

// Lets who asked see how far a request has come, and give it up. Callable from any thread.
class WebWatch {
public:
    // The answer comes soon, and says that it was cancelled.
    void Cancel() { m_isCancelled = true; }
    bool IsCancelled() const { return m_isCancelled; }
    // Bytes of the answer, with those that a continued file had before; 0 are expected while nobody knows.
    std::int64_t Received() const { return m_received; }
    std::int64_t Expected() const { return m_expected; }
    // From 0 to 1; 0 while nobody knows how much will come.
    float Share() const { return m_expected ? static_cast<float>(m_received) / static_cast<float>(m_expected) : 0.0f; }
    // For the network. Who has seen that something came can also ask how much is expected.
    void Note(std::int64_t received, std::int64_t expected) {
        m_expected = expected;
        m_received = received;
    }

private:
    std::atomic<bool> m_isCancelled = false;
    std::atomic<std::int64_t> m_received = 0, m_expected = 0;
};

struct WebRequest {
    std::string method = "GET";
    std::string url;
    Headers headers;
    std::string body;
    std::uint32_t timeoutSeconds = 5;  // of silence; what keeps coming may take longer
    Path file;  // takes the answer's body, unless that tells of an error; it comes in memory when this is empty
    bool continuesFile = false;   // asks for what the file lacks; name its version in "If-Range" when it may change
    std::uint64_t mostBytes = 0;  // a longer answer is refused; 0 is enough for any JSON, and no limit for files
    std::shared_ptr<WebWatch> watch = nullptr;
};

struct WebAnswer {
    int status = 0;
    bool hasNetworkError = false;  // nobody answered, or not to the end
    bool hasHttpError = false;     // somebody answered that it can't be done, or not there
    bool wasCancelled = false;
    std::string error;  // in words; empty when all went well
    Headers headers;
    std::string body;
    std::chrono::milliseconds duration{0};
};

// Sends requests over one shared pool of connections, on a thread of its own that begins with the first request.
// Certificates are always checked, and only reads follow a redirection.
class Web {
public:
    // Throws when the request itself is impossible, such as a header with a line break.
    static Task<WebAnswer> Send(WebRequest request);

    // For servers that run beside the game: connects to this "host:port" whatever the address says, and trusts the
    // certificates in this file instead of those of the system.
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
