/*
 * Plays levels through the project's services and checks what winning, losing or leaving does to
 * the player's items, statistics and story progress. The Levels fixture binds the long-lived
 * services into one container and is itself the source of remote settings. Each Visit opens a
 * match scene on top of that container and disposes of it at the end, so what has to outlast a
 * visit is read from the project. Work advances when Wait, Frame or LetRest drive it, which is why
 * checks follow one of them. Settings and progress are put in place before the Visit that depends
 * on them, because its constructor already loads the level.
 */
#include <gmock/gmock.h>

#include "board/rules/swaps.h"
#include "content/content_bindings.h"
#include "content/packs/pack_maker.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/economy_bindings.h"
#include "economy/player/player.h"
#include "engine/base/main_thread.h"
#include "engine/base/signal_bus.h"
#include "engine/input/input.h"
#include "match3/boosts/pre_game_boosts_manager.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"
#include "match3/game/match3_bindings.h"
#include "match3/game/match_level_difficulty_breaker_debugger.h"
#include "match3/game/match_results.h"
#include "match3/levels/level_stats_models.h"
#include "match3/levels/match_three_progress_listener.h"
#include "match3/levels/rewards_loader.h"
#include "match3/settings/boosts_settings_models.h"
#include "played_match.h"
#include "progression/progression_bindings.h"

namespace Velmora::MatchThree {
namespace {

// The game's real services and levels, with a new player.
class Levels : public GameFoldersTest, public IRemoteSettingsSource {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        const engine::Path pack = m_root / "shipped/packs/V1_ALL_ANY_UNI_DATA";
        // A failed assertion leaves SetUp at once; googletest then skips the test body but still
        // calls TearDown, so TearDown has to cope with a project that was not started.
        ASSERT_TRUE(Content::PackMaker("assets/content", pack, pack.filename().string()).Make());
        engine::Folders::Set(m_root / "shipped", m_root / "persistent", m_root / "cache");
        project.Single<SerializationService>();
        project.Single<PlayerStateController>();
        project.Single<GameDataModelProvider>();
        project.Single<EventNotifier>();
        project.Instance(signals);
        // The service gets the fixture as its source and asks UpdateAndGetBlocks for settings. The
        // pointer stays good because project is a member and is destroyed with the fixture.
        project.Single<RemoteSettingsService>(
            [this](engine::Container&) { return std::make_unique<RemoteSettingsService>(this); });
        project.Single<GlobalRemoteSettingsProvider>();
        Content::BindContent(project);
        Content::MountShippedPacks(project);
        BindProgression(project);
        BindEconomy(project);
        BindMatchThree(project);
        // The save is read to the end before Start, so the services start with a player whose data
        // is already there.
        Wait(Player().ReadProgressSaveDataFromExternalSource());
        project.Start();
        auto items = std::make_shared<ItemManager>("");
        // Nobody waits for this reload; the Frame below gives it a turn on the worker pool and on
        // the main thread before the test begins.
        items->ReloadData().Forget();
        project.Get<ItemManagerProvider>().SetItemManager(items);
        Frame();
    }
    // Goes the opposite way to SetUp: the container is disposed of while the test folders still
    // stand, leftover tasks are dropped, and the base class cleans up last.
    void TearDown() override {
        project.Dispose();
        engine::TaskScheduler::DropAll();
        GameFoldersTest::TearDown();
    }
    // Drives a task to its end from the main thread: the workers finish, then what they posted
    // runs here, round after round. Simply blocking would hang on a task that needs posted work,
    // since this thread is the one that runs it. The project is not updated meanwhile, so a task
    // that waits for a frame would keep this loop going forever.
    static void Wait(const engine::Task<>& task) {
        while (!task.IsDone()) {
            engine::WorkerPool::WaitUntilIdle();
            engine::MainThread::RunPosted();
        }
        task.Result();
    }
    // Makes a single round, in contrast to Wait, but updates the project's services as well.
    void Frame() {
        engine::WorkerPool::WaitUntilIdle();
        engine::MainThread::RunPosted();
        project.Update();
    }
    Velmora::Player& Player() { return project.Get<PlayerProvider>().Player(); }
    // An item without an inventory entry counts as -1, which keeps it apart from an amount of 0.
    // Comparisons such as "before + 2" therefore need the entry to exist beforehand: going from no
    // entry to 2 would look like a gain of 3.
    int Have(const std::string& itemID) { return Player().Inventory().TryGetItemQuantity(itemID).value_or(-1); }
    template <class Model>
    Model& Saved() {
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }

