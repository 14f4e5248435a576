/*
 * Tests leagues from joining to payment: who may join, what a place pays, which levels are played
 * and what outlives a restart. The fixture supplies its own clock and remote settings, and a
 * Session holds the services that a start of the game creates. Restart replaces the Session but
 * keeps the project container, so the player's data stays while everything else is built again.
 * Tests move clock.now, win trophies and claim. With three days of play and one of rest, a new
 * league begins every 96 hours.
 */
#include <gmock/gmock.h>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/log.h"
#include "events/league/zeve_event_controller.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

const DateTime k_start{2031, 5, 19};

struct Clock : ITrustedClock {
    // One hour into the first league, which ends at 72 hours. Tests that add 96 hours land at the
    // same point of the next league.
    DateTime now = k_start + 1h;
    DateTime UtcNow() const override { return now; }
};

// What the operators have set. Leagues last three days and rest for one.
struct Operators : IRemoteSettingsSource {
    std::string schedule =
        R"({"StartDate": "2031-05-19T00:00:00Z", "EndDate": "2031-07-19T00:00:00Z", "Duration": "3d", "Cooldown": "1d"})";
    int coins = 100;
    int joinOffset = 0;

    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
        // Doubled braces stand for single ones in the JSON; the single pairs take joinOffset,
        // schedule and coins in that order. The schedule goes in as an argument, so its own braces
        // are not doubled.
        const std::string league = fmt::format(
            R"({{"TypeAndVersion": "kz.eoc-league-settings-model.v1", "Priority": 1, "KillEocLeague": false, "HypeLevelOffset": 2, "JoinLevelOffset": {}, "Schedules": [{}],
                "MasteryLevelOverrides": [{{"LevelIndex": 3, "MovesOverride": 7, "HasMovesLimit": true}}, {{"LevelIndex": 5, "MovesOverride": 7}}],
                "LeagueSettings": {{"MasterLevelPool": [0, 3, 4, 5, 19, 20], "RewardBands": [
                    {{"Min": 1, "Max": 1, "Rewards": [{{"ItemID": "Coin", "Quantity": {}}}]}}, {{"Min": 2, "Max": 5, "Rewards": [{{"ItemID": "Coin", "Quantity": 10}}]}}]}}}})",
            joinOffset, schedule, coins);
        // Four bots with two actions a day at one point each have 6 points after three days. Seven
        // trophies therefore win the league, and one trophy comes last of five.
        const char* opponents =
            R"({"TypeAndVersion": "kz.fake-leaderboard-settings-model.v1", "Priority": 1, "ScorePerAction": 1, "Bots": [{"MinActionsPerDay": 2, "MaxActionsPerDay": 2, "BotCount": 4}]})";
        return {{{EoCLeagueSettingsModel::k_typeAndVersion, engine::ParseJson(league, "league")},
                 {FakeLeaderboardsSettingsModel::k_typeAndVersion, engine::ParseJson(opponents, "opponents")}}};
    }
};

// Everything that a start of the game makes.
struct Session {
    Session(engine::Container& project, ServerSyncedTimeService& time, const GlobalRemoteSettingsProvider& settings)
        : leagueSettings(project.Get<GameDataModelProvider>(), settings),
          leaderboardSettings(project.Get<GameDataModelProvider>(), settings),
          leaderboards(project.Get<GameDataModelProvider>(), leaderboardSettings),
          leagues(time, project.Get<GameDataModelProvider>(), project.Get<MatchThree::MatchThreeAvailabilityService>(),
                  settings, project.Get<KZRPrerequisitesService>(), leaderboards, leagueSettings,
                  project.Get<PlayerProvider>(), project.Get<engine::SignalBus>()),
          zeve(leagues, leagueSettings, project.Get<MatchThree::MatchThreeAvailabilityService>(), settings,
               levelRewards) {}

    // Members are initialised in the order of their declaration, so whatever a later constructor
    // receives must stand above it. That is why levelRewards comes before zeve.
    EoCLeagueCachedSettingsProvider leagueSettings;
    FakeLeaderboardCachedSettingsProvider leaderboardSettings;
    LeaderboardService leaderboards;
    EoCLeagueController leagues;
    MatchThree::MatchCompleteEventRewardProvider levelRewards;
    ZeVEEventController zeve;
};

