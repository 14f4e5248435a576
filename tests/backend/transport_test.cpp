/*
 * Checks the way of a request through the dispatcher and of its answer into the store. The
 * dispatcher signs a request, repeats it after failures, renews the session when needed and
 * reports the outcome to an observer, here the fixture itself. The service above it turns failures
 * into error records and files good answers as models. Replies are scripted and depend on how many
 * requests have been recorded, so a test often clears that list before a new script. The helpers
 * for logs, back-off, links and JSON are tested alone at the end.
 */
#include "backend/models/content_models.h"
#include "backend/models/inventory_models.h"
#include "backend/models/player_state_models.h"
#include "backend/models/session_models.h"
#include "backend/transport/back_off.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"
#include "backend/transport/service_base.h"
#include "backend/transport/url_utils.h"
#include "engine/base/log.h"
#include "fake_backend.h"

namespace Velmora {
namespace {

using Reply = FakeBackend::Reply;

class TransportTest : public BackendTest, public IRouteObserver {
protected:
    TransportTest() {
        Routes::SetBaseEnvironment("example.test");
        auth->SetSession("me", "hush", "old-token", DateTime::UtcNow() + std::chrono::hours(1));
        dispatcher.Add(RouteKeys::GetPlayer, MethodType::GET, "/me", AuthType::SessionAuth, {"application/json"});
        // Needs no session, so the tests of repeats and time limits can use this route without a
        // renewal coming into play.
        dispatcher.Add(RouteKeys::PutPlayerState, MethodType::PUT, "/state", AuthType::NoAuth, {});
    }
    // The environment is static and would otherwise stay set for the tests that follow.
    ~TransportTest() override { Routes::SetBaseEnvironment(""); }
    void ProcessResponse(const HttpRequestBuilder&, const HttpResponse* response, int) override {
        // A missing response becomes -1, because 0 is already the status of a request that reached
        // nobody.
        outcomes.push_back(response ? response->ResultCode : -1);
    }
    bool HasReachedAnybody() const override { return false; }
    // When each attempt was made, in seconds after the first.
    std::vector<double> Attempts() const {
        // Times are rounded to half seconds, so small delays don't matter: 3.1 becomes 3. With no
        // requests the loop never runs, and the first element isn't touched.
        std::vector<double> times;
        for (const auto& sent : backend->requests)
            times.push_back(std::round((sent.time - backend->requests[0].time) * 2) / 2);
        return times;
    }
    void AnswerInTurn(std::vector<Reply> replies) {
        backend->answer = [this, replies](const auto&) {
            // The request being answered is already in the list, so the first one gets index 0.
            // Once the script is used up, its last reply is repeated. The script must not be
            // empty.
            return replies[std::min(backend->requests.size() - 1, replies.size() - 1)];
        };
    }

