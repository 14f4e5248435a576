// Whole evenings: players with two devices, and a net that fails in the middle of everything.

#include <random>

#include <gmock/gmock.h>

#include "backend/client/conflict_backend.h"
#include "backend/client/relinking_players.h"
#include "backend/services/progress/gm_player_state_service.h"
#include "core/persistence/conflicts/conflict_resolution_initilisation.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "device_test.h"
#include "economy/inventory/item_information.h"
#include "economy/player/player.h"

namespace Velmora {
namespace {

// Plays the part of the conflict screen and of the remote settings itself, so a start runs through
// to its decision without a user interface. After construction Anna is on two devices, with level
// 1 and 520 coins, and the tablet is open. Tests reopen devices, play levels, break the net, and
// compare the game, the backend and the totals kept here.
class Evening : public DeviceTest, public IConflictResolutionScene, public ISceneRemoteSettingsDataProvider {
protected:
    // The game on one device, as far as the backend has to do with it.
    struct Game : Device {
        // The folder's name doubles as the device id in the saves, so the client can tell a save
        // of its own from one of the other device.
        explicit Game(const engine::Path& home) : Device(home), name(home.filename()) {
            connectivity.OnConnectionStatusChanged.Add(&bridge, &GameManagerBridge::OnConnectionStatusChanged);
            // Progress that could not be sent is sent again as soon as the connection is back, and
            // nobody waits for it.
            bridge.OnConnected.Add(&bridge, [this] { root.PlayerStateService->Save().Forget(); });
        }
        // Without a save the level is 0.
        int Level() const { return record->Current().data ? LevelIn(record->Current().data->Data.Get()) : 0; }

        const std::string name;
        GameManagerBridge bridge{root};
        ConflictBackend conflictBackend{root, bridge};
    };

    Evening() {
        SocialLinkingSettingsModel linking;
        linking.ActiveKillswitches = SocialKillswitchFlags::None;
        settings.SetDataModel(linking);
        // Replaces the handler set by DeviceTest and puts the outage in front of it. Faults still
        // apply, because this one calls Answer.
        backend->answer = [this](const HttpRequestTemplate& request) { return AnswerUnlessTheNetIsGone(request); };
        // Anna has linked her phone; her tablet goes on as the same player.
        Open("phone");
        Play(2);
        EXPECT_EQ(Finish(game->social->LinkSocial(k_anna, SocialNetwork::Facebook)).response, ResponseType::Success);
        // Taken after linking and before the other device joins, so later checks at the backend
        // always look at the same player.
        anna = game->root.Id();
        PlayLevel();
        Open("tablet");
        const auto connecting = game->social->ConnectWithSocial(k_anna, SocialNetwork::Facebook, nullptr);
        EXPECT_EQ(Finish(connecting).resultType, ConnectWithSocialResultType::SwitchedAccounts);
        // Opened once more so that the start itself, with its loading of progress and goods, is
        // done as Anna.
        Open("tablet");
        EXPECT_EQ(game->Level(), 1);
    }

    // Starts the game on this device, and ends it where it was running.
    void Open(const std::string& device) {
        // What the old game was waiting for ends with it.
        engine::Frame::EndAll();
        // The old game must be gone before the folders change and before a new one may open the
        // same files.
        game.reset();
        Use(folder / device);
        std::filesystem::create_directories(folder / device);
        game = std::make_unique<Game>(folder / device);
        isDecided = false;
        Finish(game->bridge.WaitForGameManagerServiceConnection());
        ConflictResolutionInitilisation resolution(&game->conflictBackend, *this, *this);
        resolution.Begin();
        // The scene's completion ends this loop. The limit turns a start that never decides into a
        // failed check instead of a hang.
        for (int i = 0; i < 2000 && !isDecided; ++i) {
            Step();
            // Copies are made when a test asks for them, and from the frame in which the question
            // was answered.
            if (!isAnswerWatched || questions == 0) continue;
            // Waits for background writes, so that a copy shows the files as they are between
            // frames and not in the middle of a write.
            engine::WorkerPool::WaitUntilIdle();
            copies.push_back(fmt::format("{} killed {} {}", device, takesTheirs ? "with theirs" : "with mine", i));
            std::filesystem::copy(folder / device, folder / copies.back(), std::filesystem::copy_options::recursive);
        }
        EXPECT_TRUE(isDecided);
        // The decision can have changed the progress, so the record is brought up to date and read
        // again before the goods are built.
        Finish(game->root.PlayerStateService->UpdateRecord());
        game->record->Read();
        Finish(game->inventory->BuildInventory(Player::k_playerIdentifier));
    }

