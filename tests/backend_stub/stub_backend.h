#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/files.h"
#include "engine/base/json_value.h"
#include "stub_players.h"
#include "stub_reports.h"

namespace Velmora {

// A backend that keeps its players in memory, on a port of this machine: enough for everything that the game asks of
// one. It can be told to behave badly. Callable from any thread.
class StubBackend {
public:
    // Port 0 takes a free one. Its certificate is made anew and lies in this folder.
    explicit StubBackend(const engine::Path& folder, unsigned short port = 0);
    ~StubBackend();

    static constexpr const char* k_domain = "stub.test";
    std::string Address() const;  // "127.0.0.1:8443"
    engine::Path Certificate() const;

    // What goes wrong with the next requests whose method and path begin like this.
    struct Fault {
        std::string request;  // "PUT /player-state"; empty means all
        int times = 1;
        double seconds = 0;         // keeps waiting
        int status = 0;             // answers this instead, and nothing else
        bool losesRequest = false;  // hangs up before it has done anything
        bool losesAnswer = false;   // hangs up when all is done
        bool sendsHalf = false;     // hangs up in the middle of the answer
        bool sendsHtml = false;     // the page of some hotel's network
        std::size_t blanks = 0;     // stand before the answer
    };
    void Add(Fault fault);
    void ForgetFaults();

    // From now on.
    void Lie(StubLies lies);

    // How many requests began like this.
    int Count(const std::string& request) const;
    // Tells of each request as it comes, on the server's thread.
    void Watch(std::function<void(const std::string&)> onRequest);
    // Ends all sessions, as if their time had come.
    void ExpireSessions();
    // Where the game may report to, and the events that have come so far.
    static std::string ReportsAddress() { return std::string("https://") + k_domain + StubReports::k_path; }
    std::vector<engine::JsonValue> Reports() const;
    // Everything that is kept, by the names that the answers use.
    engine::JsonValue Players() const;
    // The goods that the backend knows, as it sends them.
    void SetDefinitions(engine::JsonValue items);
    // Live events, settings and files, as StubPlayers describes them: {"offers": {...}, "files": [...]}
    void SetContent(const engine::JsonValue& content);
    // Offers the files of a folder, below this address and no faster than this; 0 is as fast as it goes.
    static std::string FilesAddress() { return std::string("https://api.") + k_domain + "/files"; }
    void ServeFiles(const engine::Path& folder, std::size_t bytesPerSecond = 0);
    // Lets the server's clock differ from the machine's.
    void SetClockAhead(double seconds);

private:
    class Server;
    std::unique_ptr<Server> m_server;
};

}  // namespace Velmora