    std::vector<int> outcomes;
    int renewals = 0;
    ResponseType renewal = ResponseType::Success;
    std::shared_ptr<GMCAuthenticator> auth = std::make_shared<GMCAuthenticator>(
        [this]() -> engine::Task<ResponseType> {
            // Counts failed renewals too, but only a successful one changes the token.
            ++renewals;
            if (renewal == ResponseType::Success) auth->SetSessionToken("new-token");
            co_return renewal;
        },
        "kz");
    // Declared after the authenticator, which it is given here. The fixture passes itself as the
    // observer and so fills the outcomes.
    RouteDispatcher dispatcher{auth, this};
    DataStore store;
    ServiceBase service{nullptr, nullptr, &dispatcher, &store};
};

TEST_F(TransportTest, TriesAgainWhenThatMayHelp) {
    struct Case {
        std::vector<Reply> replies;
        std::vector<int> expectedErrors;
        int status;
        std::vector<double> attempts;
    };
    const Reply broken{.seconds = 0, .exception = "no such header"};
    // Four attempts in all, with waits of one, two and two seconds between them.
    const std::vector<double> patiently{0, 1, 3, 5};
    // A 503, a status of 0 and an exception are tried again; a 422 isn't, and neither is a 404
    // that the caller expects. An unexpected 404 is repeated, as the end of the next test shows.
    // Success ends the attempts early, so 503 followed by 200 gives attempts at 0 and 1.
    for (const Case& c : {Case{{{503}}, {}, 503, patiently}, Case{{{0}}, {}, 0, patiently},
                          Case{{{503}, {200}}, {}, 200, {0, 1}}, Case{{{404}}, {404}, 404, {0}},
                          Case{{{422}}, {}, 422, {0}}, Case{{broken, broken, {200}}, {}, 200, {0, 1, 3}}}) {
        backend->requests.clear();
        AnswerInTurn(c.replies);
        const auto performing =
            dispatcher.PerformRoute(RouteKeys::PutPlayerState, {.expectedErrors = c.expectedErrors});
        EXPECT_EQ(Finish(performing).ResultCode, c.status);
        EXPECT_EQ(Attempts(), c.attempts) << "for the status " << c.status;
        EXPECT_EQ(outcomes.back(), c.status);
    }
    // If every attempt ends in an exception there is no status to return. The caller gets an
    // exception, and the observer is told that there was no response.
    AnswerInTurn({broken});
    backend->requests.clear();
    EXPECT_THROW(Finish(dispatcher.PerformRoute(RouteKeys::PutPlayerState, {})), GMAPIException);
    EXPECT_EQ(Attempts(), patiently);
    EXPECT_EQ(outcomes.back(), -1);
}

TEST_F(TransportTest, IsOverInTimeForSomebodyWhoWaits) {
    const auto ask = [this] { return dispatcher.PerformRoute(RouteKeys::PutPlayerState, {}); };
    // How long he waits for two requests, the second a second after the first.
    const auto wait = [&](const std::vector<Reply>& replies) {
        backend->requests.clear();
        AnswerInTurn(replies);
        const double start = engine::Time::RealNow();
        // Both limits run from here and not from each request: eight seconds overall, three if
        // nobody has answered by then.
        dispatcher.Hurry(8, 3);
        const auto first = ask();
        Play(1);
        const auto second = ask();
        Finish(first);
        Finish(second);
        return std::round(engine::Time::RealNow() - start);
    };
    EXPECT_EQ(wait({{.seconds = 100}}), 3) << "nobody is there";
    // The result is 1 because the second request starts at that second and fails at once. With the
    // usual repeats it would be 6.
    EXPECT_EQ(wait({{0}}), 1) << "nobody lets him in";
    EXPECT_EQ(wait({{404}}), 1) << "an answer like any other";
    // The first answer shows that somebody is there, so the limit of three no longer applies. The
    // second request starts at 1 and is cut off at 8, not at 9.
    EXPECT_EQ(wait({{200}, {.seconds = 100}}), 8) << "somebody is there, but slow";
    // Repeats go on as usual here. The second request starts at 1 and tries at 1, 2, 4 and 6,
    // which is still within the eight seconds.
    EXPECT_EQ(wait({{503}}), 6) << "or ill";

    AnswerInTurn({{.seconds = 20}});
    const auto begun = ask();
    // Lifts the limit for a request that is already under way: its answer takes 20 seconds and
    // still arrives.
    dispatcher.TakeTime();
    EXPECT_TRUE(Finish(begun).Success()) << "nobody waits any more";
    backend->requests.clear();
    AnswerInTurn({{404}});
    Finish(ask());
    // Without the hurry an unexpected 404 is tried four times again, where before it was final at
    // once.
    EXPECT_EQ(Attempts().size(), 4u);
}

TEST_F(TransportTest, RenewsTheSessionOnceAndSignsAfresh) {
    // The 401 leads to a renewal, and the same request goes out again. Its header must be written
    // anew, or it would carry the old token a second time.
    AnswerInTurn({{401}, {200}});
    EXPECT_EQ(Finish(dispatcher.PerformRoute(RouteKeys::GetPlayer, {})).ResultCode, 200);
    ASSERT_EQ(backend->requests.size(), 2u);
    EXPECT_EQ(*backend->requests[0].request.Headers.Find("Authorization"), "Bearer old-token");
    EXPECT_EQ(*backend->requests[1].request.Headers.Find("Authorization"), "Bearer new-token");
    EXPECT_EQ(*backend->requests[1].request.Headers.Find("X-Game-Code"), "kz");

    AnswerInTurn({{401}});
    EXPECT_EQ(Finish(dispatcher.PerformRoute(RouteKeys::GetPlayer, {})).ResultCode, 401);
    // One renewal for each of the two calls. A 401 that comes back after the renewal goes to the
    // caller instead of starting another round.
    EXPECT_EQ(renewals, 2);

    // Close to its end the session is renewed first; the request goes out whatever comes of it.
    auth->SessionExpiry = DateTime::UtcNow() + std::chrono::seconds(10);
    renewal = ResponseType::NetworkError;
    AnswerInTurn({{200}});
    EXPECT_EQ(Finish(dispatcher.PerformRoute(RouteKeys::GetPlayer, {})).ResultCode, 200);
    EXPECT_EQ(renewals, 3);
}

// The backend may end a session when the next one begins.
TEST_F(TransportTest, ALateRefusalOfTheOldTokenRenewsNothing) {
    backend->answer = [this](const HttpRequestTemplate& request) -> Reply {
        const bool isOld = *request.Headers.Find("Authorization") == "Bearer old-token";
        // The delay grows with the number of requests, so the five refusals come in at seconds 1
        // to 5. The first one renews the session; the other four arrive when the new token is
        // already in place.
        return {.status = isOld ? 401 : 200, .seconds = static_cast<double>(backend->requests.size())};
    };
    std::vector<engine::Task<HttpResponse>> performing;
    for (int i = 0; i < 5; ++i) performing.push_back(dispatcher.PerformRoute(RouteKeys::GetPlayer, {}));
    for (const auto& each : performing) EXPECT_EQ(Finish(each).ResultCode, 200);
    EXPECT_EQ(renewals, 1);
    // Five requests with the old token and one repeat of each with the new.
    EXPECT_EQ(backend->requests.size(), 10u);
}

TEST_F(TransportTest, WithoutATokenNothingIsSent) {
    auth->SetSessionToken("");
    // The service turns the failure into an error record, so the caller has no exception to catch.
    const ResponseLinks answer = Finish(service.PerformManagedRoute(RouteKeys::GetPlayer));
    EXPECT_TRUE(answer.WasError);
    EXPECT_EQ(answer.ErrorMessage, "Attempting to perform authenticated request with no SessionToken");
    EXPECT_TRUE(backend->requests.empty());
}

TEST_F(TransportTest, TheSessionFollowsNoLinkIntoTheClear) {
    engine::LogCapture log;
    for (const AuthType auth : {AuthType::SessionAuth, AuthType::NewSession}) {
        // Takes the place of the route set up in the constructor. The link differs in its scheme,
        // and it must be refused before anything is sent, whichever way the session is attached.
        dispatcher.RouteList.AddFromUrl(RouteKeys::GetPlayer, MethodType::GET, "http://api.example.test/me", auth, {});
        EXPECT_TRUE(Finish(service.PerformManagedRoute(RouteKeys::GetPlayer)).WasError);
        EXPECT_TRUE(backend->requests.empty());
    }
}

TEST_F(TransportTest, AnAnswerWithoutEndIsLeftUnread) {
    engine::LogCapture log;
    const std::string answer = R"({"player-id": "me"})", type(PlayerModel::k_contentType);
    // Spaces before JSON are allowed, so only the length can be the reason for the refusal. About
    // 5.2 million bytes are too many, while the million or so below is still read.
    AnswerInTurn({{.body = std::string(5 << 20, ' ') + answer, .contentType = type}});
    EXPECT_TRUE(Finish(service.PerformManagedRoute(RouteKeys::GetPlayer)).WasError);
    EXPECT_FALSE(store.Player);
    AnswerInTurn({{.body = std::string(1 << 20, ' ') + answer, .contentType = type}});
    EXPECT_FALSE(Finish(service.PerformManagedRoute(RouteKeys::GetPlayer)).WasError);
}

TEST_F(TransportTest, FilesAnswersAndHandsThemBack) {
    // Replaces the route from the constructor: no session is needed, and the content type is now
    // that of the player model.
    dispatcher.Add(RouteKeys::GetPlayer, MethodType::GET, "/me", AuthType::NoAuth,
                   {std::string(PlayerModel::k_contentType)});
    const auto player = [](const char* id) {
        return Reply{.body = std::string(R"({"player-id": ")") + id +
                             R"(", "links": [{"rel": "self", "href": "https://api.example.test/players/7"}]})",
                     .contentType = std::string(PlayerModel::k_contentType)};
    };
    // The first answer comes last: each caller still gets his own.
    Reply late = player("first");
    late.seconds = 2;
    AnswerInTurn({late, player("second")});
    const auto first = service.PerformManagedRoute(RouteKeys::GetPlayer);
    const auto second = service.PerformManagedRoute(RouteKeys::GetPlayer);
    EXPECT_EQ(Finish(first).Model<PlayerModel>()->playerId, "first");
    EXPECT_EQ(Finish(second).Model<PlayerModel>()->playerId, "second");
    // The store keeps what arrived last, not what was asked for last. The first request took two
    // seconds, so its answer overwrote the second.
    EXPECT_EQ(store.Player->playerId, "first");
    // The address comes from the link marked as self.
    EXPECT_EQ(store.Player->Href, "https://api.example.test/players/7");
}

