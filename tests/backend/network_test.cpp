/*
 * Sends real requests and opens real websockets to a StubBackend, and checks what the callers
 * learn when something breaks on the way. The fixture points Routes and the detour of engine::Web,
 * which are global, at the stub, and its destructor takes that back. Nothing moves on by itself:
 * Finish and Step drive the frames until a task is done or the time is up. A replaced getaddrinfo
 * lets one name hang as long as a test wants.
 */
#include <atomic>
#include <chrono>

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include "backend/models/session_models.h"
#include "backend/services/clans/gm_chat_service.h"
#include "backend/transport/client_websocket_handler.h"
#include "backend/transport/service_base.h"
#include "engine/app/frame.h"
#include "engine/base/container.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"
#include "engine/base/storage/player_files.h"
#include "backend_stub/stub_backend.h"

static std::atomic<bool> s_isSlowNameKnown = true;

// Looks names up for the whole program. One of them takes as long as the test wants.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // The definition in the program is found before the system's, so the real one has to be
    // fetched as the next in order. It is looked up once, on first use.
    static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (name != std::string("slow.test")) return lookUp(name, service, hints, found);
    // Blocks the calling thread while the flag is false. Whoever sets it to true must also notify,
    // or the thread sleeps on.
    s_isSlowNameKnown.wait(false);
    return EAI_NONAME;
}

namespace Velmora {
namespace {

// The real way: connections, encryption, and a server that can break off anywhere.
class NetworkTest : public testing::Test {
protected:
    NetworkTest() {
        engine::Time::Reset();
        Routes::SetBaseEnvironment(StubBackend::k_domain);
        engine::Web::TakeDetour({stub.Address(), stub.Certificate()});
    }
    ~NetworkTest() override {
        // The frames end before the global settings are taken back, and the player files are
        // closed before their folder is removed.
        engine::Frame::EndAll();
        Routes::SetBaseEnvironment("");
        engine::Web::TakeDetour({});
        engine::PlayerFiles::Close();
        std::filesystem::remove_all(folder);
    }
    template <class T>
    T Finish(const engine::Task<T>& task) {
        // A real clock limits the wait to 20 seconds, so a task that hangs fails its test instead
        // of stopping the whole run.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!task.IsDone() && std::chrono::steady_clock::now() < limit) Step();
        if (!task.IsDone()) throw std::runtime_error("the task never ended");
        return task.Result();
    }
    void Step() {
        // The sockets need real time, so the thread really sleeps for the 2 ms that the frame is
        // told of. The loops of 2000 steps below therefore wait at least 4 seconds before they
        // give up.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        engine::Frame::Step(0.002, project);
    }
    engine::WebAnswer Ask(std::string method, std::string path, std::uint32_t timeout = 5) {
        return Finish(engine::Web::Send(
            {.method = std::move(method), .url = Routes::HttpDomain() + path, .timeoutSeconds = timeout}));
    }
    // Each login makes a new player, so two calls give two parties with tokens of their own.
    LoginModel LogIn() {
        const auto links = Finish(service.PerformManagedRoute(
            RouteKeys::Login, ServiceBase::WithModel(LoginModel::k_contentType, LoginModel{})));
        return *links.Model<LoginModel>();
    }