    // The operators change the game.
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override { return blocks; }
    // Blocks pile up, and a refresh hands over the whole list, older blocks with the same key
    // included. A message meant to replace an earlier one therefore carries a higher Priority, as
    // the gate tests do with 1 and then 2.
    void Receive(const char* key, const char* payload) {
        blocks.push_back({key, engine::ParseJson(payload, "test")});
        project.Get<RemoteSettingsService>().RefreshSettingsFromContentEngine();
    }

    // Members are destroyed in reverse order, so project goes before the signal bus and the blocks
    // that it was given access to.
    std::vector<RemoteSettingsBlock> blocks;
    engine::SignalBus signals;
    engine::Container project{"test"};
};

// One visit to the match scene.
struct Visit {
    Visit(engine::Container& project, int level) : Visit(project, LevelRequest{.level = level}) {}
    // The request comes first, because Data and LevelFileName are read from the same provider a
    // few lines later. LoadLevel needs the bound and started scene, and the closing LetRest lets
    // the board settle before a test touches it.
    Visit(engine::Container& project, const LevelRequest& request) : scene("match", &project) {
        auto& configuration = project.Get<LevelConfigurationDataProvider>();
        configuration.SetRequest(request);
        scene.Single<PlainViews>().As<Grid::IGridViewControllerFactory>();
        BindMatchGame(scene);
        scene.Start();
        game = &scene.Get<MatchGameController>();
        game->LoadLevel(*configuration.Data(), configuration.LevelFileName(), request.moves);
        game->InputEnabled = true;
        // Both handlers hold this, so a Visit has to stay where it was built and must not be
        // copied or moved.
        game->OnLevelWonEvent.Add(this, [this] { isOver = true; });
        game->OnLevelLostEvent.Add(this, [this](bool) { isOver = true; });
        LetRest();
    }
    // Disposing of the scene is not the same as quitting: tests about leaving a level call OnQuit
    // themselves while the visit is alive.
    ~Visit() { scene.Dispose(); }
    // Twelve rounds are a fixed allowance and not a test for stillness. Longer processes need
    // repeated calls, as the hero mode loop at the end makes. Only the scene is updated here, not
    // the project.
    void LetRest() {
        for (int i = 0; i < 12; ++i) {
            engine::WorkerPool::WaitUntilIdle();
            scene.Update();
        }
    }
    // Any move that the board allows.
    void Move() {
        // The board must offer at least one valid swap, since the first is taken. The target cell
        // and the direction both come from its offset, so they agree with each other.
        const auto moves = Grid::GridRuleUtils::GetValidSwapActions(*game->Resolver(), 1);
        const Grid::GridIndex from = moves[0]->entity->Origin(), to = from + moves[0]->offset;
        const auto direction = game->Resolver()->Layout().GetDirectionFromCoordinateOffset(moves[0]->offset);
        // A refused drag is reported here; otherwise the later checks on hearts would fail without
        // showing why.
        EXPECT_TRUE(
            game->OnDragged({.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction}));
        LetRest();
    }
    void Win() {
        game->ForceLevelWin();
        LetRest();
    }