    void Rest(double seconds) {
        for (double time = 0; time < seconds; time += k_frame) {
            Step();
            // Playing alone does not update connectivity. Here each frame does, so a lost
            // connection can return and set off the sending of what waits.
            game->connectivity.Update();
        }
    }
    // A boost is bought, a level won, and all of it saved.
    void PlayLevel() {
        // Minus 30 and plus 50 make 20 coins more for each level. The totals grow with every level
        // on any device, so after a conflict they no longer say what she has, and such tests
        // compare with the values from before instead.
        game->Pay(30);
        Play(0.5);
        game->Win(50);
        coins += 20;
        ++level;
        Save(game->Level() + 1);
    }
    // She opens the game, looks around and leaves it.
    void LookIn() { Save(game->Level()); }
    void Save(int levelReached) {
        PlayerDataObj document;
        document.m_deviceID = game->name;
        document.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        document.m_typesDictionary["Velmora.MatchThreeLevelsProgressModel"] = {{"CurrentLevelIndex", levelReached}};
        // Counts up with each save, so that a visit without progress still writes a document that
        // differs from the last one.
        document.m_typesDictionary["Velmora.EnergyStatusModel"] = {{"TimeOfLastRegenerationCheck", ++visits}};
        document.internalData["EventsPlayerState"] = events;
        const auto before = game->record->Current().data;
        // One more than the save that is on the device now, or 1 for the first.
        document.SetSaveNumber((before ? before->Document().SaveNumber() : 0) + 1);
        // Written to the device first and then sent, so the save survives a failed request and can
        // be sent later.
        game->record->Write(Json::Serialize(document), game->record->NextNumber());
        Finish(game->root.PlayerStateService->Save());
        Play(1);
    }
    // Nothing gets through any more, and then she closes the game.
    void WithoutNet(const std::function<void()>& play) {
        // The outage begins with the next request and lasts 20 s from there, so what is played
        // here must be shorter than that.
        outage = Outage{1};
        play();
        // Closed before the net returns, so whatever was not sent stays on the device until it is
        // opened again.
        game.reset();
        outage.reset();
    }
    // Some levels are won on the tablet without a net, and one on the phone. Gives back what there was before.
    std::pair<int, int> GoOnWithBoth(int levelsOnTablet = 2) {
        // Both devices are opened in turn so that they start from the same state. From level 1 the
        // tablet then reaches 3 unsent, while the phone and the backend reach 2.
        Open("phone");
        Open("tablet");
        Play(5);  // what waited has arrived
        const std::pair before{game->Level(), game->Coins()};
        WithoutNet([&] {
            for (int i = 0; i < levelsOnTablet; ++i) PlayLevel();
        });
        Open("phone");
        PlayLevel();
        // Questions raised on the way here do not count for the test that follows.
        questions = 0;
        return before;
    }
    static int LevelIn(const std::string& document) {
        const auto json = engine::ParseJson(document, "the save");
        return json["m_typesDictionary"]["Velmora.MatchThreeLevelsProgressModel"]["CurrentLevelIndex"];
    }
    int LevelAtBackend() { return LevelIn(engine::FormatJson(players.players[anna]["state"])); }

    // The net goes while this request is on its way, and comes back after a while.
    struct Outage {
        // Counts down with each request. At 3 the first two pass, the third brings it to 0 and
        // fails, and values below 0 mean that the net has gone already.
        int request = 0;
        bool losesAnswer = false;  // else the request itself
        double end = 0;
    };
    FakeBackend::Reply AnswerUnlessTheNetIsGone(const HttpRequestTemplate& request) {
        // Without an outage, or before its turn, the request goes on as usual. The countdown
        // happens in this condition, so it moves once per request.
        if (!outage || --outage->request > 0) return Answer(request);
        if (outage->request == 0) {
            outage->end = engine::Time::RealNow() + 20;
            // With a lost answer this one request is carried out all the same. Those that follow
            // during the 20 s are not.
            if (outage->losesAnswer) Answer(request);
        } else if (engine::Time::RealNow() >= outage->end) return Answer(request);
        return {.status = 0};
    }
    // Tells whether the countdown reached its request. The loops below raise the number until this
    // stays false, which means that every request of the step has been hit once.
    bool HasFailed() const { return outage && outage->request <= 0; }

    // IConflictResolutionScene
    std::string ApplicationVersion() const override { return "1.0.0"; }
    void ShowAppUpdate(bool, std::function<void()>, std::function<void()> onContinue) override { onContinue(); }
    void ShowSaveConflict(const SaveConflict& conflict, ConflictAnswers answers) override {
        ++questions;
        // Faults from before the question end here, and those meant for the decision begin.
        faults = std::exchange(faultsAfterQuestion, {});
        // What the screen would show must match both sides at this moment: mine is the running
        // game, theirs is what the backend holds.
        EXPECT_EQ(conflict.mine.purse.coins, game->Coins());
        EXPECT_EQ(conflict.theirs.purse.coins, CoinsAt(anna));
        EXPECT_EQ(LevelIn(Json::Serialize(*conflict.mine.save)), game->Level());
        EXPECT_EQ(LevelIn(Json::Serialize(*conflict.theirs.save)), LevelAtBackend());
        // When the other side cannot be loaded, neither choice is open and the question is put
        // off.
        if (!conflict.canLoadTheirs) answers.onLater();
        else if (takesTheirs) answers.onTheirs();
        else answers.onMine();
    }
    void OpenAppStore() override {}
    void PauseLoadTime() override {}
    void CompleteConflictResolution() override { isDecided = true; }
    // ISceneRemoteSettingsDataProvider
    const GameSettingsDataModelProvider& Settings() const override { return settings; }