TEST_F(TransportTest, APageFromAServerInBetweenIsAnErrorRecord) {
    AnswerInTurn({{.body = "<html>Please log in to this café's network</html>", .contentType = "text/html"}});
    const ResponseLinks answer = Finish(service.PerformManagedRoute(RouteKeys::GetPlayer));
    EXPECT_TRUE(answer.WasError);
    // The page's own status isn't passed on; 0 says that no usable answer came.
    EXPECT_EQ(answer.StatusCode, 0);
    const auto typed =
        Finish(service.PerformManagedRoute<GameDLCManifestResponse>(RouteDefinition(RouteKeys::GetDLCManifest)));
    EXPECT_TRUE(typed.WasError);
}

TEST_F(TransportTest, RefusesAnswersThatLackWhatTheyMustHave) {
    const std::string whole = R"({"versioned-manifest": {"updated-at": "2031-05-17T08:30:00Z", "dlc-list": [],
        "game-code": "kz", "uuid": "1", "version-name": "2", "all-files-processed": true}})";
    AnswerInTurn({{.body = whole}});
    const RouteDefinition route(RouteKeys::GetDLCManifest);
    EXPECT_FALSE(Finish(service.PerformManagedRoute<GameDLCManifestResponse>(route)).WasError);
    std::string lacking = whole;
    // Cuts out exactly one field with the comma before it. What is left is still valid JSON, so
    // the refusal can only be due to the missing field.
    lacking.erase(lacking.find(", \"all-files"), std::string(", \"all-files-processed\": true").size());
    AnswerInTurn({{.body = lacking}});
    backend->requests.clear();
    EXPECT_TRUE(Finish(service.PerformManagedRoute<GameDLCManifestResponse>(route)).WasError);
}

