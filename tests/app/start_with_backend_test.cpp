/*
 * Starts the whole game several times against a fake backend and checks how long the way home
 * takes and which level and stars are there afterwards. Open builds a new Game, loads the launcher
 * and returns the real seconds until the home scene; Close ends that run and keeps or drops its
 * files. The known players belong to the fixture and outlive a single Game, so what one start has
 * stored there meets the next. The order of the starts within a test therefore matters.
 */
#include "backend/client/game_manager_service.h"
#include "backend/client/relinking_players.h"
#include "backend/social/gm_social_service.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/player/player.h"
#include "engine/base/log.h"
#include "known_players.h"
#include "played_game.h"

namespace Velmora {
namespace {

// One player who opens the game again and again, and a backend that is slow, ill or gone.
struct StartWithBackend : testing::Test, KnownPlayers {
    StartWithBackend() { engine::Log::SetPrintedLevel(engine::LogLevel::Error); }
    ~StartWithBackend() override {
        if (game) Close(false);
    }

    struct Game : PlayedGame {
        // gtest doesn't run this object. The empty body makes the class concrete, so that Open can
        // create it by hand and Close can call TearDown.
        void TestBody() override {}
        // The reference points into the model of the running game, so ask for it again after
        // another Open.
        int& Level() {
            return project.Get<GameDataModelProvider>()
                .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
                .CurrentLevelIndex;
        }
    };
    // How many seconds it takes until he is at home.
    double Open(const FakeBackend::Reply& trouble) {
        if (game) Close(true);
        // Set before the game exists, so that its first request meets it, and with a copy of the
        // trouble, because requests go on after Open has returned. Status 200 asks the known
        // players, other statuses are sent back as they are, and a lost URL gets 503. The delay
        // applies to all of them: {.seconds = 2} means right answers that come late.
        backend->answer = [this, trouble](const HttpRequestTemplate& request) {
            const bool isAnswered = trouble.status == 200 && !(isLost && isLost(request.Url));
            FakeBackend::Reply reply = isAnswered ? Ask(players, request) : trouble;
            if (!isAnswered && trouble.status == 200) reply.status = 503;
            reply.seconds = trouble.seconds;
            return reply;
        };
        game = std::make_unique<Game>();
        game->project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
        const double start = engine::Time::RealNow();
        engine::Scenes::Load("Scenes/LauncherScene");
        EXPECT_TRUE(game->PlayUntil([] { return PlayedGame::IsIn("WorldBuilderScene"); }));
        return engine::Time::RealNow() - start;
    }
    void Close(bool comesBack) {
        game->keepsFiles = comesBack;
        game->TearDown();
        game.reset();
    }
    std::unique_ptr<Game> game;
    // Empty means that nothing is lost. The answer tests for that first, as calling an empty
    // std::function throws.
    std::function<bool(const std::string& url)> isLost;
};

TEST_F(StartWithBackend, TakesAsLongAsTheBackendIsWorth) {
    const engine::LogCapture log;
    Open({});
    const std::string me = game->project.Get<GameManagerService>().Id();
    game->Level() = 5;
    game->project.Get<PlayerProvider>().Player().RequestWriteProgressSaveDataToExternal("Test", true, true, false);
    ASSERT_TRUE(game->PlayUntil([&] { return players.players[me].contains("state"); }));
    game->Wait(2);

    // The later limits are this time plus an allowance, so a slow machine moves them all alike.
    const double usual = Open({.status = 0});
    EXPECT_LT(usual, 1.5) << "nobody lets him in";
    EXPECT_EQ(game->Level(), 5);
    EXPECT_LT(Open({.status = 404}), usual + 0.5) << "an answer like any other";
    // The same silence comes twice on purpose: the first start may take 3.4 seconds more than
    // usual, the second only 1.4, so something learnt has to last from one start to the next.
    EXPECT_LT(Open({.seconds = 1000}), usual + 3.4) << "nobody answers";
    EXPECT_LT(Open({.seconds = 1000}), usual + 1.4) << "as last time";
    EXPECT_FALSE(game->project.Get<RouteDispatcher>().IsHurrying()) << "what he does himself takes its time";

    // Without this quick start the slow one below would follow directly on two silent ones.
    Open({.seconds = 0.1});
    game->Wait(2);
    // Meanwhile he has come to level 9 on his tablet.
    engine::JsonValue& mine = players.players[me];
    // The entry is changed as another device would leave it, etag included, so the one the game
    // knows no longer matches.
    mine["state"]["m_deviceID"] = "tablet";
    mine["state"]["m_typesDictionary"]["Velmora.MatchThreeLevelsProgressModel"]["CurrentLevelIndex"] = 9;
    mine["etag"] = "the tablet's";
    EXPECT_LT(Open({.seconds = 2}), usual + 10.2) << "somebody answers, if slowly";
    EXPECT_EQ(game->Level(), 9) << "the tablet's progress has come in time";
}

// Somebody at level 15, whose own goods never came, signs in and goes on with what his account has.
TEST_F(StartWithBackend, NobodyIsGivenTheStarsOfTheProgressThatHeLeaves) {
    const engine::LogCapture log;
    const SocialAuth anna{"anna", "anna's token"};
    const auto stars = [this] {
        return *game->project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_star);
    };
    Open({});
    const auto save = [this] {
        game->project.Get<PlayerProvider>().Player().RequestWriteProgressSaveDataToExternal("Test", true, true, false);
    };
    game->Level() = 9;
    game->project.Get<PlayerProvider>().Player().Inventory().AddItemToInventory(ItemBankTypes::k_star, 8, true);
    save();
    auto linking = game->project.Get<GameManagerService>().SocialService->LinkSocial(anna, SocialNetwork::Facebook);
    ASSERT_TRUE(game->PlayUntil([&] { return linking.IsDone(); }));
    game->Wait(5);
    const std::string account = game->project.Get<GameManagerService>().Id();
    // Dropping the files makes the next Open begin as somebody else, who has yet to sign in to
    // this account.
    Close(false);

    // Inventory requests that don't name the account get 503, so the newcomer's goods stay away
    // while the account's own can still be fetched.
    isLost = [account](const std::string& url) {
        return url.find("/inventory/") != url.npos && url.find(account) == url.npos;
    };
    Open({});
    game->Level() = 15;
    save();
    game->Wait(3);
    EXPECT_EQ(stars(), 0);
    auto& root = game->project.Get<GameManagerService>();
    const auto finding = root.SocialService->GetRelinkingPlayers(anna, SocialNetwork::Facebook);
    ASSERT_TRUE(game->PlayUntil([&] { return finding.IsDone(); }));
    ASSERT_TRUE(finding.Result().playerChanging);
    root.SwitchPlayerWithRemoteState(finding.Result()).Forget();
    // He is at home already, so waiting for home alone would succeed at once; first the old scene
    // has to go.
    EXPECT_TRUE(game->PlayUntil([] { return !PlayedGame::IsIn("WorldBuilderScene"); }));
    EXPECT_TRUE(game->PlayUntil([] { return PlayedGame::IsIn("WorldBuilderScene"); }));
    game->Wait(3);
    EXPECT_EQ(game->Level(), 9);
    EXPECT_EQ(stars(), 8);
}

}  // namespace
}  // namespace Velmora