    static inline const SocialAuth k_anna{"anna", "anna's token"};
    GameSettingsDataModelProvider settings;
    std::unique_ptr<Game> game;
    std::optional<Outage> outage;
    bool isDecided = false, takesTheirs = false;
    int questions = 0, visits = 0;
    engine::JsonValue events = engine::JsonValue::object();
    std::vector<Fault> faultsAfterQuestion;
    bool isAnswerWatched = false;
    std::vector<std::string> copies;  // of the device after each frame since the answer

    std::string anna;
    int coins = 500, level = 0;  // what she should have
};

TEST_F(Evening, TwoDevicesTakeTurnsAndTheNetFailsAtEachRequest) {
    engine::LogCapture log;
    for (const bool losesAnswer : {false, true}) {
        for (int request = 1;; ++request) {
            SCOPED_TRACE(testing::Message() << "request " << request << (losesAnswer ? ", answer lost" : ", lost"));
            // Even numbers play on the phone and odd ones on the tablet, so each round begins on
            // the device that did not play the one before.
            Open(request % 2 == 0 ? "phone" : "tablet");
            ASSERT_EQ(game->Level(), level);
            ASSERT_EQ(game->Coins(), coins);
            outage = Outage{request, losesAnswer};
            PlayLevel();
            // Read before the rest, because requests sent while resting would count down as well
            // and the loop would run on.
            const bool hasFailed = HasFailed();
            // 90 s is well beyond the 20 s of the outage, so there is time left for the connection
            // to return and for new attempts.
            Rest(90);
            outage.reset();
            // Checked before anything else is played, so that a later change cannot have carried
            // the waiting one along.
            ASSERT_EQ(CoinsAt(anna), coins) << "what waited was sent by itself";
            PlayLevel();
            ASSERT_EQ(CoinsAt(anna), coins);
            ASSERT_EQ(game->Coins(), coins);
            ASSERT_EQ(LevelAtBackend(), level);
            if (!hasFailed) break;
        }
    }
    EXPECT_EQ(questions, 0);
}

TEST_F(Evening, TheNetFailsAtEachRequestOfTheStart) {
    engine::LogCapture log;
    for (const bool losesAnswer : {false, true}) {
        for (int request = 1;; ++request) {
            SCOPED_TRACE(testing::Message() << "request " << request << (losesAnswer ? ", answer lost" : ", lost"));
            // Set before the device is opened, so the countdown runs over the requests of the
            // start itself.
            outage = Outage{request, losesAnswer};
            Open("tablet");
            // Taken straight after the start, since the level played next sends requests too.
            const bool hasFailed = HasFailed();
            PlayLevel();
            Rest(90);
            outage.reset();
            PlayLevel();
            ASSERT_EQ(CoinsAt(anna), coins);
            ASSERT_EQ(game->Coins(), coins);
            ASSERT_EQ(LevelAtBackend(), level);
            if (!hasFailed) break;
        }
    }
    EXPECT_EQ(questions, 0) << "only this device has gone on";
}

TEST_F(Evening, AStartDoesNotWaitUntilASlowBackendHasWhatWasDue) {
    engine::LogCapture log;
    Open("phone");
    // Leaves a level and its goods on the phone that the next start has to send.
    WithoutNet([this] { PlayLevel(); });
    const auto net = backend->answer;
    backend->answer = [&net](const HttpRequestTemplate& request) {
        FakeBackend::Reply reply = net(request);
        // Changes take 4 s to be answered, while reading and signing in stay quick. A start that
        // waited for even one change could not finish within the 3 s allowed below.
        if (request.Method != "GET" && request.Url.find("/session/") == std::string::npos) reply.seconds = 4;
        return reply;
    };
    const double start = engine::Time::RealNow();
    Open("phone");
    EXPECT_LT(engine::Time::RealNow(), start + 3);
    Play(20);
    EXPECT_EQ(LevelAtBackend(), level);
    EXPECT_EQ(CoinsAt(anna), coins);
    // The handler refers to a local variable, so it must be replaced before the test ends.
    backend->answer = net;
}

TEST_F(Evening, LookingInOnTheOtherDeviceRaisesNoQuestion) {
    engine::LogCapture log;
    Open("phone");
    // Leaves an unsent save without progress on the phone. It is newer than the common state, but
    // it is not worth a question once the tablet has won a level.
    WithoutNet([this] { LookIn(); });
    Open("tablet");
    PlayLevel();
    Open("phone");
    EXPECT_EQ(game->Level(), level) << "only the tablet has gone on";
    EXPECT_EQ(game->Coins(), coins);

    // Now the other way round: the phone has unsent progress, and the tablet sends a save without
    // any.
    WithoutNet([this] { PlayLevel(); });
    Open("tablet");
    LookIn();
    Open("phone");
    EXPECT_EQ(game->Level(), level) << "only the phone has gone on";
    EXPECT_EQ(game->Coins(), coins);
    EXPECT_EQ(LevelAtBackend(), level);
    Play(5);
    EXPECT_EQ(CoinsAt(anna), coins);
    EXPECT_EQ(questions, 0);
}

// Both have gone on without each other; the net fails while the decision is made and carried out.
TEST_F(Evening, ADecisionStandsWhereverTheNetFails) {
    engine::LogCapture log;
    for (const bool takes : {false, true}) {
        for (int request = 1;; ++request) {
            SCOPED_TRACE(testing::Message() << (takes ? "theirs" : "mine") << ", request " << request);
            takesTheirs = takes;
            const auto [levelBefore, start] = GoOnWithBoth();
            ASSERT_EQ(LevelAtBackend(), levelBefore + 1);
            // Odd numbers lose the request itself, even ones lose the answer to a request that was
            // carried out.
            outage = Outage{request, request % 2 == 0};
            Open("tablet");
            const bool hasFailed = HasFailed();
            Rest(90);
            outage.reset();
            // Opened again with the net back, because the first start may have ended without a
            // decision.
            Open("tablet");
            // At least one: a decision that could not be carried out may be asked for a second
            // time.
            EXPECT_GE(questions, 1);
            Play(5);
            Finish(game->root.PlayerStateService->Save());
            // The tablet won two levels and the phone one. From level 5, keeping mine gives 7 and
            // taking theirs gives 6.
            const int chosen = levelBefore + (takes ? 1 : 2);
            EXPECT_EQ(game->Level(), chosen);
            EXPECT_EQ(LevelAtBackend(), chosen);
            EXPECT_EQ(game->Coins(), CoinsAt(anna));
            // At 20 coins a level, theirs brings 20 and mine 40. Another sum would mean that the
            // goods of one side were joined to the progress of the other.
            EXPECT_EQ(game->Coins() - start, takes ? 20 : 40) << "the goods belong to the progress";
            Open("phone");
            EXPECT_EQ(game->Level(), chosen);
            EXPECT_EQ(game->Coins(), CoinsAt(anna));
            // Failed EXPECTs do not leave the test, so the loop stops itself instead of repeating
            // the same failure for each further request.
            if (HasFatalFailure() || HasNonfatalFailure() || !hasFailed) break;
        }
    }
}

TEST_F(Evening, WithoutTagsNobodysProgressIsReplacedUnaskedEither) {
    engine::LogCapture log;
    // The backend no longer marks its states with tags, so the client must notice in another way
    // whether somebody else has saved.
    players.lies.knowsNoTags = true;
    for (const char* device : {"phone", "tablet", "phone"}) {
        Open(device);
        EXPECT_EQ(game->Level(), level);
        PlayLevel();
        // Leaves a save without progress unsent on each device, which the next start on it has to
        // deal with.
        WithoutNet([this] { LookIn(); });
    }
    Open("phone");
    EXPECT_EQ(questions, 0) << "only one device has gone on at a time";
    GoOnWithBoth(1);
    Open("tablet");
    EXPECT_EQ(questions, 1);
}

TEST_F(Evening, WhatWasWonOnBothDevicesCountsOnceAfterTheDecision) {
    engine::LogCapture log;
    for (const bool takes : {false, true}) {
        SCOPED_TRACE(takes ? "theirs" : "mine");
        takesTheirs = takes;
        const int start = GoOnWithBoth(1).second;
        Open("tablet");
        EXPECT_EQ(questions, 1);
        Play(5);
        // Each device won one level, worth 20 coins. Only one of the two levels survives the
        // decision, so only its coins may, whichever side was chosen.
        EXPECT_EQ(game->Coins(), start + 20);
        EXPECT_EQ(CoinsAt(anna), start + 20);
    }
}

TEST_F(Evening, ADecisionIsNotAskedForAgainOnTheOtherDevice) {
    engine::LogCapture log;
    const int levelBefore = GoOnWithBoth(1).first;
    // The phone is still open and moves to two levels above the common state, while the tablet
    // waits with one.
    PlayLevel();
    for (int visit = 0; visit < 5; ++visit) LookIn();
    // This last save stays on the phone, so at its next start it holds something unsent that
    // builds on the side given up by then.
    WithoutNet([this] { LookIn(); });
    takesTheirs = false;
    Open("tablet");
    EXPECT_EQ(questions, 1);
    Play(5);
    Open("phone");
    EXPECT_EQ(questions, 1) << "though more saves lie behind what was given up";
    // The tablet's level stands, although the phone had come one further.
    EXPECT_EQ(game->Level(), levelBefore + 1);
}

TEST_F(Evening, PointsOfAnEventAreWorthAQuestion) {
    engine::LogCapture log;
    // Two versions of the same event: one where nothing has been collected, which may be dropped
    // without asking, and one with 500 points, which may not.
    for (const auto& [text, isAsked] :
         {std::pair{R"({"regatta": {"data": {"CollectedItems": {}}}})", false},
          std::pair{R"({"regatta": {"data": {"CollectedItems": {"Buoy": 500}}}})", true}}) {
        SCOPED_TRACE(text);
        Open("phone");
        Open("tablet");
        WithoutNet([&] {
            events = engine::ParseJson(text, "an event");
            LookIn();
        });
        // The phone must not carry the event, or both sides would have it.
        events = engine::JsonValue::object();
        Open("phone");
        PlayLevel();
        questions = 0;
        Open("tablet");
        EXPECT_EQ(questions, isAsked ? 1 : 0);
    }
}

TEST_F(Evening, GoodsDoNotGoAheadOfTheProgressThatTheyBelongTo) {
    engine::LogCapture log;
    const auto [levelBefore, start] = GoOnWithBoth();
    // Begins when the question is answered: the chosen progress is refused each time, while the
    // goods could get through.
    faultsAfterQuestion = {{.method = "PUT", .status = 400, .times = 1000}};
    Open("tablet");
    EXPECT_EQ(questions, 1);
    Rest(10);
    // The backend still has the phone's side, with one level and 20 coins. Sending the tablet's 40
    // coins now would pair them with the wrong progress.
    EXPECT_EQ(LevelAtBackend(), levelBefore + 1);
    EXPECT_EQ(CoinsAt(anna), start + 20);
    faults.clear();
    // Once the progress is accepted the goods follow, and both belong to the tablet's two levels.
    Finish(game->root.PlayerStateService->Save());
    Play(5);
    EXPECT_EQ(LevelAtBackend(), levelBefore + 2);
    EXPECT_EQ(CoinsAt(anna), start + 40);
}

TEST_F(Evening, AGameThatIsKilledAfterTheAnswerKeepsOneSideWhole) {
    engine::LogCapture log;
    isAnswerWatched = true;
    const auto net = backend->answer;
    for (const bool takes : {false, true}) {
        takesTheirs = takes;
        // The end of each round leaves a backend that never answers, so the next round needs the
        // working one again.
        backend->answer = net;
        const auto [levelBefore, start] = GoOnWithBoth();
        Open("tablet");
        EXPECT_EQ(questions, 1);
        ASSERT_FALSE(copies.empty());
        // A copy must be whole from its own files, without help from the backend.
        backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 0}; };
        // Taken out of the member first, because opening a copy could add new entries to the list
        // during the loop.
        for (const std::string& copy : std::exchange(copies, {})) {
            SCOPED_TRACE(copy);
            questions = 0;
            Open(copy);
            // One level means the phone's side and two the tablet's. Coins must fit at 20 a level,
            // so a mixture of the two sides shows up here.
            const int won = game->Level() - levelBefore;
            EXPECT_THAT(won, testing::AnyOf(1, 2));
            EXPECT_EQ(game->Coins(), start + 20 * won);
        }
    }
}