    engine::Container scene;
    MatchGameController* game = nullptr;
    bool isOver = false;
};

TEST_F(Levels, AWinPaysAndLeadsOn) {
    auto& progress = Saved<MatchThreeLevelsProgressModel>();
    const int stars = Have("Star"), coins = Have("Coin");
    std::vector<std::string> heard;
    project.Get<EventNotifier>().AddListener(this,
                                             [&](const EventNotifierArgs& args) { heard.push_back(args.EventID); });
    {
        Visit visit(project, 1);
        // Loading the level is enough to create its statistics entry. The win has to clear it
        // again, which is checked after the visit.
        EXPECT_EQ(Saved<Match3LevelStatsDataModel>().Map["Standard"].size(), 1u);
        visit.Win();
        visit.game->OnQuit();
    }
    EXPECT_THAT(heard, testing::Contains("OnMatchGameLevelProgressUpdated"));
    EXPECT_THAT(heard, testing::Not(testing::Contains("OnLevelQuit"))) << "the level was won";
    // The listener writes into a local list, so it is taken off once that list has been examined.
    project.Get<EventNotifier>().OnEventFiredEvent.RemoveAll(this);
    EXPECT_EQ(Have("Star"), stars + 1);
    EXPECT_GT(Have("Coin"), coins);
    EXPECT_EQ(progress.CurrentLevelIndex, 2);
    EXPECT_EQ(progress.LevelTracking.NumberFinishedLevels, 1);
    EXPECT_TRUE(Saved<Match3LevelStatsDataModel>().Map["Standard"].empty());

    const int coinsAfterwards = Have("Coin");
    Visit(project, 1).Win();
    EXPECT_EQ(progress.CurrentLevelIndex, 2) << "an earlier level was played again";
    EXPECT_EQ(Have("Star"), stars + 1) << "and pays nothing";
    EXPECT_EQ(Have("Coin"), coinsAfterwards);
    // The player now stands on the last level. Its first win brings the second star of this test
    // and marks the end of content; the index stays at the level count, so the next two rounds
    // replay the same level and must leave the stars at stars + 2.
    progress.CurrentLevelIndex = project.Get<LevelLibrary>().GetLevelCount();
    for (int win = 0; win < 3; ++win) {
        Visit(project, progress.CurrentLevelIndex).Win();
        EXPECT_EQ(Have("Star"), stars + 2) << "the last level pays once, too";
    }
    EXPECT_TRUE(progress.EndOfContentReached);
    EXPECT_EQ(progress.CurrentLevelIndex, project.Get<LevelLibrary>().GetLevelCount());

    // Writes the progress out and reads it back. From here on the models are fetched again through
    // Saved, so the checks do not lean on a reference obtained before the read.
    project.Get<PlayerStateController>().RequestSave("test", true, true, false);
    Wait(Player().ReadProgressSaveDataFromExternalSource());
    EXPECT_TRUE(Saved<MatchThreeLevelsProgressModel>().EndOfContentReached);
    EXPECT_TRUE(Saved<Match3LevelStatsDataModel>().Map["Standard"].empty()) << "the save remembers lost attempts";
}

TEST_F(Levels, OfALeaguePayCoinsEveryTimeButLeaveTheStoryAlone) {
    auto& progress = Saved<MatchThreeLevelsProgressModel>();
    progress.CurrentLevelIndex = 5;
    const int stars = Have("Star");
    // Level 5 is where the story stands, so an ordinary win would pay a star and move on to 6.
    // Level 3 lies behind the player and is played twice, to show that coins come even for a
    // repeat.
    for (const int level : {5, 3, 3}) {
        SCOPED_TRACE(level);
        const int coins = Have("Coin");
        Visit visit(project, {.level = level, .kind = LevelKind::ZuvodoReZozovuRazevirure, .moves = 7});
        EXPECT_EQ(visit.game->StateModel()->MovesRemaining(), 7);
        // Statistics are kept under the kind's own name. A size of 1 in each round also shows that
        // the win before it cleared its entry: with level 5 left over, the visit to level 3 would
        // find 2.
        EXPECT_EQ(Saved<Match3LevelStatsDataModel>().Map["ZuvodoReZozovuRazevirure"].size(), 1u);
        visit.Win();
        EXPECT_GT(Have("Coin"), coins);
    }
    EXPECT_EQ(Have("Star"), stars);
    EXPECT_EQ(progress.CurrentLevelIndex, 5);
    EXPECT_TRUE(Saved<Match3LevelStatsDataModel>().Map["Standard"].empty());
}

// No single move can win it, however long its cascade.
constexpr int k_longLevel = 12;

TEST_F(Levels, LeavingCostsAHeartAfterTheFirstMove) {
    const int hearts = Have("Heart");
    {
        Visit visit(project, k_longLevel);
        visit.game->OnQuit();
    }
    EXPECT_EQ(Have("Heart"), hearts);
    {
        Visit visit(project, k_longLevel);
        visit.Move();
        visit.game->OnQuit();
        // The second OnQuit must change nothing: one heart and one fail are booked for the visit,
        // not two.
        visit.game->OnQuit();
    }
    EXPECT_EQ(Have("Heart"), hearts - 1);
    EXPECT_EQ(Saved<Match3LevelStatsDataModel>().Map["Standard"]["MuddyDeck"].NumberFails, 1);
}

// A loss is booked as soon as the game loses focus after a move and taken back when focus returns.
// The steps below go through the cases in which taking it back must add nothing, because the heart
// is already there, was never taken, or the level has been decided.
TEST_F(Levels, LeavingTheGameCostsAHeartUntilThePlayerComesBack) {
    auto& hearts = project.Get<PlayerLivesController>();
    auto& levels = Saved<Match3LevelStatsDataModel>().Map["Standard"];
    const int full = Have("Heart");
    {
        Visit visit(project, k_longLevel);
        engine::Input::FeedFocus(false);
        EXPECT_EQ(Have("Heart"), full) << "nothing was moved yet";
        engine::Input::FeedFocus(true);
        visit.Move();
        engine::Input::FeedFocus(false);
        EXPECT_EQ(Have("Heart"), full - 1);
        EXPECT_EQ(levels["MuddyDeck"].NumberFails, 1);
        engine::Input::FeedFocus(true);
        EXPECT_EQ(Have("Heart"), full);
        EXPECT_EQ(levels["MuddyDeck"].NumberFails, 0);

        // Losing focus brings the hearts to full - 1 and the award brings them back to full while
        // the player is away. The return must leave it at that and not make it full + 1.
        engine::Input::FeedFocus(false);
        hearts.AwardExtraResources(1);
        engine::Input::FeedFocus(true);
        EXPECT_EQ(Have("Heart"), full) << "it had come back by itself";

        // With no hearts left, losing focus has nothing to take, so coming back must not hand out
        // a heart that was not paid.
        hearts.TryDeductResources(full);
        engine::Input::FeedFocus(false);
        engine::Input::FeedFocus(true);
        EXPECT_EQ(Have("Heart"), 0) << "there was none to take";

        // The win arrives while a loss is booked and has to cancel it. Later changes of focus no
        // longer cost anything, as the level is over.
        hearts.AwardExtraResources(full);
        engine::Input::FeedFocus(false);
        visit.Win();
        EXPECT_EQ(Have("Heart"), full) << "the board played on, and won";
        engine::Input::FeedFocus(true);
        engine::Input::FeedFocus(false);
        EXPECT_EQ(Have("Heart"), full);
        engine::Input::FeedFocus(true);
    }
    Visit visit(project, k_longLevel);
    visit.Move();
    // Here the loss is booked by the lost focus, and OnQuit makes it final: it takes no second
    // heart, and the focus that returns afterwards gives none back.
    engine::Input::FeedFocus(false);
    visit.game->OnQuit();
    engine::Input::FeedFocus(true);
    EXPECT_EQ(Have("Heart"), full - 1) << "the loss is booked once, and for good";
}

TEST_F(Levels, WithoutALimitCanBeLeftInAnyWay) {
    // The override names the level's file and sets no move limit, which leaves the level without
    // one. It has to arrive before the Visit, whose constructor loads the level.
    Receive(MatchThreeDifficultySettingsModel::k_typeAndVersion,
            R"({"Priority": 1, "LevelDifficultyOverrideSettings": [{"levelFilename": "MuddyDeck"}]})");
    const int hearts = Have("Heart");
    Visit visit(project, k_longLevel);
    visit.Move();
    engine::Input::FeedFocus(false);
    EXPECT_EQ(Have("Heart"), hearts);
    engine::Input::FeedFocus(true);
    visit.game->OnQuit();
    EXPECT_EQ(Have("Heart"), hearts);
}

TEST_F(Levels, AWinBringsWhatTheLevelPromises) {
    auto& configuration = project.Get<LevelConfigurationDataProvider>();
    configuration.SetLevelIndex(project.Get<LevelLibrary>().GetLevelCount());
    // Standing on this level makes the win a first one; a replay of an earlier level would pay
    // nothing.
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = configuration.LevelIndex();
    const auto promised = engine::Resources::Record<RewardsLoader>(RewardsLoader::k_rewardsFilePath)
                              ->GetRewardForTag(configuration.Data()->tags.at("rewardTag"));
    ASSERT_FALSE(promised.empty());
    std::map<std::string, int> before;
    for (const ItemInformation& item : promised) before[item.ItemID] = Have(item.ItemID);
    Visit visit(project, configuration.LevelIndex());
    visit.Win();
    // The reference points into the scene's container, so the visit has to live until the loop
    // below is done.
    const auto& rewards = visit.scene.Get<MatchCompleteRewardTracker>().GetPendingRewards();
    EXPECT_EQ(rewards.at("Star"), 1);
    for (const ItemInformation& item : promised) {
        // More than the promise is allowed, since the win may pay the same item for other reasons.
        // The inventory must then match the tracker exactly: with 50 promised and 60 pending, it
        // has to grow by 60.
        EXPECT_GE(rewards.at(item.ItemID), item.Quantity);
        EXPECT_EQ(Have(item.ItemID), before[item.ItemID] + rewards.at(item.ItemID)) << item.ItemID;
    }
}

TEST_F(Levels, ABoostThatUnlocksComesWithSomeToTryOnce) {
    const std::string anchor = ItemBankTypes::k_boostM3InGameRemoveMultiple;
    const auto settings = project.Get<GlobalRemoteSettingsProvider>().GetDataModelCopy<BoostsSettingsModel>();
    // The unlock level is read from the settings, so the test follows them when they change.
    const int level = settings->TryGet(anchor)->UnlockLevel;
    const auto& gifts = project.Get<SilentLevelCompleteRewardData>();
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = level;
    const int before = Have(anchor);
    { Visit(project, level).Win(); }
    EXPECT_EQ(Have(anchor), before + 2);
    // The gift goes straight into the inventory and is also noted here, so that it can be shown
    // later. The second win adds nothing to either and leaves the note in place.
    EXPECT_THAT(gifts.GetRewards(), testing::ElementsAre(ItemInformation{anchor, 2}));
    { Visit(project, level).Win(); }
    EXPECT_EQ(Have(anchor), before + 2) << "the level was won before";
    EXPECT_TRUE(gifts.HasRewards()) << "the player has not seen them yet";
}

TEST_F(Levels, ChosenBoostsAreUsedUpOnce) {
    const std::string rockets = ItemBankTypes::k_boostM3PreGameDoubleRocket;
    const std::string light = ItemBankTypes::k_boostM3PreGameColourBomb;
    auto& boosts = project.Get<PreGameBoostsManager>();
    const auto choose = [&boosts](const std::string& id) { boosts.GetUpdatedItemStateInfo(id).Selected = true; };
    const int before = Have(rockets);

    choose(rockets);
    EXPECT_THAT(boosts.UseSelectedItems(), testing::IsEmpty()) << "a new player may not use them yet";
    // Far enough into the story for both boosts to be allowed. The choice is made anew, as the
    // refused attempt above does not count for this one.
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 15;
    choose(rockets);
    choose(light);
    // The stock is emptied after the choice, so UseSelectedItems has to look at the inventory when
    // it is called and not rely on what was there at selection.
    Player().Inventory().SubtractItemFromInventory(light, Have(light), true);
    EXPECT_THAT(boosts.UseSelectedItems(), testing::ElementsAre(rockets)) << "the other one has gone meanwhile";
    EXPECT_EQ(Have(rockets), before - 1);
    EXPECT_FALSE(boosts.HasSelectedItems());
    // Using a boost takes it at once, but as an advance that can be refunded until
    // OnUsedItemsPlayed settles it. The count goes from before - 1 back to before here; after the
    // second use, which is settled, the same RefundAll leaves it at before - 1.
    project.Get<AdvancePayments>().RefundAll();
    EXPECT_EQ(Have(rockets), before) << "the game was killed before the first move";
    choose(rockets);
    boosts.UseSelectedItems();
    boosts.OnUsedItemsPlayed();
    project.Get<AdvancePayments>().RefundAll();
    EXPECT_EQ(Have(rockets), before - 1);

    // The amount of an unlimited boost is a time in seconds: 600 are granted and the clock is then
    // moved by 601. A boost selected while the time ran is still used, and the ordinary stock,
    // emptied above, stays at 0.
    Player().AddRewards({{ItemBankTypes::k_boostM3PreGameColourBombUnlimited, 600}}, false);
    boosts.SelectUnlimitedItems();
    project.Get<ServerSyncedTimeService>().SetOffset(std::chrono::seconds(601));
    EXPECT_THAT(boosts.UseSelectedItems(), testing::ElementsAre(light)) << "the time ran out while the level began";
    EXPECT_EQ(Have(light), 0);
}

TEST_F(Levels, AWinBeforeAGateThatCanNotBeCheckedCounts) {
    auto& progress = Saved<MatchThreeLevelsProgressModel>();
    int priority = 0;
    // Each message gets the next priority, so the newest gate list wins over those still in
    // blocks. Doubled braces are how fmt writes a literal brace.
    const auto receive = [&, this](int level, const char* gate) {
        Receive(MatchThreeGameSettingsModel::k_typeAndVersion,
                fmt::format(R"({{"Priority": {}, "levelLockGates": [{{"levelNumber": {}, "gateID": "{}"}}]}})",
                            ++priority, level, gate)
                    .c_str());
    };
    Receive(LockingGateSettingsModel::k_typeAndVersion, R"({"Priority": 1, "LockingGates": {
        "Tomorrow": {"Prerequisites": [{"type": "MoonIsFull", "data": {"a": 1}}, {"type": "Always"}]},
        "Broken": {"Prerequisites": [{"type": "DateIsBefore", "data": {"Date": [1]}}]}}})");
    receive(2, "Tomorrow");
    engine::LogCapture log;
    EXPECT_FALSE(project.Get<MatchThreeAvailabilityService>().IsLevelAvailable(2))
        << "the known condition still counts";
    // This gate is not defined anywhere, so level 2 stays closed and winning level 1 ends the
    // content for now.
    receive(2, "Nowhere");
    { Visit(project, 1).Win(); }
    EXPECT_TRUE(progress.EndOfContentReached);
    EXPECT_TRUE(log.Has("Could not find Locking Gate ID Nowhere"));
    // The gate moves to level 9, which frees level 2. The check for new content then advances the
    // player from 1 to 2 without another win, so the earlier one was remembered.
    receive(9, "Nowhere");
    project.Get<MatchThreeAvailabilityService>().CheckForNewMatchThreeContent();
    EXPECT_EQ(progress.CurrentLevelIndex, 2);
}

