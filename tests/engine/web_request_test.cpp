/*
 * Sends real requests through Web::Send to a small HTTP server on the loopback address and checks
 * what comes back, what lands in files and how many connections are open at once. The test thread
 * plays frames until a task is done, while the server answers on threads of its own. Those threads
 * call the server's answer function without a lock, so it may be replaced only after they have
 * finished, and the helpers of the fixture wait for that.
 */
#include "engine/net/web_request.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <thread>

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/app/frame.h"
#include "engine/base/container.h"
#include "engine/base/log.h"

namespace engine {
namespace {

using namespace std::chrono_literals;

// Answers one request for each connection, just as the test says. On threads of its own.
class Server {
public:
    class Visitor {
    public:
        explicit Visitor(int socket) : m_socket(socket) {}
        // MSG_NOSIGNAL turns a write to a client that has hung up into a plain error; without it
        // SIGPIPE would end the whole test program.
        void Say(const std::string& text) const { send(m_socket, text.data(), text.size(), MSG_NOSIGNAL); }
        // Returns when the other side has hung up.
        void WaitForEnd() const {
            char byte = 0;
            while (recv(m_socket, &byte, 1, 0) > 0) {}
        }

    private:
        int m_socket;
    };
    std::function<void(const std::string& request, const Visitor& visitor)> answer;
    std::atomic<int> requests = 0, now = 0, mostAtOnce = 0;

    Server() : m_socket(socket(AF_INET, SOCK_STREAM, 0)) {
        // Port 0 lets the system pick a free one, so runs side by side don't collide; getsockname
        // then tells which it was.
        sockaddr_in place{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof place;
        bind(m_socket, reinterpret_cast<sockaddr*>(&place), size);
        listen(m_socket, 64);
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&place), &size);
        m_port = ntohs(place.sin_port);
        m_thread = std::thread([this] { Accept(); });
    }
    ~Server() {
        // Makes the blocked accept fail, which ends Accept. Only after that thread is joined does
        // m_visits stop growing, so the visits are joined second.
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        for (std::thread& visit : m_visits) visit.join();
        close(m_socket);
    }
    std::string Url(const std::string& path) const { return fmt::format("http://127.0.0.1:{}{}", m_port, path); }

private:
    void Accept() {
        for (int visitor; (visitor = accept(m_socket, nullptr, nullptr)) >= 0;)
            m_visits.emplace_back([this, visitor] { Serve(visitor); });
    }
    void Serve(int visitor) {
        std::string request;
        // Reads up to the blank line that ends the headers, one byte at a time so that nothing
        // beyond it is taken. A body stays unread.
        for (char byte = 0; !request.ends_with("\r\n\r\n") && recv(visitor, &byte, 1, 0) > 0;) request += byte;
        ++requests;
        const int atOnce = ++now;
        // Raises the peak without a lock. A failed exchange loads the current peak into most, so
        // the loop stops when another thread has already gone as high.
        for (int most = mostAtOnce; most < atOnce && !mostAtOnce.compare_exchange_weak(most, atOnce);) {}
        answer(request, Visitor(visitor));
        // Counted down only after answer has returned, because LetVisitorsGo takes 0 to mean that
        // nobody is inside it.
        --now;
        close(visitor);
    }

    int m_socket, m_port = 0;
    std::vector<std::thread> m_visits;
    std::thread m_thread;
};

std::string Answer(const std::string& status, const std::string& body, const std::string& headers = "") {
    return fmt::format("HTTP/1.1 {}\r\nConnection: close\r\nContent-Length: {}\r\n{}\r\n{}", status, body.size(),
                       headers, body);
}

class WebRequestTest : public testing::Test {
protected:
    ~WebRequestTest() override {
        Frame::EndAll();
        std::filesystem::remove_all(file.parent_path());
    }
    // Fails after 20 seconds instead of hanging. The ASSERT leaves only this helper, not the test,
    // so callers go on and have to check again whether they got what they waited for.
    void PlayUntil(const std::function<bool()>& isOver) {
        const auto limit = std::chrono::steady_clock::now() + 20s;
        while (!isOver() && std::chrono::steady_clock::now() < limit) {
            std::this_thread::sleep_for(1ms);
            Frame::Step(0.001, project);
        }
        ASSERT_TRUE(isOver());
    }
    // What the server answers with may change only when nobody is being answered any more.
    void LetVisitorsGo() const {
        for (int i = 0; i < 2000 && server.now > 0; ++i) std::this_thread::sleep_for(1ms);
    }
    WebAnswer Ask(WebRequest request) {
        if (request.url.empty()) request.url = server.Url("/");
        const auto task = Web::Send(std::move(request));
        PlayUntil([&task] { return task.IsDone(); });
        LetVisitorsGo();
        return task.IsDone() ? task.Result() : WebAnswer();
    }
    void AlwaysAnswer(std::string text) {
        LetVisitorsGo();
        server.answer = [text = std::move(text)](const auto&, const auto& visitor) { visitor.Say(text); };
    }
    std::string Stored() const { return Files::Read(file).value_or("none"); }