// Bert takes Anna's progress in place of his own, which has come further.
TEST_F(Evening, AGameThatIsKilledWhileItsPlayerChangesKeepsBothOfThem) {
    engine::LogCapture log;
    Open("phone");
    PlayLevel();
    const std::pair annas{game->Level(), game->Coins()};
    Open("laptop");
    for (int i = 0; i < 3; ++i) PlayLevel();
    const std::pair berts{game->Level(), game->Coins()};
    // Bert must be further, otherwise a mixture in which his progress won over Anna's could not be
    // told from a correct switch.
    ASSERT_GT(berts.first, annas.first);
    const auto players = Finish(game->social->GetRelinkingPlayers(k_anna, SocialNetwork::Facebook));
    const auto net = backend->answer;
    backend->answer = [&net](const HttpRequestTemplate& request) {
        FakeBackend::Reply reply = net(request);
        // Spreads the switch over several frames, so that the copies catch the states in between.
        reply.seconds = 0.1;
        return reply;
    };
    const auto switching = game->root.SwitchPlayerWithRemoteState(players);
    // One copy per frame. The switch has to be over within these 60 frames, which the check after
    // the loop makes sure of.
    for (int i = 0; i < 60; ++i) {
        Step();
        engine::WorkerPool::WaitUntilIdle();
        copies.push_back(fmt::format("killed {}", i));
        std::filesystem::copy(folder / "laptop", folder / copies.back(), std::filesystem::copy_options::recursive);
    }
    ASSERT_TRUE(switching.IsDone());
    backend->answer = net;
    for (const std::string& copy : copies) {
        SCOPED_TRACE(copy);
        Open(copy);
        Play(2);
        // Either player may come up, depending on when the game was killed, but level and coins
        // must both be that player's own.
        EXPECT_EQ(std::pair(game->Level(), game->Coins()), game->root.Id() == anna ? annas : berts);
        // Whichever player starts, the save and goods that Anna has at the backend must be
        // untouched by Bert's.
        EXPECT_EQ(std::pair(LevelAtBackend(), CoinsAt(anna)), annas);
    }
    // The last copy was made after the switch was done, so it must open as Anna.
    EXPECT_EQ(game->root.Id(), anna);
}

