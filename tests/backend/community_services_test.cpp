/*
 * Checks the services for clans, leaderboards, gifts, giveaways, leagues, moderation and promo
 * codes against a fake backend. A test sets the backend's answer, makes a service on the shared
 * fixture, finishes the task that a call returns, and compares either the request line that was
 * sent or the status and data that came back. Requests pile up in the fake until they are read, so
 * a test that counts them depends on what was read before.
 */
#include "backend/services/clans/gm_clan_service.h"
#include "backend/services/clans/gm_clans_leaderboards_service.h"
#include "backend/services/community/gm_gift_service.h"
#include "backend/services/community/gm_giveaway_service.h"
#include "backend/services/community/gm_leaderboard_service.h"
#include "backend/services/community/gm_leagues_service.h"
#include "backend/services/community/gm_moderation_service.h"
#include "backend/services/community/gm_promo_code_service.h"
#include "engine/base/log.h"
#include "service_test.h"

namespace Velmora {
namespace {

using Reply = FakeBackend::Reply;

class CommunityServicesTest : public ServiceTest {
protected:
    template <class Service>
    Service Make() {
        // Each call makes a new service on the fixture's shared parts. A temporary one lives until
        // the end of the full expression, which is long enough for a Finish around the call.
        return Service(&root, &time, &dispatcher, &store);
    }
    // The one request that the work sends.
    template <class T>
    std::string Sent(const engine::Task<T>& task) {
        Finish(task);
        const auto lines = Requests();
        // Other counts than one come back as text such as "2 requests", so a failed comparison
        // shows them. Requests left over from earlier work would be counted too.
        return lines.size() == 1 ? lines[0] : std::to_string(lines.size()) + " requests";
    }