TEST_F(Levels, AGateHoldsPlayersBackUntilItOpens) {
    using enum MatchThreeAvailabilityService::LevelUnavailableReason;
    auto& availability = project.Get<MatchThreeAvailabilityService>();
    auto& progress = Saved<MatchThreeLevelsProgressModel>();
    const int count = project.Get<LevelLibrary>().GetLevelCount();
    EXPECT_EQ(availability.GetLastLevelAvailable(), count);
    // The gates are deliberately out of order and one is open. The lowest closed gate decides: 4
    // is open, 6 comes before 9, so the last available level is 5.
    Receive(MatchThreeGameSettingsModel::k_typeAndVersion,
            R"({"Priority": 1, "levelLockGates": [{"levelNumber": 4, "gateID": "Lock_Default_Unlocked"},
                {"levelNumber": 9, "gateID": "Lock_Default_Locked"}, {"levelNumber": 6, "gateID": "Lock_Default_Locked"}]})");
    EXPECT_EQ(availability.GetLastLevelAvailable(), 5);
    EXPECT_EQ(availability.WhyUnavailable(5), Available);
    EXPECT_EQ(availability.WhyUnavailable(6), BehindLockingGate);
    EXPECT_EQ(availability.WhyUnavailable(count + 1), OutOfContent);

    // Winning level 5 cannot lead to 6 while the gate is closed, so the index stays and the
    // content counts as finished.
    progress.CurrentLevelIndex = 5;
    { Visit(project, 5).Win(); }
    EXPECT_EQ(progress.CurrentLevelIndex, 5);
    availability.CheckForNewMatchThreeContent();
    EXPECT_TRUE(availability.IsOutOfMatchThreeContent());
    // A newer block without any gates replaces the list, and the pending step from 5 to 6 is made
    // up for by the next check.
    Receive(MatchThreeGameSettingsModel::k_typeAndVersion, R"({"Priority": 2})");
    availability.CheckForNewMatchThreeContent();
    EXPECT_EQ(progress.CurrentLevelIndex, 6);
    EXPECT_FALSE(availability.IsOutOfMatchThreeContent());
    // Levels count from 1 to count, so this index lies one past the end.
    progress.CurrentLevelIndex = count + 1;
    EXPECT_TRUE(availability.IsOutOfMatchThreeContent()) << "the save knows newer levels";
}