// The backend's goods fail at any moment: requests vanish or are refused, arrive though nobody answers, or arrive late.
// She may close the game at once, and goes on with the other device. Nothing that she won or bought may be missing
// then.
TEST_F(Evening, WhatWasWonOutlivesManyBadEvenings) {
    engine::LogCapture log;
    // The seed is gtest's own, so a run with the same seed draws the same numbers again.
    std::mt19937 random(testing::UnitTest::GetInstance()->random_seed());
    const auto chance = [&random](int percent) { return static_cast<int>(random() % 100) < percent; };
    const auto net = backend->answer;
    std::vector<HttpRequestTemplate> late;
    bool isTroubled = false;
    backend->answer = [&](const HttpRequestTemplate& request) -> FakeBackend::Reply {
        if (request.Url.find("/inventory/") == std::string::npos) return net(request);
        // Held requests can arrive before any later request for goods, even in an evening without
        // trouble, and so after newer changes.
        if (chance(30)) {
            for (const HttpRequestTemplate& sent : std::exchange(late, {})) Answer(sent);
        }
        // In trouble, half of the requests pass. Of the other half 30% are held back for later,
        // 35% are carried out without a proper answer, and 35% vanish.
        if (!isTroubled || chance(50)) return net(request);
        if (chance(30)) late.push_back(request);
        else if (chance(50)) net(request);
        // Whatever became of the request, the device sees just a 503 or silence and cannot tell
        // these cases apart.
        return {.status = chance(50) ? 503 : 0};
    };
    const auto quantity = [this](const char* item) {
        return game->inventory->ItemManager()->GetInventoryState()->Find(item)->quantity;
    };
    constexpr const char* k_unlimited = ItemBankTypes::k_boostM3PreGameAreaBombUnlimited;
    constexpr int k_halfHour = 1800;
    int stars = 0, latestEnd = 0, now = 200'000'000;
    for (int evening = 1; evening <= 30; ++evening) {
        SCOPED_TRACE(testing::Message() << "evening " << evening);
        Open(chance(50) ? "phone" : "tablet");
        isTroubled = chance(70);
        for (int levels = 1 + static_cast<int>(random() % 3); levels > 0; --levels) {
            ItemManager& goods = *game->inventory->ItemManager();
            now += 600;
            if (chance(20)) {
                // The quantity of this item is the second at which it ends. If it still runs, half
                // an hour is added to the end; if not, the amount lifts the end to half an hour
                // from now. With an end of 0 that is now + 1800.
                const int end = quantity(k_unlimited), added = end > now ? k_halfHour : now + k_halfHour - end;
                goods.TryAddItem(k_unlimited, added);
                // The same reckoning without any trouble, kept as the latest end that could be
                // right.
                latestEnd = std::max(latestEnd, now) + k_halfHour;
            }
            if (chance(20)) {
                goods.TryAddItem("Coin", 1000);
                coins += 1000;
            }
            goods.TryAddItem("Star", 1);
            ++stars;
            PlayLevel();
            if (chance(30)) Rest(chance(50) ? 5 : 60);
        }
        // Only the goods are in trouble: the progress arrives.
        while (game->root.PlayerStateService->IsDue()) Rest(2);
        isTroubled = false;
        if (chance(50)) Rest(90);
        // Nine evenings out of ten end with the doubts still open, so that they pile up across
        // devices before they are settled.
        if (evening % 10 != 0) continue;
        // The phone comes twice: it sends its own, the tablet adds its part, and then the phone
        // must see that too.
        for (const char* device : {"phone", "tablet", "phone"}) {
            Open(device);
            Rest(20);
        }
        ASSERT_EQ(game->Level(), level);
        // Coins may be more than expected, since a win in doubt can be counted twice, but never
        // fewer. The same goes for the stars.
        ASSERT_GE(game->Coins(), coins);
        ASSERT_GE(quantity("Star"), stars);
        // The limit lies on the other side here: time counted twice would move the end beyond what
        // was ever granted.
        ASSERT_LE(quantity(k_unlimited), latestEnd);
        ASSERT_EQ(CoinsAt(anna), game->Coins());
        // A surplus that was accepted becomes the new expectation; otherwise it could hide a loss
        // in the next ten evenings.
        coins = game->Coins();
        stars = quantity("Star");
    }
    EXPECT_EQ(questions, 0);
    backend->answer = net;
}