    // The process id keeps runs at the same time apart. The order of the members matters: `stub`
    // is built from `folder`, and `service` holds pointers to `dispatcher` and `store`, which must
    // be made before it and destroyed after it.
    const engine::Path folder = engine::Path(testing::TempDir()) / ("network_test_" + std::to_string(::getpid()));
    StubBackend stub{folder};
    engine::Container project{"the game"};
    RouteDispatcher dispatcher{std::make_shared<GMCAuthenticator>(nullptr, "kz"), nullptr};
    DataStore store;
    ServiceBase service{nullptr, nullptr, &dispatcher, &store};
};

TEST_F(NetworkTest, TellsAnAnswerFromNone) {
    EXPECT_EQ(Ask("GET", "/time/now/utc").status, 200);
    // An old connection that is found dead is replaced once without a word, hence two faults.
    struct Case {
        StubBackend::Fault fault;
        bool hasNetworkError;
    };
    // A 503 is an answer and so no network error, while a lost or half-sent one is. The last case
    // takes 3 seconds against a timeout of 1.
    for (const Case& c :
         {Case{{.status = 503}, false}, Case{{.times = 2, .losesRequest = true}, true},
          Case{{.times = 2, .losesAnswer = true}, true}, Case{{.sendsHalf = true}, true}, Case{{.seconds = 3}, true}}) {
        stub.Add(c.fault);
        EXPECT_EQ(Ask("GET", "/time/now/utc", 1).hasNetworkError, c.hasNetworkError);
        // A case may not use up its faults, and what is left would strike the next one.
        stub.ForgetFaults();
    }
}

TEST_F(NetworkTest, AnAnswerWithoutEndIsLeftUnread) {
    engine::LogCapture log;
    // 5 << 20 is 5,242,880 blanks. The login afterwards shows that giving up on this answer does
    // not spoil later requests.
    stub.Add({.blanks = 5 << 20});
    auto request = ServiceBase::WithModel(LoginModel::k_contentType, LoginModel{}, {.expectedErrors = {0}});
    EXPECT_TRUE(Finish(service.PerformManagedRoute(RouteKeys::Login, std::move(request))).WasError);
    EXPECT_TRUE(LogIn().playerId);
}

// Sent again unasked, a change that was carried out is refused, and then made once more on top.
TEST_F(NetworkTest, AChangeWhoseAnswerIsLostIsNotRepeatedUnasked) {
    EXPECT_EQ(Ask("GET", "/time/now/utc").status, 200);  // leaves an open connection
    stub.Add({.request = "PATCH", .losesAnswer = true});
    EXPECT_TRUE(Ask("PATCH", "/inventory/somebody/items").hasNetworkError);
    // The open connection matters, since an old one may be replaced silently for a GET. One PATCH
    // at the backend means that this did not happen here.
    EXPECT_EQ(stub.Count("PATCH"), 1);
}

TEST_F(NetworkTest, ANameThatNobodyKnowsHoldsUpNobody) {
    // Releases the hanging lookup however the test is left, even by an exception. Otherwise its
    // thread would wait on for good.
    struct Lookup {
        Lookup() { s_isSlowNameKnown = false; }
        ~Lookup() {
            s_isSlowNameKnown = true;
            s_isSlowNameKnown.notify_all();
        }
    };
    const Lookup lookup;
    // Without the detour the name is really looked up, and so the request hangs until its timeout
    // of one second.
    engine::Web::TakeDetour({});
    const auto lost = engine::Web::Send({.url = "https://slow.test/", .timeoutSeconds = 1});
    EXPECT_TRUE(Finish(lost).hasNetworkError);
    // While the system still looks for it, others get their answers.
    engine::Web::TakeDetour({stub.Address(), stub.Certificate()});
    EXPECT_EQ(Ask("GET", "/time/now/utc").status, 200);
}

TEST_F(NetworkTest, TrustsNobodyElse) {
    // The address is right but the certificate is not given, so the encrypted connection must fail
    // although the server is there.
    engine::Web::TakeDetour({stub.Address(), {}});
    EXPECT_TRUE(Ask("GET", "/time/now/utc").hasNetworkError);
}

TEST_F(NetworkTest, RefusesHeadersThatWouldBecomeTwo) {
    engine::WebRequest request{.url = Routes::HttpDomain() + "/time/now/utc"};
    // The line break would end this header and begin another. The request must be refused before
    // it is sent.
    request.headers["X-Name"] = "a\r\nX-Other: b";
    EXPECT_THROW(Finish(engine::Web::Send(request)), std::invalid_argument);
}

TEST_F(NetworkTest, LogsInAndTalks) {
    const LoginModel me = LogIn(), other = LogIn();
    ASSERT_NE(me.playerId, other.playerId);
    const std::string address = Routes::WebSocketDomain() + "/?channel=harbour&token=";
    ClientWebsocketHandler mine(address + *me.sessionToken), theirs(address + *other.sessionToken);
    // Sent before the connection exists, so it has to wait in the handler. `theirs` connects first
    // in order to be in the channel when the message goes out.
    mine.Send(R"({"message": "sendmessage", "data": {"message": ")" + std::string(3000, 'a') + "\"}}");
    std::vector<CloseStatusCode> ends;
    theirs.OnDisconnect.Add(this, [&ends](CloseStatusCode code) { ends.push_back(code); });
    ASSERT_TRUE(Finish(theirs.ConnectAsync()));
    ASSERT_TRUE(Finish(mine.ConnectAsync()));
    std::string heard;
    for (int i = 0; i < 2000 && !theirs.TryDequeueString(heard); ++i) Step();
    EXPECT_NE(heard.find(std::string(3000, 'a')), std::string::npos);
    EXPECT_TRUE(Finish(theirs.CloseAsync()));
    // A handler that was closed does not connect again. Dispose after CloseAsync must not report a
    // second end, hence exactly one LocalClose.
    EXPECT_FALSE(Finish(theirs.ConnectAsync()));
    theirs.Dispose();
    EXPECT_EQ(ends, std::vector{CloseStatusCode::LocalClose});
}

TEST_F(NetworkTest, AClanChats) {
    const auto open = [this](GMChatService& chat) { return Finish(chat.ConnectAsync("harbour")); };
    const auto auth = std::make_shared<GMCAuthenticator>(nullptr, "kz");
    // Both services share this session, so the chat has two connections of one player.
    auth->SetSessionToken(*LogIn().sessionToken);
    GMChatService mine(auth), theirs(auth);
    const auto opening = mine.ConnectAsync("harbour");
    EXPECT_TRUE(mine.GetHistory()) << "it waits for the connection";
    ASSERT_TRUE(Finish(opening) && open(theirs));
    std::vector<std::string> heard;
    std::size_t told = 0;
    theirs.OnMessageReceived.Add(this, [&](const auto& messages) { heard.push_back(messages.at(0).message); });
    theirs.OnMessageHistoryReceived.Add(this, [&](const auto& messages) { told = messages.size(); });
    mine.SendMessage("Ahoy");
    for (int i = 0; i < 2000 && heard.empty(); ++i) Step();
    theirs.GetHistory();
    // The count comes back as an ordinary message, "2" for the two connections. It is asked for
    // after the history, so the history of one message is expected to be there when the loop ends.
    theirs.GetConnectionCount();
    for (int i = 0; i < 2000 && heard.size() < 2; ++i) Step();
    EXPECT_EQ(heard, (std::vector<std::string>{"Ahoy", "2"}));
    EXPECT_EQ(told, 1u);
    EXPECT_TRUE(Finish(theirs.DisconnectAsync()));
    EXPECT_FALSE(theirs.SendMessage("Is anybody there?"));
}

TEST_F(NetworkTest, TellsOnceThatAConnectionIsLost) {
    // A second backend of its own can be shut down in the middle of the test while the fixture's
    // stays. The login has to come after the detour, because the token must be known to this one.
    auto other = std::make_unique<StubBackend>(folder / "other");
    engine::Web::TakeDetour({other->Address(), other->Certificate()});
    ClientWebsocketHandler handler(Routes::WebSocketDomain() + "/?channel=harbour&token=" + *LogIn().sessionToken);
    std::vector<CloseStatusCode> ends;
    handler.OnDisconnect.Add(this, [&ends](CloseStatusCode code) { ends.push_back(code); });
    ASSERT_TRUE(Finish(handler.ConnectAsync()));
    other.reset();
    for (int i = 0; i < 2000 && ends.empty(); ++i) Step();
    // One more frame, in which a second report of the same loss would show up.
    Step();
    EXPECT_EQ(ends.size(), 1u);
    EXPECT_FALSE(handler.IsConnected());
}

TEST_F(NetworkTest, ChatWithoutASessionEnds) {
    ClientWebsocketHandler handler(Routes::WebSocketDomain() + "/?channel=harbour&token=wrong", 3000);
    // Starts as None so that a missing call would be noticed. A connection that never came about
    // is reported both by the result and by OnDisconnect.
    CloseStatusCode end = CloseStatusCode::None;
    handler.OnDisconnect.Add(this, [&end](CloseStatusCode code) { end = code; });
    EXPECT_FALSE(Finish(handler.ConnectAsync()));
    EXPECT_EQ(end, CloseStatusCode::ConnectException);
}

}  // namespace
}  // namespace Velmora