TEST_F(TransportTest, KeepsTheTagAndTimeOfTheState) {
    const auto type = std::string(PlayerStateGetModel::k_contentType);
    // The quotes around the tag are removed, and its header is found in lower case too. One
    // o'clock at an offset of one hour is midnight UTC, hence 0.
    store.HandleResponse(type, R"({"data": {}, "last_modified": "1970-01-01T01:00:00+01:00"})", {{"etag", "\"abc\""}});
    EXPECT_EQ(store.PlayerStateEtag, "abc");
    EXPECT_EQ(store.PlayerStateUpdatedAt, 0u);
    // Without a body the time is taken from the header, which is accepted with or without the
    // hyphen. One minute after midnight gives 60.
    store.HandleResponse(type, {{"ETag", "\"def\""}, {"LastModified", "Thu, 01 Jan 1970 00:01:00 GMT"}});
    EXPECT_EQ(store.PlayerStateEtag, "def");
    EXPECT_EQ(store.PlayerStateUpdatedAt, 60u);
    store.HandleResponse(type, {{"Last-Modified", "Thu, 01 Jan 1970 00:02:00 GMT"}});
    EXPECT_EQ(store.PlayerStateUpdatedAt, 120u);
    // What can't be kept whole leaves everything as it was.
    const auto known = store.PlayerState;
    // Data has to be an object, so the number 1 makes the whole answer fail, although its header
    // could be read.
    EXPECT_THROW(store.HandleResponse(type, R"({"data": 1})", {{"ETag", "abc"}}), engine::DataError);
    EXPECT_EQ(store.PlayerState, known);
    // The year 1 lies before 1970 and gives 0. It also replaces the 120 from above, so the old
    // time doesn't linger.
    store.HandleResponse(type, R"({"last_modified": "0001-01-01T00:00:00"})", {});
    EXPECT_EQ(store.PlayerStateUpdatedAt, 0u) << "a time that was never set is no late one";
}

TEST(WireModelsTest, WriteWhatTheBackendReads) {
    LoginModel login;
    login.deviceId = "d1";
    // Compared as exact text, so the order of the fields counts as well. An empty link is written
    // as null, whereas the unset optional of the item below is left out altogether.
    EXPECT_EQ(Json::Serialize(login),
              R"({"-href":null,"game-code":"","version":"","platform":"","device-id":"d1","device-token":"",)"
              R"("utc-offset":"","session-expires":"0001-01-01T00:00:00"})");
    InventoryModel inventory{3, {{"Coin", 5, std::nullopt}}};
    EXPECT_EQ(Json::Serialize(inventory), R"({"version":3,"items":[{"item-id":"Coin","quantity":5}]})");
}