// Another device wins the same, and this one learns of its progress but not of its goods before it is closed again.
TEST_F(Evening, ADoubtOutlivesAStartThatCannotSettleIt) {
    engine::LogCapture log;
    const auto winLevel = [this] {
        game->Win(20);
        coins += 20;
        ++level;
        Save(game->Level() + 1);
    };
    Open("phone");
    Open("tablet");
    Play(5);
    // Changes of goods are refused and not carried out, while progress still arrives. The tablet's
    // 20 coins remain on the tablet.
    faults = {{.method = "PATCH", .status = 503, .times = 1000}};
    winLevel();
    Open("phone");
    faults.clear();
    // The phone wins the same amount, so from the goods alone the tablet could take this for its
    // own change having arrived.
    winLevel();
    const auto net = backend->answer;
    backend->answer = [&net](const HttpRequestTemplate& request) {
        const bool isForGoods = request.Url.find("/inventory/") != std::string::npos;
        // During the next start the tablet can read the new progress but not the goods, which
        // leaves the doubt open.
        return isForGoods ? FakeBackend::Reply{.status = 503} : net(request);
    };
    Open("tablet");
    WithoutNet(winLevel);
    backend->answer = net;
    Open("tablet");
    Play(20);
    // Three wins of 20 must all be there: the tablet's first, the phone's, and the one made
    // without a net.
    EXPECT_EQ(game->Coins(), coins);
    EXPECT_EQ(CoinsAt(anna), coins);
}

