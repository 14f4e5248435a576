// Two players go through everything that the backend offers, so that the client and the stub speak the same language.

#include <gmock/gmock.h>

#include "backend/inventory/gm_game_dlc_service.h"
#include "backend/services/clans/gm_clan_service.h"
#include "backend/services/clans/gm_clans_leaderboards_service.h"
#include "backend/services/community/gm_gift_service.h"
#include "backend/services/community/gm_giveaway_service.h"
#include "backend/services/community/gm_leaderboard_service.h"
#include "backend/services/community/gm_leagues_service.h"
#include "backend/services/community/gm_moderation_service.h"
#include "backend/services/community/gm_promo_code_service.h"
#include "device_test.h"

namespace Velmora {
namespace {

class StubAnswersTest : public DeviceTest {
protected:
    // A good answer.
    template <class T>
    T Get(const engine::Task<T>& task) {
        // A failed answer is reported but still returned, so the test goes on with whatever Data
        // it holds. Calls that are meant to fail use Finish directly.
        const T response = Finish(task);
        EXPECT_FALSE(response.WasError) << response.StatusCode << " " << response.ErrorMessage;
        return response;
    }
};

TEST_F(StubAnswersTest, AClanIsFoundedAndLeft) {
    const auto ada = Start("ada");
    // The id handed back here names the clan in all later calls, for both players.
    const std::string clan = Get(ada->root.ClanService->CreateClan({"The Gulls", "Loud", "en", "GB"})).Data.id;
    EXPECT_EQ(Get(ada->root.ClanService->SearchClans({})).Data.at(0).name, "The Gulls");
    const auto bo = Start("bo");
    GMClanService& clans = *bo->root.ClanService;
    // Bo has no clan yet, which the backend tells with a 404. That is an error answer, so Get
    // would fail the test here.
    EXPECT_EQ(Finish(clans.GetMyClanAssignment()).StatusCode, 404);
    // This is the id of the request, not of the clan. Ada needs both to accept it, and only then
    // does Bo have an assignment. The two checks in between see the same request from Bo's side
    // and from the clan's.
    const std::string wish = Get(clans.RequestToJoinClan(clan)).Data.id;
    EXPECT_EQ(Get(clans.GetRequestsByPlayer()).Data.at(0).clan, clan);
    EXPECT_EQ(Get(ada->root.ClanService->GetRequestsByClan(clan)).Data.at(0).requester, bo->root.Id());
    Get(ada->root.ClanService->AcceptClanRequest(clan, wish));
    EXPECT_EQ(Get(clans.GetMyClanAssignment()).Data.clan, clan);
    // The founder counts as a member, so Ada and Bo make two. After Bo has left, one remains.
    EXPECT_EQ(Get(clans.GetClanAssignmentsForClan(clan)).Data.size(), 2u);
    PostGiftRequestModel hearts;
    hearts.data.attributes = {5, {{"Heart", 1}}};
    const std::string gift = Get(clans.PostGiftRequest(hearts, clan)).Data.data.id;
    EXPECT_EQ(Get(ada->root.ClanService->GetListOfGiftRequests(clan)).Data.data.size(), 1u);
    // Bo asked for the hearts and Ada gives them, so the gift's id has to mean the same thing in
    // both players' sessions.
    EXPECT_TRUE(Get(ada->root.ClanService->PutFulfilGiftRequest(clan, gift)).Data);
    EXPECT_TRUE(Get(clans.LeaveClan(clan)).Data);
    EXPECT_EQ(Get(clans.GetClanAssignmentsForClan(clan)).Data.size(), 1u);
}

TEST_F(StubAnswersTest, PlayersRankAndGiveAndClaim) {
    const auto ada = Start("ada"), bo = Start("bo");
    Get(ada->root.LeaderboardService->PutPlayerScores({{"stars", 12}}));
    EXPECT_EQ(*Get(ada->root.LeaderboardService->GetPlayerScores()).Data.Find("stars"), 12);
    EXPECT_EQ(Get(ada->root.LeaderboardService->GetLeaderboardsList()).Data.size(), 1u);
    // Boards are addressed by their full link. This one is put together by hand from the domain
    // and the name of the score sent above.
    const std::string board = Routes::HttpDomain() + "/player-scores/leaderboards/stars";
    Get(ada->root.LeaderboardService->PostPlayerToLeaderboard(board, true));
    // Two ranks are expected although only Ada has sent a score.
    EXPECT_EQ(Get(ada->root.LeaderboardService->GetLeaderboardRanks(board, {})).Data.scores.size(), 2u);
    const auto clanBoards = Get(ada->root.ClansLeaderboardsService->GetAllClanLeaderboards());
    std::string global;
    // The link comes back through the argument; the return value only says whether there was one.
    // The ranks below are asked for with it.
    EXPECT_TRUE(clanBoards.Data.TryGetGlobalLeaderboardUrl(global));
    Get(ada->root.ClansLeaderboardsService->GetClansLeaderboardRanks(global, 10));

    EXPECT_EQ(Get(ada->root.LeaderboardService->GetFlushingLeaderboard("")).Data.playerRank.rank, 1);
    EXPECT_EQ(Get(ada->root.ClansLeaderboardsService->PostLocalFlushing("gulls")).Data.clanRank.clan, "gulls");

    // One receiver exists and one doesn't. The call as a whole still succeeds: Bo gets his gift,
    // and the unknown id is listed in notFound.
    const auto sent =
        Get(ada->root.GiftService->CreateGiftAssignments("android", {bo->root.Id(), "nobody"}, {{"Coin", 5}}));
    EXPECT_EQ(sent.notFound, std::vector<std::string>{"nobody"});
    const auto waiting = Get(bo->root.GiftService->GetGiftAssignments());
    // Stops the test if the count is wrong, because the next lines read the first element without
    // a check.
    ASSERT_EQ(waiting.assigned.size(), 1u);
    EXPECT_EQ(waiting.assigned[0].sender.id, ada->root.Id());
    // Deleting the assignment takes the gift off Bo's list, so asking again finds it empty.
    Get(bo->root.GiftService->DeleteGiftAssignment(waiting.assigned[0].id));
    EXPECT_TRUE(Get(bo->root.GiftService->GetGiftAssignments()).assigned.empty());

    GmPromoCodeService& codes = *bo->root.PromoCodeService;
    // The promo code calls are read through Finish, as a claim yields a bare status without the
    // error fields that Get looks at. The order matters: the code is claimable, then claimed, and
    // a second claim is told apart from an invalid code.
    EXPECT_EQ(Finish(codes.GetDetails("LIGHTHOUSE")).Status, PromoCodeStatus::Claimable);
    EXPECT_EQ(Finish(codes.Claim("LIGHTHOUSE")), PromoCodeStatus::Claimed);
    EXPECT_EQ(Finish(codes.Claim("LIGHTHOUSE")), PromoCodeStatus::UnclaimableAlreadyClaimed);
    // The space and the question mark are characters that can't stand as they are in a link. The
    // outcome has to be a plain status all the same.
    EXPECT_EQ(Finish(codes.Claim("LIGHT HOUSE?")), PromoCodeStatus::InvalidPromoCode);

    EXPECT_EQ(Get(bo->root.ModerationService->GetBannedWordsAsync()).data.size(), 1u);
    Get(bo->root.ModerationService->PostReportPlayerAsync(ada->root.Id(), "Barnacle", "********"));
}

TEST_F(StubAnswersTest, PlayersTakePartInEvents) {
    const auto ada = Start("ada");
    // The team and the registration are reached by adding to the league's link, so this one string
    // serves for all three.
    const std::string league = Routes::HttpDomain() + "/leagues/summer",
                      giveaway = Routes::HttpDomain() + "/giveaways/1";
    GMLeaguesService& leagues = *ada->root.LeaguesService;
    EXPECT_FALSE(Get(leagues.GetLeague(league)).endAt.empty());
    // The rank is optional. Before the registration it is absent rather than zero; afterwards it
    // is 1.
    EXPECT_FALSE(Get(leagues.GetMyTeam(league + "/team")).playerRank);
    Get(leagues.PutRegistration(league + "/registration"));
    EXPECT_EQ(Get(leagues.GetMyTeam(league + "/team")).playerRank, 1);

    GmGiveawayService& giveaways = *ada->root.GiveawayService;
    EXPECT_EQ(Finish(giveaways.IsRegistered(giveaway)), GiveawayRegisteredStatus::NotRegistered);
    // A refused address must not register the player: the same call with a good address still
    // succeeds next, and only the third is told that the player is already in.
    EXPECT_EQ(Finish(giveaways.Register({"Ada", "nowhere", false}, giveaway)), GiveawayStatus::InvalidEmail);
    EXPECT_EQ(Finish(giveaways.Register({"Ada", "ada@example.test", false}, giveaway)), GiveawayStatus::Success);
    EXPECT_EQ(Finish(giveaways.Register({"Ada", "ada@example.test", false}, giveaway)),
              GiveawayStatus::AlreadyRegistered);
    EXPECT_EQ(Finish(giveaways.IsRegistered(giveaway)), GiveawayRegisteredStatus::Registered);
}

TEST_F(StubAnswersTest, NobodyIsLedIntoTheClear) {
    engine::LogCapture log;
    // Has to be set before Start, which already makes requests and follows the links it is given.
    players.lies.linksInTheClear = true;
    const auto ada = Start("ada");
    EXPECT_FALSE(ada->root.AuthenticatedAndOnline());
    // Staying offline isn't enough. Every request that did go out must have used https, so a plain
    // link may not even be tried.
    for (const auto& sent : backend->requests) EXPECT_THAT(sent.request.Url, testing::StartsWith("https://"));
}

TEST_F(StubAnswersTest, FindsTheContentOfOneVersion) {
    const auto ada = Start("ada");
    GMGameDLCService& content = *ada->root.GameDLCService;
    // Start has made requests of its own. Without them the indexes below count only those for the
    // content.
    backend->requests.clear();
    const auto manifest = Get(content.GetDLCManifestDataAsync("1.4-beta", "android", "", "hd"));
    EXPECT_EQ(manifest.versionedManifest.uuid, "all-content");
    // The manifest takes two steps: the first request finds the uuid that belongs to the version,
    // the second asks for that uuid. The empty third argument leaves no filter behind in the link.
    ASSERT_EQ(backend->requests.size(), 2u);
    EXPECT_THAT(backend->requests[1].request.Url,
                testing::EndsWith("/dlc/versions/all-content?filter[device_type]=android&filter[content-scale]=hd"));
    EXPECT_EQ(Finish(content.GetDLCManifestDataAsync("", "", "", "")).ErrorMessage,
              "Content version is null or empty! impossible to perform the request!");
    // A refusal by the backend reaches the caller as a missing manifest, with the version added to
    // the message. The empty version above is turned down with a message of its own.
    faults = {{.method = "GET", .status = 403}};
    EXPECT_EQ(Finish(content.GetDLCManifestDataAsync("2", "", "", "")).ErrorMessage,
              "Impossible to find a suitable manifest for game version: 2");
    // Comes last, since from here on the offline message takes the place of any answer from the
    // backend.
    ada->root.EnterOfflineMode();
    EXPECT_EQ(Finish(content.GetDLCManifestDataAsync("2", "", "", "")).ErrorMessage,
              "Client is offline, impossible to perform the request!");
}

}  // namespace
}  // namespace Velmora