TEST(BackendLogTest, KeepsSecretsBack) {
    const std::string safe = WithoutSecrets(
        "Authorization: Bearer "
        "abc\n{\"session-secret\":\"a\\\"bc\",\"name\":\"Vadi\",\"text\":\"{\\\"token\\\":\\\"abc\\\"}\"}\n"
        "wss://chat?channel=1&token=abc {\"device-secret\": \"abc");
    // Every secret in the text contains these two letters and nothing else does. Searching for the
    // whole value would miss a remainder, such as the part after the escaped quote in the first
    // one. The last secret has no closing quote and must go as well.
    EXPECT_EQ(safe.find("bc"), std::string::npos);
    EXPECT_NE(safe.find("Vadi"), std::string::npos);
    EXPECT_NE(safe.find("channel=1"), std::string::npos);
    // A quote that is never closed, followed by a million characters. The search for secrets has
    // to get through it and change nothing.
    const std::string longPage = "<html lang=\"en>" + std::string(1'000'000, 'x');
    EXPECT_EQ(WithoutSecrets(longPage), longPage);
}

TEST(BackOffTest, WaitsLongerAfterEachFailureUpToALimit) {
    const DateTime now(2031, 5, 17);
    auto tracker = BackOffTracker<std::string>::CreateBackOffTrackerFullJitter(5, 120);
    EXPECT_TRUE(tracker.CanMakeAttempt("file", now));
    // The ceiling doubles from 5 seconds: 10, 20, 40, 80, and then 120 in place of 160. The actual
    // wait is random below it, so only at the ceiling is an attempt certain to be allowed.
    // Failures of one key don't hold up another.
    for (const int ceiling : {10, 20, 40, 80, 120, 120}) {
        tracker.TrackAttemptFailed("file", now);
        EXPECT_TRUE(tracker.CanMakeAttempt("file", now + std::chrono::seconds(ceiling)));
        EXPECT_TRUE(tracker.CanMakeAttempt("other", now));
    }
    EXPECT_FALSE(tracker.CanMakeAttempt("file", now)) << "not in the very moment of the failure";
    EXPECT_EQ(tracker.GetAttemptsCount("file"), 6u);
    tracker.TrackAttemptSuccessful("file");
    EXPECT_EQ(tracker.GetAttemptsCount("file"), 0u);

    TimeSpan longest{};
    // Doubling 5 seconds 70 times would overflow 64 bits, so the limit has to hold for such counts
    // too. With a thousand random waits below 120, it is all but certain that one exceeds 100.
    for (int i = 0; i < 1000; ++i)
        longest = std::max(longest, BackOffFunctions::FullJitterBackOff(now, 70, 5, 120) - now);
    EXPECT_GT(longest, std::chrono::seconds(100));
    EXPECT_LT(longest, std::chrono::seconds(120));
}

TEST(UrlUtilsTest, EscapesInTheBackendsWay) {
    // The hyphen is escaped too. Each character becomes a single byte: é is E9, and of the euro
    // sign, 20AC, only AC remains, so it can't be decoded again.
    EXPECT_EQ(UrlUtils::UrlEncode("a b-c~!é€"), "a%20b%2Dc~!%E9%AC");
    // The incomplete escape at the end is dropped without an error, while one with wrong digits
    // throws.
    EXPECT_EQ(UrlUtils::UrlDecode("a%41b%E9%4"), "aAbé");
    EXPECT_THROW(UrlUtils::UrlDecode("%zz"), std::invalid_argument);
    HttpQueryStringCollection query;
    query.Add("name", "x y");
    query.Add("page", "2");
    EXPECT_EQ(query.ToString(), "name=x%20y&page=2");
}

TEST(RoutesTest, TakeLinksApart) {
    const RouteDefinition route(RouteKeys::GetInventory, MethodType::GET, "https://a.test:8443/a%20b?x=1#end", {});
    // The port is left out of the domain, and the fragment appears in none of the parts. The path
    // stays escaped, and the query keeps its question mark.
    EXPECT_EQ(route.DomainPart, "https://a.test");
    EXPECT_EQ(route.Path, "/a%20b");
    EXPECT_EQ(route.QueryPart, "?x=1");
    EXPECT_THROW(RouteDefinition(RouteKeys::GetInventory, MethodType::GET, "not an address", {}),
                 std::invalid_argument);
}

}  // namespace
}  // namespace Velmora