struct Leagues : GameWithPlayer {
    Leagues() {
        Content::MountShippedPacks(project);
        project.Single<MatchThree::LevelLibrary>();
        project.Single<MatchThree::MatchThreeAvailabilityService>();
        // Read only after the packs are mounted and the services are registered.
        lastLevel = project.Get<MatchThree::MatchThreeAvailabilityService>().GetLastLevelAvailable();
        Restart();
    }
    void Restart() {
        remote.RefreshSettingsFromContentEngine();
        // The old session is destroyed first. Without this line the new one would be built while
        // the old one still exists.
        game = nullptr;
        game = std::make_unique<Session>(project, time, settings);
    }
    void HaveWon(int levels) {
        auto& progress =
            project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
        // Winning the last level and winning the one before it give the same CurrentLevelIndex,
        // because the index is capped at lastLevel. Only this flag tells the two apart, and
        // joining depends on it.
        progress.EndOfContentReached = levels == lastLevel;
        progress.CurrentLevelIndex = std::min(levels + 1, lastLevel);
    }
    void Win(int trophies) {
        for (int i = 0; i < trophies; ++i) {
            // The promises are asked for again for every win, as each level played would do.
            for (const auto& promise : game->levelRewards.GetPromises(LevelKind::ZuvodoReZozovuRazevirure, "Easy"))
                promise.event->Credit(promise.rewards);
        }
    }
    // Claims at most one finished league and returns the coins it brought, or 0 when none is
    // waiting. Several unpaid leagues need several calls.
    int Claim() {
        const int before = Coins();
        if (auto* league = game->leagues.GetPreviousLeague()) game->leagues.ClaimRewardsForFinishedLeague(*league);
        return Coins() - before;
    }
    int Coins() { return Inventory().TryGetItemQuantity(ItemBankTypes::k_coin).value_or(0); }

    engine::LogCapture log;
    Clock clock;
    Operators operators;
    RemoteSettingsService remote{&operators};
    GlobalRemoteSettingsProvider settings{&remote};
    ServerSyncedTimeService time{project.Get<GameDataModelProvider>(), nullptr, &clock};
    // Declared after the settings and the time service that it is built with, so that it is
    // destroyed before them.
    std::unique_ptr<Session> game;
    int lastLevel = 0;
};

TEST_F(Leagues, ShowThemselvesBeforeTheLastLevelAndOpenBehindIt) {
    HaveWon(lastLevel - 4);
    EXPECT_FALSE(game->zeve.ShouldShowZeVE());
    // Now the current level is lastLevel - 2, which is where the HypeLevelOffset of 2 begins. One
    // win fewer was still too early.
    HaveWon(lastLevel - 3);
    EXPECT_TRUE(game->zeve.ShouldShowZeVE());
    EXPECT_FALSE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    HaveWon(lastLevel - 1);
    EXPECT_FALSE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    HaveWon(lastLevel);
    EXPECT_TRUE(game->zeve.IsOnlyZeVELevelAvailable());
    EXPECT_FALSE(game->zeve.GetPlayersCurrentScore());
    EXPECT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    HaveWon(3);
    // His progress is back at an early level, yet he keeps his score because he joined before.
    EXPECT_EQ(game->zeve.GetPlayersCurrentScore(), 0) << "he stays in it, also when there are new levels";
}

TEST_F(Leagues, PayByPlaceAndOnce) {
    HaveWon(lastLevel);
    ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    Win(7);
    EXPECT_EQ(game->zeve.GetPlayersCurrentScore(), 7);
    EXPECT_EQ(Claim(), 0) << "it is not over";
    clock.now = k_start + 72h;
    // At exactly 72 hours the league does not count as finished, so nothing can be claimed yet.
    EXPECT_EQ(Claim(), 0) << "nor is it at its very end";
    clock.now += 1h;
    // Whatever has changed meanwhile: he was promised something.
    operators.coins = 1;
    operators.schedule =
        R"({"StartDate": "2031-05-18T00:00:00Z", "EndDate": "2031-07-19T00:00:00Z", "Duration": "30d", "Cooldown": "1d"})";
    Restart();
    ASSERT_TRUE(game->leagues.GetPreviousLeague());
    EXPECT_FALSE(game->leagues.GetCurrentLeague()) << "the new one has the old one's name, and waits";
    EXPECT_EQ(Claim(), 100);
    EXPECT_EQ(Claim(), 0);
    // The new league was held back by the unpaid one and appears once that is claimed.
    EXPECT_TRUE(game->leagues.GetCurrentLeague());
    Restart();
    EXPECT_EQ(Claim(), 0);
}

