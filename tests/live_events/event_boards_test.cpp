/*
 * Checks how an event with a league, a clan ranking and a prize draw talks to its backend. The
 * fixture offers one GrandRegatta whose URLs lead to a fake backend, and a test fills the table of
 * replies before it calls a module. Calls return something to wait for, Finish plays until the
 * result is there, and the data is then read from the module. Requests hands out the requests made
 * since it was last called, so tests also call it just to empty the list.
 */
#include "backend/services/clans/gm_clans_leaderboards_service.h"
#include "backend/services/community/gm_leaderboard_service.h"
#include "backend/services/community/gm_leagues_service.h"
#include "live_events_game.h"

namespace Velmora {
namespace {

// An event in which players and clans compete, and something is given away.
class EventBoards : public LiveEventsTest {
protected:
    EventBoards() {
        root.LeaguesService = Service<GMLeaguesService>();
        root.LeaderboardService = Service<GMLeaderboardService>();
        root.ClansLeaderboardsService = Service<GMClansLeaderboardsService>();
        root.GiveawayService = Service<GmGiveawayService>();
        // Replies are found by method and path, such as "GET /team/ranks"; the query is left out
        // and checked through Requests instead. Whatever isn't in the table gets a 404, so an
        // empty table means a backend that knows nothing.
        backend->answer = [this](const HttpRequestTemplate& request) {
            const auto reply = replies.find(request.Method + " " + engine::Uri::Parse(request.Url).path);
            return reply == replies.end() ? FakeBackend::Reply{.status = 404} : reply->second;
        };
        // A copy of the plain regatta with another content type, which makes it a GrandRegatta.
        // The addresses in PlayerData are what its modules will call.
        engine::JsonValue entry = regatta;
        entry["ContentType"] = EventFactory::AcceptHeaderOf(GrandRegatta::k_typeAndVersion);
        entry["PlayerData"] = {{"CollectableItemId", "buoys-of-june"},
                               {"LeagueUrl", k_host + "/league"},
                               {"ClansLeaderboardUrl", k_host + "/clans"},
                               {"GiveawayUrl", k_host + "/draw"}};
        Offer({{"regatta", entry}});
        Refresh(game);
    }
    static FakeBackend::Reply Document(const char* type, const engine::JsonValue& document) {
        return {.body = engine::FormatJson(document), .contentType = type};
    }
    // Joining takes two requests: the registration itself, then the team, whose "team-leaderboard"
    // link is where the ranks are asked for later. Participants may be null, which is not the same
    // as 0.
    void LetJoin(engine::JsonValue participants) {
        replies["PUT /league/registration"] = {.status = 204};
        replies["GET /league/my-team"] =
            Document("application/vnd.velmora.teams.team.v2+json",
                     {{"links", {{{"rel", "team-leaderboard"}, {"href", k_host + "/team"}}}},
                      {"participantsAtStartNumber", std::move(participants)}});
    }