    Server server;
    Container project{"the project"};
    const Path file = Path(testing::TempDir()) / ("web_" + std::to_string(getpid())) / "part";
};

// The five letters take 2.5 seconds in all, more than the timeout of 2, but no planned pause is
// longer than half a second: the timeout measures silence, not the whole transfer.
TEST_F(WebRequestTest, WhatKeepsComingMayTakeLongerThanItsTimeout) {
    server.answer = [](const auto&, const auto& visitor) {
        visitor.Say("HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 5\r\n\r\n");
        for (const char* letter : {"s", "t", "e", "a", "m"}) {
            std::this_thread::sleep_for(500ms);
            visitor.Say(letter);
        }
    };
    EXPECT_EQ(Ask({.timeoutSeconds = 2}).body, "steam");
    // Sends 2 of 5 promised bytes and holds the connection open, so the client's own timeout has
    // to end the request.
    server.answer = [](const auto&, const auto& visitor) {
        visitor.Say("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nst");
        visitor.WaitForEnd();
    };
    EXPECT_TRUE(Ask({.timeoutSeconds = 1}).hasNetworkError);
}

TEST_F(WebRequestTest, FilesTakeOnlyWhatBelongsToThem) {
    // The file holds four bytes, 0 to 3, so the part from 4 fits on its end and the one from 2
    // does not.
    const std::string rest = "Content-Range: bytes 4-7/8\r\n", other = "Content-Range: bytes 2-7/8\r\n";
    struct Case {
        std::string before, answer, after;
        bool continues = true, isGood = true;
    };
    const Case cases[] = {
        {"none", Answer("200 OK", "lamp"), "lamp"},
        {"none", Answer("200 OK", ""), ""},
        {"boat", Answer("200 OK", "lamp"), "lamp", false},
        {"boat", Answer("404 Not Found", "a page"), "boat", false, false},
        {"boat", Answer("206 Partial Content", "yard", rest), "boatyard"},
        {"boat", Answer("206 Partial Content", "atyard", other), "boat", true, false},
        {"boat", Answer("200 OK", "boatyard"), "boatyard"},  // it can't send parts
        {"boat", Answer("416 Range Not Satisfiable", "a page", "Content-Range: bytes */4\r\n"), "boat"},
        {"boat", Answer("416 Range Not Satisfiable", "a page", "Content-Range: bytes */3\r\n"), "boat", true, false},
        {"boat", Answer("503 Service Unavailable", "a page"), "boat", true, false},
    };
    for (const Case& c : cases) {
        std::filesystem::remove_all(file);
        std::filesystem::create_directories(file.parent_path());
        if (c.before != "none") Files::Write(file, c.before);
        std::string asked;
        server.answer = [&](const std::string& request, const auto& visitor) {
            // Written on a visitor's thread and read below without a lock, which is why Ask waits
            // for the visitors before it returns.
            asked = request;
            visitor.Say(c.answer);
        };
        const LogCapture log;
        const WebAnswer answer = Ask({.file = file, .continuesFile = c.continues});
        EXPECT_EQ(Stored(), c.after) << c.answer;
        EXPECT_EQ(!answer.hasNetworkError && !answer.hasHttpError, c.isGood) << c.answer;
        EXPECT_EQ(asked.find("Range: bytes=4-\r\n") != std::string::npos, c.continues && c.before == "boat");
    }
}

TEST_F(WebRequestTest, ShowsHowFarItIsAndCanBeGivenUp) {
    std::filesystem::create_directories(file.parent_path());
    Files::Write(file, "boat");
    server.answer = [](const auto&, const auto& visitor) {
        visitor.Say("HTTP/1.1 206 Partial Content\r\nContent-Length: 4\r\nContent-Range: bytes 4-7/8\r\n\r\nya");
        visitor.WaitForEnd();
    };
    const auto watch = std::make_shared<WebWatch>();
    // The timeout of 30 seconds lies beyond the 20 of PlayUntil, so it can't be what ends the
    // task.
    const auto task =
        Web::Send({.url = server.Url("/"), .timeoutSeconds = 30, .file = file, .continuesFile = true, .watch = watch});
    // Received counts the file too: 4 bytes on disk and 2 from the answer make 6 of 8.
    PlayUntil([&watch] { return watch->Received() == 6; });
    EXPECT_EQ(watch->Expected(), 8);
    watch->Cancel();
    PlayUntil([&task] { return task.IsDone(); });
    EXPECT_TRUE(task.Result().wasCancelled);
    EXPECT_EQ(Stored(), "boatya") << "it can go on from here";
}

TEST_F(WebRequestTest, ManyFilesShareAFewConnections) {
    server.answer = [](const auto&, const auto& visitor) {
        const std::string text = Answer("200 OK", "x");
        // Holds back the last byte for 30 ms, which keeps connections open long enough to overlap
        // and be counted.
        visitor.Say(text.substr(0, text.size() - 1));
        std::this_thread::sleep_for(30ms);
        visitor.Say("x");
    };
    std::filesystem::create_directories(file.parent_path());
    std::vector<Task<WebAnswer>> tasks;
    for (int i = 0; i < 30; ++i)
        tasks.push_back(Web::Send({.url = server.Url("/"), .file = file.string() + std::to_string(i)}));
    PlayUntil([&] { return std::ranges::all_of(tasks, [](const auto& task) { return task.IsDone(); }); });
    EXPECT_EQ(server.requests, 30);
    EXPECT_LT(server.mostAtOnce, 20) << "some have answered, but not left yet";
    EXPECT_GT(server.mostAtOnce, 1);
}

TEST_F(WebRequestTest, RefusesAnswersWithoutEnd) {
    // A hundred thousand noughts.
    const std::string begin(
        "\x1f\x8b\x08\0\0\0\0\0\x02\xff\xed\xc1\x31\x01\0\0\0\xc2\xa0\x4a\xeb\x9f\xce\x1a\x1e\x40\x01", 27);
    const std::string end("\xaf\x06\x85\xc2\x4d\xc5\xa0\x86\x01\0", 10);
    // 27 + 96 + 10 bytes make 133, which unpack to 100000. So a limit of 50000 can only be
    // exceeded if it counts unpacked bytes.
    const std::string packed = begin + std::string(96, '\0') + end;
    AlwaysAnswer(Answer("200 OK", packed, "Content-Encoding: gzip\r\n"));
    EXPECT_EQ(Ask({}).body, std::string(100000, '0'));
    const LogCapture log;
    EXPECT_TRUE(Ask({.mostBytes = 50000}).hasNetworkError);
    EXPECT_TRUE(log.Has("the answer is longer than 50000 bytes"));
    // About 9.4 million bytes with no mostBytes given, so a limit has to apply by default as well.
    AlwaysAnswer(Answer("200 OK", std::string(9 << 20, ' ')));
    EXPECT_TRUE(Ask({}).hasNetworkError);
}

TEST_F(WebRequestTest, AChangeIsNotSentOnAndASecretNotInTheClear) {
    AlwaysAnswer(Answer("307 Temporary Redirect", "", "Location: https://127.0.0.1:1/\r\n"));
    for (const char* method : {"PUT", "PATCH", "POST", "DELETE"}) {
        const WebAnswer answer = Ask({.method = method, .body = "{}"});
        EXPECT_EQ(answer.status, 307);
        EXPECT_TRUE(answer.hasHttpError && !answer.hasNetworkError) << method;
    }
    // One request for each of the four methods: the 307 came back as it was and nothing was sent a
    // second time.
    EXPECT_EQ(server.requests, 4);
    const LogCapture log;
    // The address is plain http, so the request has to fail before it leaves; the server's count
    // stays at 4.
    EXPECT_TRUE(Ask({.headers = {{"authorization", "Bearer hush"}}}).hasNetworkError);
    EXPECT_EQ(server.requests, 4);
}

}  // namespace
}  // namespace engine