TEST_F(Leagues, OweNothingLessWhenTheNextOneHasPassed) {
    HaveWon(lastLevel);
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
        // Seven trophies beat the bots' 6 points for 100 coins. One trophy in the second league
        // leaves him fifth, which the band from 2 to 5 pays with 10.
        Win(i == 0 ? 7 : 1);
        clock.now += 96h;
    }
    Restart();
    // The older league is paid first.
    EXPECT_EQ(Claim(), 100);
    EXPECT_EQ(Claim(), 10) << "the last of five";
    EXPECT_FALSE(game->leagues.GetPreviousLeague());
    // One that he has only seen leaves nothing behind.
    ASSERT_TRUE(game->leagues.GetCurrentLeague());
    clock.now += 96h;
    EXPECT_FALSE(game->leagues.GetPreviousLeague());
}

TEST_F(Leagues, GiveNothingToWhoHasWonNothing) {
    HaveWon(lastLevel);
    ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    clock.now += 73h;
    ASSERT_TRUE(game->leagues.GetPreviousLeague());
    // Fifth place lies within the band that pays 10 coins, but without a point he gets nothing.
    // The claim still clears the league away.
    EXPECT_EQ(Claim(), 0);
    EXPECT_FALSE(game->leagues.GetPreviousLeague());
}

TEST_F(Leagues, CountALevelThatWasBegunInTime) {
    HaveWon(lastLevel);
    ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    // The league ended at 72 hours and the next begins at 96, so this win falls into the pause. It
    // still counts for the league he joined.
    clock.now = k_start + 80h;
    Win(1);
    EXPECT_EQ(game->leagues.GetPreviousLeague()->Leaderboard().PlayerScore(), 1);
}

TEST_F(Leagues, PlayTheStorysLevelsInAnOrderOfTheirOwn) {
    HaveWon(lastLevel);
    ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    std::vector<int> levels, numbers;
    std::map<int, std::optional<int>> moves;
    for (int i = 0; i < 6; ++i) {
        const auto level = game->zeve.GetCurrentMasteryLevel();
        ASSERT_TRUE(level);
        EXPECT_EQ(level->kind, LevelKind::ZuvodoReZozovuRazevirure);
        levels.push_back(level->level);
        numbers.push_back(level->Number());
        moves[level->level] = level->moves;
        Win(1);
        // A restart halfway through must not change the order or begin the numbers again.
        if (i == 2) Restart();
    }
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3, 4, 5, 6));
    // Of the pool 0, 3, 4, 5, 19 and 20, only these three are played. Their order is left open
    // here, but the second round must repeat it.
    EXPECT_THAT(std::vector(levels.begin(), levels.begin() + 3), testing::UnorderedElementsAre(3, 4, 5));
    EXPECT_TRUE(std::equal(levels.begin(), levels.begin() + 3, levels.begin() + 3)) << "and from the beginning";
    EXPECT_EQ(moves[3], 7);
    // Level 4 has no override. The check above shows that it was played, so the empty value is not
    // just a missing entry of the map.
    EXPECT_EQ(moves[4], std::nullopt);
    EXPECT_EQ(moves[5], 0) << "as many as he likes";
}

TEST_F(Leagues, EndWithTheirPlayer) {
    HaveWon(lastLevel);
    ASSERT_TRUE(game->zeve.IsJoinedOrTryJoinCurrentLeague());
    project.Get<GameDataModelProvider>().Reset();
    // The reset also took the level progress, so it is set again. Otherwise the missing score
    // could not be told from a player who has not come far enough.
    HaveWon(lastLevel);
    EXPECT_FALSE(game->zeve.GetPlayersCurrentScore());
}

}  // namespace
}  // namespace Velmora