TEST_F(Levels, GetEasierForThoseWhoAreStuck) {
    const int last = project.Get<LevelLibrary>().GetLevelCount();
    struct Help {
        int tier, extraMoves;
        bool operator==(const Help&) const = default;
    };
    // Plants a number of fails and opens the level, which decides on help while it loads. The
    // level is selected first because the statistics are stored under its ID. A tier of -1 means
    // no help.
    const auto helpAfter = [&](int level, int fails) {
        project.Get<LevelConfigurationDataProvider>().SetLevelIndex(level);
        const std::string levelID = project.Get<LevelConfigurationDataProvider>().LevelID();
        Saved<Match3LevelStatsDataModel>().Map["Standard"][levelID].NumberFails = fails;
        Visit visit(project, level);
        const auto& help = visit.scene.Get<MatchLevelDifficultyBreakerProvider>();
        EXPECT_EQ(help.WasApplied(), help.TierIndex() >= 0);
        return Help{help.TierIndex(), help.ExtraMoves()};
    };
    EXPECT_EQ(helpAfter(last, 2), (Help{-1, 0}));
    // Tiers are tried from index 0 on. Three fails are too few for tier 0 and reach tier 1; six
    // would satisfy both, and the first match, tier 0, is taken.
    EXPECT_EQ(helpAfter(last, 3), (Help{1, 0}));
    EXPECT_EQ(helpAfter(last, 6), (Help{0, 0})) << "the first tier that fits";
    EXPECT_EQ(helpAfter(1, 6), (Help{-1, 0})) << "the first levels are easy enough";
    EXPECT_EQ(helpAfter(15, 6), (Help{0, 2})) << "no colour helps where none is asked for";
    MatchLevelDifficultyBreakerDebugger::SetDifficultyBreakerDebugEnabled(true);
    // The forced tier ends up at 1, although the player has not failed once.
    MatchLevelDifficultyBreakerDebugger::IncrementForceTierLevel(2);
    EXPECT_EQ(helpAfter(last, 0), (Help{1, 0})) << "a tester wants it";
    // The switch is static and outlives the fixture, so it is turned off for the tests that
    // follow. The check above is an EXPECT, so this line is reached even when it fails.
    MatchLevelDifficultyBreakerDebugger::SetDifficultyBreakerDebugEnabled(false);
}