    const std::string k_host = "https://api.example.test";
    std::map<std::string, FakeBackend::Reply> replies;
    // The constructor already uses the game, the replies and the host, so they are initialised
    // here, before its body runs.
    Game game{*this};
    CompetitiveClanLeaderboardModule& Boards() const {
        return *game.Find()->GetModule<CompetitiveClanLeaderboardModule>();
    }
};

TEST_F(EventBoards, TheEventBeginsOnceThePlayerHasJoinedHisLeague) {
    EXPECT_EQ(game.Find()->GetModule<LeagueLeaderboardModule>(), &Boards()) << "found by what it is as well";
    EXPECT_EQ(game.State(), "LoadingState");
    EXPECT_FALSE(Finish(Boards().Register())) << "nobody answers";
    // The backend accepts the registration, but a team that started with 0 players counts as a
    // failure. An unknown number, null, is accepted further down.
    LetJoin(0);
    EXPECT_FALSE(Finish(Boards().Register())) << "a league without players";
    EXPECT_EQ(game.State(), "LoadingState");

    LetJoin(nullptr);
    // The second call is made while the first is still open, and both must succeed.
    const auto first = Boards().Register(), second = Boards().Register();
    EXPECT_TRUE(Finish(first) && Finish(second));
    // Joining alone doesn't change the state; the event moves on with the next update.
    game.events.UpdateEvents();
    EXPECT_EQ(game.State(), "ActiveState");
    EXPECT_EQ(Boards().TeamSavedData().LeaderboardUrl, k_host + "/team");

    engine::OrderedMap<std::string, int> scores;
    // The score for "buoys" comes out under the CollectableItemId from PlayerData, as the backend
    // keeps a separate count per event. Stars don't belong to this event and are left out.
    game.events.UpdateLeaderboardScores(scores, {{"buoys", 12}, {"stars", 3}});
    EXPECT_EQ(scores, (engine::OrderedMap<std::string, int>{{"buoys-of-june", 12}}));
}

TEST_F(EventBoards, RanksComeWithTheScoresOfThisEvent) {
    Requests();
    Finish(Boards().RequestRanks());
    EXPECT_TRUE(Requests().empty()) << "not before he has joined";
    EXPECT_EQ(Boards().LeaderboardRanksData().Result, FetchResult::Unknown);

    // Setting the address by hand stands for having joined, which spares the test the
    // registration.
    Boards().TeamSavedData().LeaderboardUrl = k_host + "/team/ranks";
    // Ada has 7 buoys in general and 40 in this event, and only the 40 may count. The current
    // player has no scores yet, which must give no value instead of 0.
    replies["GET /team/ranks"] = Document(
        "application/vnd.velmora.player-scores.leaderboard-rank.v6+json",
        {{"scores",
          {{{"player", "ada"},
            {"rank", 1},
            {"publicScores", {{{"type", "buoys"}, {"value", 7}}, {{"type", "buoys-of-june"}, {"value", 40}}}}},
           {{"player", "me"}, {"rank", 2}, {"currentPlayer", true}, {"publicScores", engine::JsonValue::array()}}}},
         {"links", engine::JsonValue::array()}});
    Finish(Boards().RequestRanks());
    const auto& ranks = Boards().LeaderboardRanksData();
    ASSERT_EQ(ranks.scores.size(), 2u);
    EXPECT_EQ(ranks.scores[0].scoreValue, 40);
    EXPECT_EQ(ranks.currentPlayerScore->scoreModel.player, "me");
    EXPECT_EQ(ranks.currentPlayerScore->scoreValue, std::nullopt);
    EXPECT_EQ(Requests(), std::vector<std::string>{"GET /team/ranks?records_size=100"});

    // Another clan is asked for at the same address, with its name as the bucket.
    EXPECT_EQ(Finish(Boards().RequestOtherClanRanks("gulls")).Result, FetchResult::Succeeded);
    EXPECT_EQ(Requests(), std::vector<std::string>{"GET /team/ranks?records_size=100&bucket=gulls"});

    // Every request now gets a 404. A failed call also clears the old scores, so nobody is shown
    // outdated ranks as if they were new.
    replies.clear();
    Finish(Boards().RequestRanks());
    EXPECT_EQ(Boards().LeaderboardRanksData().Result, FetchResult::Failed);
    EXPECT_TRUE(Boards().LeaderboardRanksData().scores.empty());
}

TEST_F(EventBoards, LeaguesTellTheirTimes) {
    // Returns a copy, so the league kept below doesn't change with a later answer.
    const auto answer = [this](const char* start) {
        replies["GET /league"] = Document(
            "application/vnd.velmora.teams.league.v2+json",
            {{"startAt", start}, {"endAt", "2031-05-18T08:30:00+02:00"}, {"links", engine::JsonValue::array()}});
        Finish(Boards().RequestLeagueLeaderboardData());
        return Boards().LeagueLeaderboardData();
    };
    // One unreadable time makes the whole answer fail, although the end is valid.
    EXPECT_EQ(answer("soon").Result, FetchResult::Failed);
    const auto league = answer("2031-05-17T08:30:00");
    EXPECT_EQ(league.Result, FetchResult::Succeeded);
    // A time without an offset is taken as UTC. The end has +02:00, so 08:30 becomes 06:30.
    EXPECT_EQ(league.StartAt, DateTime(2031, 5, 17, 8, 30));
    EXPECT_EQ(league.EndAt, DateTime(2031, 5, 18, 6, 30));
}

TEST_F(EventBoards, ClansCompeteAsWell) {
    // Clans have their own registration, and without a reply for it the call reports failure
    // instead of pretending that the clan takes part.
    EXPECT_FALSE(Finish(Boards().RegisterClan()));
    replies["POST /clans"] = {.status = 204};
    EXPECT_TRUE(Finish(Boards().RegisterClan()));
    EXPECT_TRUE(Boards().ClansSavedData().RegistrationCompleted);
    replies["GET /clans"] = Document("application/vnd.velmora.player-scores.clan-ranks.v2+json",
                                     {{"scores", {{{"clan", "gulls"}, {"rank", 1}}}}});
    Finish(Boards().RequestCompetitiveRanks());
    ASSERT_EQ(Boards().ClansLeaderboardRanksData().Result, FetchResult::Succeeded);
    EXPECT_EQ(Boards().ClansLeaderboardRanksData().clanRanksModel.scores.at(0).clan, "gulls");
}

TEST_F(EventBoards, APrizeDrawTakesOneRegistrationAtATime) {
    auto& draw = *game.Find()->GetModule<GiveawayModule>();
    // The half second keeps the first registration open while the second one is made.
    replies["POST /draw"] = {.status = 204, .seconds = 0.5};
    Requests();
    // The second call doesn't send its own data, even though the address differs: it waits for the
    // running one and shares its result. That is why two successes go with one request.
    const auto first = draw.Register("Ada", "ada@example.test", false),
               second = draw.Register("Ada", "ada@exam", false);
    EXPECT_EQ(Finish(first), GiveawayStatus::Success);
    EXPECT_EQ(Finish(second), GiveawayStatus::Success);
    EXPECT_EQ(Requests().size(), 1u);
    EXPECT_EQ(Finish(draw.IsRegistered()), GiveawayRegisteredStatus::NotRegistered);
    // Without a connection the call answers by itself and sends nothing.
    root.isOnline = false;
    Requests();
    EXPECT_EQ(Finish(draw.Register("Ada", "ada@example.test", false)), GiveawayStatus::ServerNotReachable);
    EXPECT_TRUE(Requests().empty());
}

}  // namespace
}  // namespace Velmora