    const std::string board = "https://api.example.test/boards/7";
};

TEST_F(CommunityServicesTest, SendAQueryWithWhatWasAskedFor) {
    auto clans = Make<GMClanService>();
    ClansSearchParameters parameters;
    // Fields that were not set stay out of the query; the batch size is the one with a default.
    EXPECT_EQ(Sent(clans.SearchClans(parameters)), "GET /clans?size=25");
    parameters.Name = "Red Fox";
    parameters.Language = "en";
    parameters.Locale = "GB";
    parameters.Active = true;
    // Set to false is not the same as unset: it is sent as requires_approval=false, while Active
    // is sent as 1.
    parameters.RequiresApproval = false;
    // Without a value, size leaves the query altogether.
    parameters.BatchSize.reset();
    EXPECT_EQ(Sent(clans.SearchClans(parameters)),
              "GET /clans?locale=GB&language=en&active=1&name=Red%20Fox&requires_approval=false");
    EXPECT_EQ(Sent(clans.GetRecommendedClans("en", "GB", 12)),
              "GET /clans/recommend?language=en&locale=GB&player_level=12");
    EXPECT_EQ(Sent(clans.KickPlayer("c", "a", true)), "DELETE /clans/c/assignments/a/kick?permanent=true");

    auto boards = Make<GMLeaderboardService>();
    EXPECT_EQ(Sent(boards.GetLeaderboardRanks(board, {true, 100, "b"})),
              "GET /boards/7/ranks?records_size=100&bucket=b");
    // With the first field false the ranks path is not used, and a missing size is left out
    // although the bucket is still sent.
    EXPECT_EQ(Sent(boards.GetLeaderboardRanks(board, {false, {}, "b"})), "GET /boards/7?bucket=b");
    // An empty id stands for the global leaderboard in the path.
    EXPECT_EQ(Sent(boards.GetFlushingLeaderboard("")), "GET /player-scores/leaderboards/flushing/global");
    // A size of 0 adds no query.
    EXPECT_EQ(Sent(Make<GMClansLeaderboardsService>().GetClansLeaderboardRanks(board, 0)), "GET /boards/7");
    EXPECT_EQ(Sent(Make<GMClansLeaderboardsService>().PostGlobalFlushing("k1")),
              "POST /player-scores/clan-ranks/flushing/global/k1");
    // Dots, slashes and the question mark are all escaped, so the code stays a single path segment
    // and cannot change the route or begin a query.
    EXPECT_EQ(Sent(Make<GmPromoCodeService>().Claim("../../me?x")),
              "PUT /promo-codes/code-id/%2E%2E%2F%2E%2E%2Fme%3Fx/claim");
}

TEST_F(CommunityServicesTest, AnswerAtOnceWhenOfflineOrWithoutAnAddress) {
    engine::LogCapture log;
    const auto league = Finish(Make<GMLeaguesService>().GetLeague("no address"));
    EXPECT_TRUE(league.WasError);
    // This fails while the request is being put together, so nothing is sent.
    EXPECT_EQ(Finish(Make<GMModerationService>().PostReportResourceAsync("1", "player", "Barnacle", {})).ErrorMessage,
              "Error serialising data for transmission");
    // Both switches are set because the services differ in how they notice being offline, as the
    // two error texts below show.
    root.isOnline = false;
    store.OfflineMode = true;
    const auto clan = Finish(Make<GMClanService>().GetClan("c"));
    EXPECT_TRUE(clan.WasError);
    EXPECT_EQ(clan.ErrorMessage, "Could not perform the request in offline mode");
    EXPECT_FALSE(Finish(Make<GMClanService>().LeaveClan("c")).Data);
    const auto gifts = Finish(Make<GMGiftService>().GetGiftAssignments());
    EXPECT_EQ(gifts.ErrorMessage, "Client is offline, impossible to perform the request!");
    EXPECT_EQ(Finish(Make<GmPromoCodeService>().Claim("a")), PromoCodeStatus::ServerNotReachable);
    EXPECT_EQ(Finish(Make<GmGiveawayService>().IsRegistered(board)), GiveawayRegisteredStatus::ServerNotReachable);
    // The list was not read in this test before, so this covers the calls made while online as
    // well.
    EXPECT_TRUE(Requests().empty());
}

TEST_F(CommunityServicesTest, ReadEachAnswerForItself) {
    backend->answer = [](const HttpRequestTemplate& request) -> Reply {
        const bool isFirst = request.Url.ends_with("/1");
        // Doubled braces are literal braces for fmt; the single pair takes the id.
        return {.body = fmt::format(R"({{"data":{{"id":"{}","max-members":30}}}})", isFirst ? 1 : 2),
                .contentType = std::string(ClanModel::k_contentType),
                .seconds = isFirst ? 1.0 : 0.5};
    };
    auto clans = Make<GMClanService>();
    const auto first = clans.GetClan("1"), second = clans.GetClan("2");
    EXPECT_EQ(Finish(first).Data.id, "1");
    EXPECT_EQ(Finish(second).Data.id, "2");
    EXPECT_EQ(Finish(second).Data.maxMembers, 30);
    backend->answer = [](const auto&) { return Reply{.status = 409}; };
    const auto refused = Finish(clans.CreateClan({}));
    EXPECT_EQ(refused.StatusCode, 409);
    EXPECT_EQ(refused.Data.id, "");
    // Two clans read and one creation: the 409 did not lead to a second attempt.
    EXPECT_EQ(backend->requests.size(), 3u) << "a conflict is an answer";
}

TEST_F(CommunityServicesTest, ScoresThatContradictThemselvesAreAnError) {
    const auto stars = [this](const char* scores) {
        backend->answer = [=](const auto&) {
            return Reply{.body = scores, .contentType = std::string(PlayerScoresModel::k_contentType)};
        };
        return Finish(Make<GMLeaderboardService>().GetPlayerScores());
    };
    EXPECT_EQ(*stars(R"({"scores":[{"type":"stars","value":3},{"type":"cups","value":1}]})").Data.Find("stars"), 3);
    // The same type twice makes the whole answer an error, rather than letting the first or the
    // last value win.
    EXPECT_TRUE(stars(R"({"scores":[{"type":"stars","value":3},{"type":"stars","value":1}]})").WasError);
    // 99999999999 is more than a 32-bit integer can hold (2147483647).
    EXPECT_TRUE(stars(R"({"scores":[{"type":"stars","value":99999999999}]})").WasError);
}

TEST_F(CommunityServicesTest, TellWhyACodeOrAGiveawayWasRefused) {
    const auto promoCode = [this](int status, int clientCode) {
        backend->answer = [=](const auto&) {
            return Reply{.status = status, .body = fmt::format(R"({{"errors":[{{"clientCode":{}}}]}})", clientCode)};
        };
        return Finish(Make<GmPromoCodeService>().Claim("a"));
    };
    EXPECT_EQ(promoCode(204, 0), PromoCodeStatus::Claimed);
    // Success is the 204 alone; another 2xx status says nothing about the claim.
    EXPECT_EQ(promoCode(200, 0), PromoCodeStatus::Undefined);
    EXPECT_EQ(promoCode(404, 0), PromoCodeStatus::InvalidPromoCode);
    EXPECT_EQ(promoCode(422, 1003), PromoCodeStatus::UnclaimableNoRemainingUses);
    // A client code without a status of its own gives Undefined, although its neighbour 1003 with
    // the same HTTP status has one.
    EXPECT_EQ(promoCode(422, 1006), PromoCodeStatus::Undefined);

    // Here the outcome is read from the body and not from the HTTP status: a claimable status is
    // translated like a client code, and a body without one gives Undefined.
    const auto details = [this](const char* body) {
        backend->answer = [=](const auto&) { return Reply{.body = body}; };
        return Finish(Make<GmPromoCodeService>().GetDetails("a"));
    };
    EXPECT_EQ(details(R"({"claimable":{"claimableStatus":0},"promoCode":{"payload":{"Coin":5}}})").Payload["Coin"], 5);
    EXPECT_EQ(details(R"({"claimable":{"claimableStatus":1005}})").Status, PromoCodeStatus::UnclaimableExpired);
    EXPECT_EQ(details("{}").Status, PromoCodeStatus::Undefined);

    const auto giveaway = [this](int status, int clientCode) {
        backend->answer = [=](const auto&) {
            return Reply{.status = status, .body = fmt::format(R"({{"errors":[{{"clientCode":{}}}]}})", clientCode)};
        };
        return Finish(Make<GmGiveawayService>().Register({"Mara", "mara@example.test", false}, board));
    };
    EXPECT_EQ(giveaway(204, 0), GiveawayStatus::Success);
    EXPECT_EQ(giveaway(200, 0), GiveawayStatus::None);
    EXPECT_EQ(giveaway(422, 2002), GiveawayStatus::InvalidEmail);
    // An answer did arrive, yet a 401 is reported in the same way as a server that cannot be
    // reached.
    EXPECT_EQ(giveaway(401, 0), GiveawayStatus::ServerNotReachable);
}

TEST_F(CommunityServicesTest, ALeaderboardIsActiveBetweenItsTimes) {
    const auto isActive = [this](const std::string& start, const std::string& end) {
        backend->answer = [=](const auto&) {
            return Reply{.body = engine::FormatJson({{"start_at", start}, {"end_at", end}}),
                         .contentType = std::string(LeaderboardMetadataModel::k_contentType)};
        };
        return Finish(Make<GMLeaderboardService>().IsLeaderboardActive(board));
    };
    // An empty end means that the leaderboard stays open.
    EXPECT_TRUE(isActive("2020-01-01T00:00:00Z", ""));
    EXPECT_TRUE(isActive("2020-01-01T00:00:00Z", "2999-01-01T00:00:00Z"));
    EXPECT_FALSE(isActive("2020-01-01T00:00:00Z", "2021-01-01T00:00:00Z"));
    // An end that cannot be read as a time closes the board, unlike an empty one. A missing start
    // does so too, as the next check shows.
    EXPECT_FALSE(isActive("2020-01-01T00:00:00Z", "soon"));
    EXPECT_FALSE(isActive("", ""));
    // Drops the five requests made above, so that the comparison below sees those of the posting
    // alone.
    Requests();
    // The last answer set was the one without a start, so the board counts as inactive. The
    // service asks for the board, gets that answer and sends no POST; -1 stands where an HTTP
    // status would be.
    EXPECT_EQ(Finish(Make<GMLeaderboardService>().PostPlayerToLeaderboard(board, true)).StatusCode, -1);
    EXPECT_EQ(Requests(), std::vector<std::string>{"GET /boards/7"});
}

}  // namespace
}  // namespace Velmora