// The tablet has saved once, and from then on no answer about the phone's goods arrives, though all is carried out.
TEST_F(Evening, OneVisitOfAnotherDeviceRepeatsAWinOnce) {
    engine::LogCapture log;
    for (const bool knowsTags : {true, false}) {
        SCOPED_TRACE(knowsTags ? "with tags" : "without tags");
        players.lies.knowsNoTags = !knowsTags;
        Open("phone");
        Play(5);
        Save(game->Level());
        const int before = game->Coins();
        // Each call raises the save number by 1000. The round without tags begins at 1'000'000, so
        // its numbers also lie above those of the first round.
        auto visit = [this, number = knowsTags ? 0 : 1'000'000]() mutable {
            number += 1000;
            engine::JsonValue& state = players.players[anna]["state"];
            // Writes the save at the backend as the tablet would have left it: with its device id,
            // a higher number and a new tag.
            state["m_deviceID"] = "tablet";
            state["internalData"][PlayerDataObj::k_saveNumber] = number;
            players.players[anna]["etag"] = "the tablet's " + std::to_string(number);
        };
        visit();
        // Each change arrives, yet the phone is told 503 every time and tries again.
        faults = {{.method = "PATCH", .status = 503, .isCarriedOut = true, .times = 100'000}};
        game->Win(1000);
        Rest(600);
        // The goods have risen by 1000, but that could be the tablet's win instead of the phone's.
        // In doubt the win is added once more, so that nothing is lost: 1000 + 1000.
        EXPECT_EQ(game->Coins(), before + 2000) << "the tablet may have won the same";
        EXPECT_EQ(CoinsAt(anna), game->Coins());

        game->Win(100);
        Rest(600);
        // The visit has already been allowed for, so this win counts once: 2000 + 100.
        EXPECT_EQ(game->Coins(), before + 2100);
        game->Win(100);
        Play(1);
        // A new start must remember which visit was allowed for, or the next 100 would be doubled
        // as well.
        Open("phone");
        Rest(600);
        EXPECT_EQ(game->Coins(), before + 2200) << "still the same visit";

        visit();
        game->Win(1000);
        Rest(600);
        // The second visit doubles the next win again: 2200 + 2 * 1000 = 4200.
        EXPECT_EQ(game->Coins(), before + 4200) << "a later one is another doubt";
        faults.clear();
    }
}

// Both have won the same and sent it in vain. The phone brings its part when it is opened, and saves nothing.
TEST_F(Evening, TheSameWinsOnBothDevicesCountThoughOneOnlyLooksIn) {
    engine::LogCapture log;
    Open("phone");
    Open("tablet");
    Play(5);
    faults = {{.method = "PATCH", .status = 503, .times = 1000}};
    for (const char* device : {"phone", "tablet"}) {
        Open(device);
        // Won directly and not through PlayLevel, so the expected total does not move and the
        // check below adds both wins itself.
        game->Win(20);
        Save(game->Level() + 1);
    }
    faults.clear();
    // Each device is opened and left alone. The phone sends its 20 first, and the tablet must not
    // take them for its own.
    for (const char* device : {"phone", "tablet"}) {
        Open(device);
        Rest(20);
    }
    EXPECT_EQ(game->Coins(), coins + 40);
}

TEST_F(Evening, ALostPurchaseIsPaidThoughTheOtherDeviceHasWonSomething) {
    engine::LogCapture log;
    Open("phone");
    Open("tablet");
    Play(5);
    // One refusal that is not carried out, so the payment remains on the tablet alone.
    faults = {{"PATCH", 503}};
    game->Pay(300);
    Save(game->Level() + 1);
    Open("phone");
    game->Win(20);
    Play(5);
    Open("tablet");
    Rest(20);
    // The payment of 300 and the win of 20 both count. The coins at the backend have gone up
    // meanwhile, which must not pass for a sign that the payment arrived.
    EXPECT_EQ(game->Coins(), coins - 280);
}

// The game saves while it asks whether another device has done so.
TEST_F(Evening, OnesOwnSaveIsNobodyElsesVisit) {
    engine::LogCapture log;
    Open("phone");
    Play(5);
    const auto net = backend->answer;
    bool isAsked = false;
    backend->answer = [&](const HttpRequestTemplate& request) {
        const bool isForProgress = request.Url.find("/player-state/") != std::string::npos;
        // The first question about the progress is refused, so it has to be asked again, and by
        // then the game's own save has changed the backend's state.
        if (isForProgress && request.Method == "GET" && !std::exchange(isAsked, true))
            return FakeBackend::Reply{.status = 503};
        FakeBackend::Reply reply = net(request);
        // The save is carried out at once but confirmed 2 s later. In between the backend shows a
        // new state that the device has not yet been told is its own.
        if (isForProgress && request.Method == "PUT") reply.seconds = 2;
        return reply;
    };
    faults = {{"PATCH", 503, true}};
    game->Win(1000);
    while (!isAsked) Step();
    // Falls between the first question and its repetition, which is the moment this test is about.
    Save(game->Level());
    Rest(20);
    // 2000 more would mean that the game had taken its own save for a visit of the tablet and
    // repeated the win.
    EXPECT_EQ(game->Coins(), coins + 1000);
    backend->answer = net;
}

TEST_F(Evening, WhoPlaysOnOneDeviceOnlyIsInNoDoubt) {
    engine::LogCapture log;
    Open("phone");
    Play(5);
    // The change is carried out but its answer is lost, so the device must find out by itself that
    // the coins have arrived.
    faults = {{"PATCH", 503, true}};
    game->Win(20);
    Save(game->Level() + 1);
    Open("phone");
    Play(10);
    // The last save is this device's own, so nobody else can have won the coins and they are not
    // added again.
    EXPECT_EQ(game->Coins(), coins + 20);
}

TEST_F(Evening, ATokenEndsDuringFiveRequests) {
    engine::LogCapture log;
    Play(2);
    players.ExpireSessions();
    // Emptied after the two quiet seconds, so the count at the end sees the five calls and their
    // renewals only.
    backend->requests.clear();
    // All five calls are begun before one of them is finished, so they meet the expired session
    // together.
    const auto version = game->inventory->GetRemoteInventoryVersion();
    const auto state = game->root.PlayerStateService->GetRemote();
    const auto links = game->social->GetSocialLinks();
    const auto consents = game->root.ConsentService->GetRemoteConsentList();
    const auto profile = game->root.PlayerProfileService->GetRemoteAsync();
    EXPECT_TRUE(Finish(version));
    EXPECT_FALSE(Finish(state).wasError);
    Finish(links);
    EXPECT_TRUE(game->social->IsSocialNetworkLinked(SocialNetwork::Facebook));
    EXPECT_FALSE(Finish(consents).WasError);
    EXPECT_EQ(Finish(profile).StatusCode, 404) << "she has none";
    EXPECT_LE(
        std::ranges::count_if(backend->requests,
                              [](const auto& sent) { return sent.request.Url.find("/session/") != std::string::npos; }),
        2)
        << "one renewal serves those that wait for it";
}

TEST_F(Evening, AClockThatIsWrongByADayLosesNothing) {
    engine::LogCapture log;
    for (const int hours : {24, -24}) {
        for (const bool isToldTheTime : {true, false}) {
            SCOPED_TRACE(testing::Message() << hours << " hours" << (isToldTheTime ? "" : ", nobody tells the time"));
            // The game's clock is shifted by a day while the machine's own stays right and serves
            // as the measure below.
            engine::Time::FollowGameTimeFrom(std::chrono::system_clock::now() + std::chrono::hours(hours));
            for (const char* device : {"phone", "tablet", "phone"}) {
                Open(device);
                if (isToldTheTime) {
                    // Finishing the initialisation gives the service the chance to correct the
                    // device's clock. In the other case this wait is left out and the game goes on
                    // with what it has.
                    Finish(game->time.CompleteInitialisation());
                    EXPECT_LT(
                        std::abs(TotalSeconds(game->time.UtcNow() - DateTime::From(std::chrono::system_clock::now()))),
                        3600);
                }
                // Checked right after each start: a save that seems to come from tomorrow or
                // yesterday must not win or lose because of its time.
                EXPECT_EQ(game->Level(), level);
                EXPECT_EQ(game->Coins(), coins);
                PlayLevel();
                EXPECT_EQ(LevelAtBackend(), level);
                EXPECT_EQ(CoinsAt(anna), coins);
            }
        }
    }
    EXPECT_EQ(questions, 0);
}

}  // namespace
}  // namespace Velmora