TEST_F(Levels, UnknownLevelsAreReported) {
    auto& levels = project.Get<LevelConfigurationDataProvider>();
    // Gives the provider a level to keep when the next two requests fail.
    levels.SetLevelIndex(2);
    engine::LogCapture log;
    levels.SetLevelIndex(999);
    levels.SetLevelID("Nowhere");
    EXPECT_TRUE(log.Has("Could not load level configuration data for level with index 999"));
    EXPECT_TRUE(log.Has("Could not load level configuration data for level with ID Nowhere"));
    EXPECT_NE(levels.Data(), nullptr) << "the last level stays";
    // An unknown file name throws, unlike an unknown index or ID, which are logged. The provider
    // must still accept a good ID afterwards.
    EXPECT_THROW(levels.SetLevelFileName("Nowhere"), engine::DataError);
    levels.SetLevelID("ThinIce");
    EXPECT_EQ(levels.LevelFileName(), "ThinIce");
}

// Touches of all kinds at any time, also while the board is at work: every level comes to an end, hero mode included.
TEST_F(Levels, EndUnderAnyHand) {
    for (int level = 1; level <= project.Get<LevelLibrary>().GetLevelCount(); ++level) {
        SCOPED_TRACE(level);
        Visit visit(project, level);
        MatchGameController& game = *visit.game;
        // Every level gets its own fixed seed, so a level that fails can be run again with the
        // same sequence of draws.
        RandomNumberProvider hand(1'000'000 + level);
        const auto pick = [&hand](const auto& list) {
            return list[static_cast<std::size_t>(hand.Next(static_cast<std::int32_t>(list.size())))];
        };
        // The limit turns a level that would go on forever into a failed check, which then prints
        // the state the board was in.
        for (int touch = 0; touch < 20'000 && !visit.isOver; ++touch) {
            const Grid::IGridLayout& layout = game.Resolver()->Layout();
            const Grid::GridIndex index{hand.Next(layout.Width()), hand.Next(layout.Height())};
            const Grid::Direction direction = pick(layout.AdjacencyDirections());
            // At the edge of the board this cell can lie outside it; such drags are passed on as
            // well.
            const Grid::GridIndex to = index + layout.GetCoordinateOffsetFromDirection(direction);
            // Of the twenty values, three stand for a tap, a double tap and a boost; the other
            // seventeen are drags.
            const int kind = hand.Next(20);
            if (kind == 0) game.OnTapped({.gridIndex = index});
            else if (kind == 1) game.OnDoubleTapped({.gridIndex = index});
            else if (kind == 2)
                game.OnBoostSelected(pick(
                    std::vector<std::string>{"", InGameBoostActions::k_removeOne, InGameBoostActions::k_freeSwap}));
            else game.OnDragged({.StartIndex = index, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
            // About one touch in three waits for the workers. After the others, the next touch may
            // meet a board that is still busy.
            if (hand.Next(3) == 0) engine::WorkerPool::WaitUntilIdle();
            visit.scene.Update();
        }
        EXPECT_TRUE(visit.isOver) << game.Resolver()->GetCurrentGameStateID();
        // Without coins there is no hero mode to play, so the level is done.
        if (game.HeroModeCoins() == 0) continue;
        bool hasEnded = false;
        game.RequestHeroMode([&] { hasEnded = true; });
        // Allows up to 1000 times twelve updates before hero mode counts as stuck.
        for (int i = 0; i < 1000 && !hasEnded; ++i) visit.LetRest();
        EXPECT_TRUE(hasEnded);
    }
}

}  // namespace
}  // namespace Velmora::MatchThree
