/*
 * Plays whole games against files on disk and a clock set by hand, to check what a player owns
 * after spending, waiting, rewards and restarts. Game starts the container and normally loads the
 * inventory; the services taken from it share that inventory and the saved models. Frame moves
 * time on and lets the controllers notice it, which is why a bare frame often follows a change of
 * the clock. Kill and StartAgain work as a pair: one copies the folder while a game still runs,
 * the other puts the copy back once that game has closed.
 */
#include <any>

#include <gmock/gmock.h>

#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/files/storage_messages.h"
#include "core/persistence/player_state/player_state_data_store.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/utils/startup_work.h"
#include "economy/player/advance_payments.h"
#include "economy/player/player_models.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/rewards/daily_reward_system.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/rewards/onboarding_controller.h"
#include "economy/started_game.h"
#include "economy/unlockables/unlockable_service.h"
#include "events/event_progress_models.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Mode = CumulativeResourceController::ResourceMode;

constexpr const char* k_bomb = "BoostM3PreGameColourBombUnlimited";

struct AdRewards : IAdRewardReceiver {
    std::vector<ItemInformation> items;
    void AddAdReward(const ItemInformation& item) override { items.push_back(item); }
};

struct Game : StartedGame {
    explicit Game(bool loadsInventory = true) {
        // The receiver is registered before Start, so that services built during the start can
        // already find it.
        container.Instance(adRewards).As<IAdRewardReceiver>();
        Start();
        // Passing false leaves the goods unloaded, for tests that look at that state or run the
        // InventoryInit step themselves.
        if (loadsInventory) LoadInventory();
    }
    AdRewards adRewards;
};

class PlayerGoods : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        engine::Time::Reset();
        SetClock(0);
    }
    // Days from some day.
    static void SetClock(double days) {
        // Fractions and negative numbers work: 0.125 is three hours later, -10 is ten days
        // earlier. The result is cut to whole seconds.
        const auto start = std::chrono::sys_days(std::chrono::year(2030) / 5 / 1) +
                           std::chrono::seconds(static_cast<int>(days * 86400));
        engine::Time::FollowGameTimeFrom(start);
    }
    // What lies on the disk at this moment, without the orderly end, is what the next start finds.
    void Kill() {
        // Writes already handed to the workers are finished first, so the copy does not catch them
        // halfway. Changes that were not handed over are missing from it, as after a real kill.
        engine::WorkerPool::WaitUntilIdle();
        std::filesystem::copy(m_root / "persistent", m_root / "killed", std::filesystem::copy_options::recursive);
    }
    // To be called after the killed game has been destroyed, because its orderly end may still
    // write to the persistent folder, which is thrown away here. The rename also frees the name
    // for the next Kill.
    void StartAgain() {
        std::filesystem::remove_all(m_root / "persistent");
        std::filesystem::rename(m_root / "killed", m_root / "persistent");
    }
};

TEST_F(PlayerGoods, LivesComeBackWithTimeAlsoWhileTheGameIsClosed) {
    {
        Game game;
        auto& lives = game.container.Get<PlayerLivesController>();
        EXPECT_EQ(lives.GetResourcesState(), Mode::AtSoftMax);
        // Three hours with all hearts must not be credited later: the wait for the next heart
        // begins with the spending.
        game.Frame(3 * 3600);
        EXPECT_TRUE(lives.TryDeductResources(3));
        // Only 2 hearts are left, and a deduction that cannot be met in full takes nothing.
        EXPECT_FALSE(lives.TryDeductResources(3));
        game.Frame(1799);
        EXPECT_EQ(game.Have("Heart"), 2);
        game.Frame(1);
        EXPECT_EQ(game.Have("Heart"), 3);
        EXPECT_NEAR(TotalSeconds(lives.GetTimeOfNextResourceAward() - DateTime::UtcNow()), 1800, 1);
        // Together with the 1800 seconds before, 3000 have passed since the spending when the game
        // closes.
        game.Frame(1200);
    }
    // The spending came at three hours, which is 0.125 days. After 75 minutes two full half hours
    // have passed, so 2 hearts have become 4. The 15 minutes left over count on, and 15 more bring
    // the fifth.
    SetClock(0.125 + 75.0 / (24 * 60));  // 75 minutes after the spending
    Game game;
    game.Frame(1);
    EXPECT_EQ(game.Have("Heart"), 4);
    game.Frame(15 * 60);
    EXPECT_EQ(game.Have("Heart"), 5);
    game.Frame(2 * 86400);
    EXPECT_EQ(game.Have("Heart"), 5);
}

// As when somebody goes on with the progress of another device.
TEST_F(PlayerGoods, HeartsComeBackInGoodsThatArriveFromElsewhere) {
    Game game(false);
    Game::Wait(game.container.Get<StartupWork>().Run("InventoryInit"));
    game.Frame();
    auto& lives = game.container.Get<PlayerLivesController>();
    EXPECT_EQ(lives.GetResourcesState(), Mode::AtSoftMax);
    std::vector<int> shown, changes;
    PlayerInventory& inventory = game.player().Inventory();
    inventory.RegisterInventoryViewCallback("Heart", &game,
                                            [&](const ItemInformation& item) { shown.push_back(item.Quantity); });
    inventory.OnItemQuantityChangedEvent.Add(&game, [&](const std::string&, int change) { changes.push_back(change); });
    ItemManager& items = *game.container.Get<ItemManagerProvider>().ItemManager();
    // This is a copy. The manager's own hearts stay untouched until SetInventoryState replaces the
    // whole state.
    InventoryState theirs = *items.GetInventoryState();
    theirs.Find("Heart")->SetQuantity(0);
    items.SetInventoryState(theirs);
    // Counters on the screen have to show the new amount, while the change event is left for goods
    // won or spent here.
    EXPECT_THAT(shown, ElementsAre(0));
    EXPECT_THAT(changes, IsEmpty()) << "nobody has lost them here";
    game.Frame();
    EXPECT_EQ(lives.GetResourcesState(), Mode::Empty);
    // The replaced goods bring no waiting time of their own, so the wait for the first heart is
    // started at this moment.
    lives.RestartWaiting();
    game.Frame(1801);
    EXPECT_EQ(game.Have("Heart"), 1);
}

TEST_F(PlayerGoods, ClocksSetForthAndBackTakeNothing) {
    Game game;
    auto& lives = game.container.Get<PlayerLivesController>();
    lives.TryDeductResources(5);
    EXPECT_EQ(lives.GetResourcesState(), Mode::Empty);
    SetClock(10);
    game.Frame();
    EXPECT_EQ(game.Have("Heart"), 5);
    lives.TryDeductResources(5);
    // The last check now lies ten days ahead. The empty frame lets the controller notice this and
    // start the wait again; from then on 1801 seconds bring one heart.
    SetClock(0);
    game.Frame();
    game.Frame(1801);
    EXPECT_EQ(game.Have("Heart"), 1);
    // The smallest 64-bit value is the worst time a save could hold, as subtracting it from a
    // present time would overflow. One frame has to put it right, and the next half hour counts
    // normally.
    game.container.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<PlayerLivesStatusModel>()
        .TimeOfLastRegenerationCheck = std::numeric_limits<std::int64_t>::min();
    game.Frame();
    game.Frame(1801);
    EXPECT_EQ(game.Have("Heart"), 2);

    lives.TriggerUnlimitedResources();
    EXPECT_TRUE(lives.IsInfinite());
    // Seen from thirty days earlier, the end of the unlimited period lies more than a month ahead.
    // It still has to be over after about an hour.
    SetClock(-30);
    game.Frame();
    game.Frame(3601);
    EXPECT_EQ(lives.GetResourcesState(), Mode::AtSoftMax);
}

TEST_F(PlayerGoods, TwoHoursWithoutLosingHeartsAreTwoHours) {
    Game game;
    auto& lives = game.container.Get<PlayerLivesController>();
    lives.AddUnlimitedPeriods(1);
    // The second period is appended to the first instead of starting now. Ten seconds before the
    // end of both it is still running, and ten seconds after it is over.
    lives.AddUnlimitedPeriods(1);
    game.Frame();
    game.Frame(2 * lives.SecondsOfAnUnlimitedPeriod() - 10);
    EXPECT_TRUE(lives.IsInfinite());
    game.Frame(20);
    EXPECT_FALSE(lives.IsInfinite());
}

TEST_F(PlayerGoods, NothingComesTwiceWhenTheGameIsKilled) {
    {
        Game game;
        game.Frame(3 * 3600);
        game.container.Get<PlayerLivesController>().TryDeductResources(4);
        Kill();
    }
    StartAgain();
    {
        Game game;
        game.Frame();
        EXPECT_EQ(game.Have("Heart"), 1) << "three hours with all hearts are no waiting";
        // 4000 seconds hold two half hours, so 1 heart becomes 3, with 400 seconds left over.
        game.Frame(4000);
        EXPECT_EQ(game.Have("Heart"), 3);
        game.container.Get<EnergyController>().TryDeductResources(50);
        // Energy comes back every 10 seconds, so 37 seconds turn 50 into 53. The last second is
        // split into short frames, which gives the saving some more turns before the kill.
        for (int i = 0; i < 36; ++i) game.Frame(1);
        for (int i = 0; i < 10; ++i) game.Frame(0.1);
        EXPECT_EQ(game.Have("Energy"), 53);
        Kill();
    }
    StartAgain();
    Game game;
    game.Frame();
    // The time up to which hearts and energy were counted must reach the disk together with the
    // amounts. An older time beside newer amounts would grant the same units twice.
    EXPECT_EQ(game.Have("Heart"), 3);
    EXPECT_EQ(game.Have("Energy"), 53);
}

TEST_F(PlayerGoods, WhatWasPaidForAndNeverCameIsGivenBackByTheNextStart) {
    for (const bool hasCome : {false, true}) {
        int coins = 0;
        {
            Game game;
            auto& payments = game.container.Get<AdvancePayments>();
            coins = game.Have("Coin");
            // One coin more than there is: the payment is refused and nothing is noted for a
            // refund.
            EXPECT_FALSE(payments.TryPay("Moves", {{"Coin", coins + 1}}));
            EXPECT_TRUE(payments.TryPay("Moves", {{"Coin", 90}}));
            EXPECT_TRUE(payments.TryPay("Scene", {{"Energy", 20}}));
            // Redeeming closes one payment by its name. Scene has been delivered in both rounds,
            // Moves only in the second.
            payments.Redeem("Scene");
            if (hasCome) payments.Redeem("Moves");
            for (int i = 0; i < 10; ++i) game.Frame(0.1);
            Kill();
        }
        StartAgain();
        Game game;
        // The second call must find nothing left to give back, or the 90 coins would come twice.
        for (int i = 0; i < 2; ++i) game.container.Get<AdvancePayments>().RefundAll();
        EXPECT_EQ(game.Have("Coin"), hasCome ? coins - 90 : coins);
        // The 20 for Scene were redeemed and must not return. The exact amount is left open,
        // because energy also grows by itself.
        EXPECT_LT(game.Have("Energy"), 100);
    }
}

TEST_F(PlayerGoods, ResourcesAboveTheSoftMaximumOnlyFall) {
    Game game(false);
    auto& energy = game.container.Get<EnergyController>();
    game.Frame();
    EXPECT_EQ(energy.GetResourcesState(), Mode::Empty);
    // Before the inventory is loaded nothing can be awarded, and the state reads as empty, not as
    // full.
    EXPECT_FALSE(energy.TryAwardResources(1));
    game.LoadInventory();
    EXPECT_EQ(energy.GetResourcesState(), Mode::AtSoftMax);
    EXPECT_FALSE(energy.TryAwardResources(1));
    // Ordinary awards stop at the soft maximum of 100; extra ones may pass it. Above it time adds
    // nothing and takes nothing away, so 150 are still there after an hour.
    energy.AwardExtraResources(50);
    EXPECT_EQ(energy.GetResourcesState(), Mode::AboveSoftMax);
    game.Frame(3600);
    EXPECT_EQ(game.Have("Energy"), 150);
    energy.TryDeductResources(60);
    // 150 - 60 leaves 90, so 10 are missing. The first comes at the next award and the other nine
    // follow 10 seconds apart, 90 seconds in all.
    EXPECT_EQ(energy.TryGetTimeOfResourcesRefill(), energy.GetTimeOfNextResourceAward() + std::chrono::seconds(90));
    // While suppressed, neither an hour of waiting nor an explicit refill changes the amount.
    energy.EnableFunctionalitySuppression(true);
    energy.RefillResources();
    game.Frame(3600);
    EXPECT_EQ(game.Have("Energy"), 90);
    energy.EnableFunctionalitySuppression(false);
    energy.RefillResources();
    EXPECT_EQ(game.Have("Energy"), 100);
}

TEST_F(PlayerGoods, RewardsReachWhoeverGrantsThem) {
    Game game;
    engine::Files::Write(m_root / "packs/P/Data/lib.json", R"({"Unlockables": {"World.*": {}, "Trophy": {}}})");
    engine::Files::Write(m_root / "packs/P/Info.json",
                         R"({"Name": "P", "VirtualMap": {"VirtualSubFolders": {"DATA": {"VirtualResources":
        {"UnlockableLibrary.json": {"Name": "UnlockableLibrary.json", "FileSystemPath": "lib.json", "Pack": "P"}}}}}})");
    // Fetched only so that it is built before a pack is added.
    game.container.Get<Content::ContentAbstractionSystem>();
    game.container.Get<Content::ContentPackManager>().AddPackWithPath(m_root / "packs/P");
    // The library comes from the pack, so it can be read only after the pack was added.
    game.container.Get<UnlockableDataManager>().Initialize();
    std::vector<int> counter;
    game.player().Inventory().RegisterInventoryViewCallback(
        "Coin", this, [&](const ItemInformation& item) { counter.push_back(item.Quantity); });

    engine::LogCapture log;
    // Each reward goes another way: the inventory takes Coin and the boost, the unlockables take
    // World.Tree through the pattern World.*, and the ad receiver takes the extra move. Nobody
    // takes Vault, so it is logged and missing from the result, which otherwise keeps the given
    // order.
    const std::vector<ItemInformation> rewards{
        {"Coin", 50}, {"Vault", 10}, {"World.Tree", 1}, {"RewardableExtraMove", 1}, {"BoostM3InGameFreeSwap", 2}};
    EXPECT_THAT(game.player().AddRewards(rewards, false), ElementsAre(rewards[0], rewards[2], rewards[3], rewards[4]));
    EXPECT_TRUE(log.Has("Reward 10 Vault not handled"));
    EXPECT_EQ(game.Have("Coin"), 550);
    EXPECT_EQ(game.Have("BoostM3InGameFreeSwap"), 4);
    EXPECT_THAT(game.adRewards.items, ElementsAre(ItemInformation{"RewardableExtraMove", 1}));
    EXPECT_TRUE(game.container.Get<UnlockableService>().IsOwned("World.Tree"));

    // Counters wait for the coins that fly to them.
    EXPECT_THAT(counter, IsEmpty());
    EXPECT_EQ(game.player().Inventory().TryGetItemViewValue("Coin"), 500);
    // The views stand at 500 and the inventory at 550. Twenty coins that have landed show 520, and
    // the sync jumps to the true amount.
    game.player().Inventory().AddItemToInventoryViews("Coin", 20);
    game.player().Inventory().SyncAllViewsWithInventory();
    EXPECT_THAT(counter, ElementsAre(520, 550));
    // What is paid shows at once, and later coins are counted from there.
    game.player().Inventory().SubtractItemFromInventory("Coin", 30, true);
    // With false the views are not told, so they stay at 520 after the payment until
    // AddItemToInventoryViews counts the 30 coins in.
    game.player().Inventory().AddItemToInventory("Coin", 30, false);
    game.player().Inventory().AddItemToInventoryViews("Coin", 30);
    EXPECT_THAT(counter, ElementsAre(520, 550, 520, 550));

    // Bought once and restored later: what may have been used up does not come again.
    EXPECT_THAT(game.player().AddRewards({{"Coin", 100}, {"World.Rock", 1}}, true),
                ElementsAre(ItemInformation{"World.Rock", 1}));
    EXPECT_EQ(game.Have("Coin"), 550);

    // A listener that fails must not make the reward come again by another way.
    game.player().Inventory().OnItemQuantityChangedEvent.Add(
        this, [](const std::string&, int) { throw std::runtime_error("broken view"); });
    // The coin is already in the inventory when the listener throws, so the reward has to be
    // reported as granted.
    EXPECT_THAT(game.player().AddRewards({{"Coin", 1}}, false), testing::SizeIs(1));
    EXPECT_EQ(game.Have("Coin"), 551);
}

// Takes the items whose id starts with "Letter" and notes them. The list is static because the
// handler is registered by its type and the test holds no instance to ask.
struct Letters final : IRewardHandlingStrategy {
    static inline std::vector<ItemInformation> delivered;
    bool CanHandleID(const std::string& itemId) const override { return itemId.starts_with("Letter"); }
    bool Handle(const ItemInformation& item, bool) override {
        delivered.push_back(item);
        return true;
    }
};

TEST_F(PlayerGoods, NewKindsOfRewardsGoToTheInventoryOrToWhoeverAsksForThem) {
    engine::Files::Write(m_root / "own/Inventory/catalog.data.json",
                         R"({"DefinitionList": [{"ID": "Heart"}, {"ID": "Energy"}, {"ID": "Lantern"}, {"ID": "Letters"},
                                                {"ID": "Trophy"}]})");
    engine::Resources::AddRoot(m_root / "own");
    Game game;
    // Letters is in the catalog as well, yet the added strategy goes first and the inventory keeps
    // 0 of it. Lantern needs no strategy: being in the catalog is enough.
    game.container.Get<GeneralRewardHandler>().Add<Letters>();
    engine::LogCapture log;
    const std::vector<ItemInformation> rewards{{"Lantern", 2}, {"Letters", 3}, {"Trophy", 1}, {"Moon", 1}};
    EXPECT_THAT(game.player().AddRewards(rewards, false), ElementsAre(rewards[0], rewards[1]));
    EXPECT_EQ(game.Have("Lantern"), 2);
    EXPECT_THAT(Letters::delivered, ElementsAre(rewards[1]));
    EXPECT_EQ(game.Have("Letters"), 0);
    EXPECT_TRUE(log.Has("Reward 1 Trophy not handled")) << "the league counts its own";
    EXPECT_TRUE(log.Has("Reward 1 Moon not handled"));
}

// Reports the bomb as paused as long as isLocked is set. Set also announces the change; writing
// isLocked directly does not, and the test below uses both ways.
struct Lock : IUnlimitedItemStateProvider {
    bool isLocked = false;
    bool CanProcessUnlimitedItemID(const std::string& itemId) const override { return itemId == k_bomb; }
    bool IsUnlimitedItemPaused(const std::string&) const override { return isLocked; }
    void Set(bool locked) {
        isLocked = locked;
        OnUnlimitedItemPauseStatusUpdated(k_bomb, locked);
    }
};

TEST_F(PlayerGoods, UnlimitedPeriodsStackAndWaitWhileLocked) {
    Game game;
    Lock lock;
    game.container.Get<UnlimitedInventoryPauseTracker>().RegisterStateProvider(lock);
    auto& processor = game.container.Get<UnlimitedInventoryItemsProcessor>();
    const auto left = [&] {
        return TotalSeconds(processor.GetDateFromSecondsWithOffset(game.Have(k_bomb)) - DateTime::UtcNow());
    };

    // A period given while another runs is appended to it: 3600 + 1800 is 5400. Once the old one
    // has ended, as after the day below, a new one counts from now.
    game.player().AddRewards({{k_bomb, 3600}}, false);
    game.player().AddRewards({{k_bomb, 1800}}, false);
    EXPECT_NEAR(left(), 5400, 1);
    game.Frame(86400);
    game.player().AddRewards({{k_bomb, 3600}}, false);
    EXPECT_NEAR(left(), 3600, 1);

    // The 3600 seconds that were left turn into a pending duration, and the next 600 join it. The
    // locked day uses up none of these 4200, and unlocking starts them from that moment.
    lock.Set(true);
    EXPECT_NEAR(left(), 0, 1);
    game.player().AddRewards({{k_bomb, 600}}, false);
    game.Frame(86400);
    EXPECT_TRUE(processor.IsPausedWithPendingUnlimitedDuration(k_bomb));
    EXPECT_EQ(processor.GetPendingUnlimitedDuration(k_bomb), std::chrono::seconds(4200));
    lock.Set(false);
    EXPECT_NEAR(left(), 4200, 1);
    EXPECT_FALSE(processor.IsPausedWithPendingUnlimitedDuration(k_bomb));

    lock.Set(true);
    // The lock opens without the event. The next frame has to find out by asking the provider;
    // that frame lasts a second, hence the wider tolerance.
    lock.isLocked = false;
    game.Frame(1);
    EXPECT_NEAR(left(), 4200, 2) << "a gate has opened, and nobody told";
}

TEST_F(PlayerGoods, AClockSetBackAddsNothingToAnUnlimitedPeriod) {
    const auto left = [](Game& game) {
        return TotalSeconds(OffsetDateTimeConverter::ConvertSecondsToDateTime(game.Have(k_bomb)) - DateTime::UtcNow());
    };
    {
        Game game;
        game.Frame();
        game.player().AddRewards({{k_bomb, 3600}}, false);
        game.Frame(600);
        EXPECT_NEAR(left(game), 3000, 1);
        // The end is kept as a date, so ten days back would turn 50 minutes into more than ten
        // days. A frame has to move the end back by the same distance.
        SetClock(-10);
        game.Frame();
        EXPECT_NEAR(left(game), 3000, 1);
        // 3000 + 600 - 61 leaves 3539 seconds.
        game.player().AddRewards({{k_bomb, 600}}, false);
        game.Frame(61);
        game.Frame();
        EXPECT_NEAR(left(game), 3539, 2);
    }
    SetClock(-20);
    Game game;
    game.Frame();
    EXPECT_NEAR(left(game), 3539, 62) << "also while the game was closed";
    // Longer than the remaining time even with the full tolerance above, so the period has ended
    // for certain before the clock goes back again.
    game.Frame(3700);
    SetClock(-30);
    game.Frame();
    EXPECT_LE(left(game), 0) << "what has run out stays so";
}

TEST_F(PlayerGoods, SpendingAndBoostsAreWrittenDown) {
    Game game;
    auto& models = game.container.Get<GameDataModelProvider>();
    auto& log = models.GetOrRegisterForCurrentPlayer<PlayerBehaviourDataModel>();
    game.player().Inventory().SubtractItemFromInventory("Coin", 250, true);
    game.player().Inventory().AddItemToInventory("Coin", 5, true);
    game.container.Get<EventNotifier>().NotifyListeners({"onBoostUsed", {{"BoostID", std::string("Hammer")}}});
    game.Frame();
    // The spending and the boost make two entries; the 5 coins gained are not written down.
    ASSERT_EQ(log.m_transactions.size(), 2u);
    EXPECT_EQ(log.GetTransactionsByType("OnCoinsSpent").front().second.Data, "250");
    EXPECT_EQ(log.GetTransactionsByType("OnBoostUsed").front().second.Data, "Hammer");
}

TEST_F(PlayerGoods, AnExchangeHappensAsAWholeOrNotAtAll) {
    Game game;
    PlayerInventory& inventory = game.player().Inventory();
    std::vector<std::string> changes;
    inventory.OnItemQuantityChangedEvent.Add(
        this, [&](const std::string& item, int change) { changes.push_back(fmt::format("{} {}", item, change)); });
    {
        engine::LogCapture log;
        EXPECT_FALSE(inventory.TryExchange({{"Coin", 501}}, {{"Heart", 1}})) << "too dear";
        // Both entries name the same item, so their sum of 600 has to be compared with the 500
        // coins, not each 300 alone.
        EXPECT_FALSE(inventory.TryExchange({{"Coin", 300}, {"Coin", 300}}, {{"Heart", 1}})) << "too dear in sum";
        EXPECT_FALSE(inventory.TryExchange({{"Coin", 10}}, {{"Heart", 1}, {"Anchor of tomorrow", 1}})) << "unknown";
        EXPECT_FALSE(inventory.TryExchange({{"Coin", -10}}, {})) << "a price that pays";
        EXPECT_FALSE(inventory.TryExchange({}, {{"Coin", -10}})) << "goods that cost";
    }
    EXPECT_THAT(changes, IsEmpty());
    // The two entries for Heart are joined into +3 and announced once, which leaves three events:
    // coins, hearts and the bomb. The 3600 for the bomb are a duration, and the inventory stores
    // the date at which it ends.
    EXPECT_TRUE(inventory.TryExchange({{"Coin", 500}}, {{"Heart", 2}, {k_bomb, 3600}, {"Heart", 1}}));
    EXPECT_EQ(game.Have("Coin"), 0);
    EXPECT_EQ(game.Have("Heart"), 8);
    EXPECT_EQ(changes.size(), 3u);
    const auto end = OffsetDateTimeConverter::ConvertSecondsToDateTime(game.Have(k_bomb));
    EXPECT_NEAR(TotalSeconds(end - DateTime::UtcNow()), 3600, 1);
}

TEST_F(PlayerGoods, OnlyWhatWasGrantedCountsAsAReward) {
    Game game;
    engine::LogCapture log;
    const auto granted =
        game.player().AddRewards({{"Coin", 5}, {"BoostM3PreGameOfTomorrow", 1}, {"BoostM3InGameFreeSwap", 1}}, false);
    EXPECT_THAT(granted, ElementsAre(ItemInformation{"Coin", 5}, ItemInformation{"BoostM3InGameFreeSwap", 1}));
}

TEST_F(PlayerGoods, ASaveUnderAnotherIdIsAdopted) {
    {
        DataStoreManager stores;
        // The model lies in a string of JSON inside JSON, so its quotes are escaped twice over.
        stores.RegisterDeviceStorage<PlayerStateDataStore>().SetPlayerState(
            {true,
             R"({"m_version": 1, "m_data": "{\"SerializedProgressModels\": {\"Velmora.MatchThreeLevelsProgressModel\": {\"CurrentLevelIndex\": 5}}}"})",
             "", 0});
        ASSERT_TRUE(stores.Commit<PlayerStateDataStore>());
    }
    // The first game finds the old save with level 5. Each raises the level by one and saves, so 6
    // and 7 show that later starts read the new save and do not adopt the old one again.
    for (const int level : {5, 6, 7}) {
        Game game;
        auto* progress =
            game.container.Get<GameDataModelProvider>().TryGetForCurrentPlayer<MatchThreeLevelsProgressModel>();
        ASSERT_NE(progress, nullptr);
        EXPECT_EQ(progress->CurrentLevelIndex, level);
        ++progress->CurrentLevelIndex;
        game.player().RequestWriteProgressSaveDataToExternal("test", true, true, false);
    }
}

// What the player is asked and told while the game starts.
struct Messages : IStorageMessages {
    engine::Task<Answer> Ask(File file, engine::FileState) override {
        heard += file == File::Goods ? "goods? " : "progress? ";
        co_return Answer::BeginAnew;
    }
    engine::Task<> Tell(std::string, std::string text) override {
        heard += text;
        co_return;
    }
    std::string heard;
};

TEST_F(PlayerGoods, ThatAreNotWhatThePlayerRemembersAreExplained) {
    constexpr const char* k_save = "Datastores/Velmora.GameManager.PlayerState.PlayerStateDataStore.ds";
    // The amounts follow from two saves: 500 + 5 is 505 in the copy of before, and 2 more make 507
    // in the newest file. One damaged file therefore gives 505, two damaged files or a deleted
    // folder 500. Damage to the progress alone leaves the goods at 507, and the message tells
    // which side is older.
    const struct {
        const char* heard;
        std::vector<const char*> damaged, deleted;
        int coins;
    } cases[] = {
        {"", {}, {}, 507},
        {"I[GOODS_OLDER]", {"Player1/inventory.data"}, {}, 505},
        {"goods? ", {"Player1/inventory.data", "Player1/inventory.data.previous"}, {}, 500},
        {"I[GOODS_LOST]", {}, {"Player1"}, 500},
        {"I[GOODS_KEPT]", {}, {"Datastores"}, 507},
        {"I[SAVE_OLDER]", {k_save}, {}, 507},
        {"I[SAVE_AND_GOODS_OLDER]", {k_save, "Player1/inventory.data"}, {}, 505},
    };
    const auto start = [](Game& game) { Game::Wait(game.container.Get<StartupWork>().Run("InventoryInit")); };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.heard);
        std::filesystem::remove_all(m_root / "persistent");
        {
            Game game(false);
            start(game);
            game.player().Inventory().AddItemToInventory("Coin", 5, false);
            game.player().RequestWriteProgressSaveDataToExternal("test", true, true, false);
            // The first save has to be complete before the next change, so that the second one
            // leaves a copy of before with 505 coins.
            engine::WorkerPool::WaitUntilIdle();
            game.player().Inventory().AddItemToInventory("Coin", 2, false);
            game.player().RequestWriteProgressSaveDataToExternal("test", true, true, false);
        }
        // The game above has closed by now, so nothing it writes at its end can cover the damage.
        for (const char* file : each.damaged) engine::Files::Write(Persistent(file), "half a fi");
        for (const char* file : each.deleted) std::filesystem::remove_all(Persistent(file));
        const engine::LogCapture log;
        Messages messages;
        Game game(false);
        // Registered before the start, because the questions are asked while the inventory loads.
        // Declared before the game, it also outlives it.
        game.container.Instance(messages).As<IStorageMessages>();
        start(game);
        EXPECT_EQ(messages.heard, each.heard);
        EXPECT_EQ(game.Have("Coin"), each.coins);
    }
}

TEST_F(PlayerGoods, TheFirstRewardComesOnce) {
    struct : ISceneRemoteSettingsDataProvider {
        GameSettingsDataModelProvider models;
        const GameSettingsDataModelProvider& Settings() const override { return models; }
    } settings;
    auto model = std::make_unique<OnboardingSettingsModel>();
    model->onboardingRewards = {{"Coin", 1}, {"BoostM3InGameRemoveOne", 30}};
    settings.models.RegisterProgressModel(std::move(model));

    Game game;
    const int coins = game.Have("Coin");
    OnboardingController onboarding(game.container.Get<GameDataModelProvider>(), game.container.Get<PlayerProvider>(),
                                    settings);
    // The configured amounts act as a minimum: one coin asks for nothing when there are hundreds,
    // while the boost is brought up to at least 30.
    onboarding.CheckForInitialPlayAndApplyReward();
    const int boosts = game.Have("BoostM3InGameRemoveOne");
    EXPECT_GE(boosts, 30);
    EXPECT_EQ(game.Have("Coin"), coins) << "there were enough";
    game.player().Inventory().SubtractItemFromInventory("BoostM3InGameRemoveOne", 30, false);
    // The boosts have just been spent, but the first play is over and must not fill them up again.
    onboarding.CheckForInitialPlayAndApplyReward();
    EXPECT_EQ(game.Have("BoostM3InGameRemoveOne"), boosts - 30);
}

TEST_F(PlayerGoods, TheGiftOfTheDayComesOnceAlsoWhenTheGameIsKilled) {
    std::optional<ItemInformation> offered, promised;
    int having = 0;
    {
        Game game;
        auto& gifts = game.container.Get<DailyRewardSystem>();
        offered = gifts.PeekReward();
        promised = gifts.PeekNextReward();
        ASSERT_TRUE(offered);
        // Worked out before taking, so that it can be compared with what the next start finds.
        having = game.Have(offered->ItemID) + offered->Quantity;
        EXPECT_EQ(gifts.TryTakeReward(), offered);
        EXPECT_FALSE(gifts.TryTakeReward());
        // No frame has passed since the gift was taken. Both the goods and the note that it was
        // taken must have been written by the taking itself; with only one of them the gift would
        // be lost or come again.
        Kill();
    }
    StartAgain();
    Game game;
    EXPECT_EQ(game.Have(offered->ItemID), having);
    auto& gifts = game.container.Get<DailyRewardSystem>();
    EXPECT_FALSE(gifts.IsDailyRewardActive());
    EXPECT_FALSE(gifts.TryTakeReward());
    EXPECT_EQ(gifts.PeekNextReward(), promised);
    // From a start at midnight, a day and a half ends within the next day, without skipping one,
    // so the gift promised earlier is due.
    engine::Time::Advance(1.5 * 86400);
    EXPECT_EQ(gifts.TryTakeReward(), promised);

    SetClock(-300);
    EXPECT_FALSE(gifts.IsDailyRewardActive()) << "setting the clock back brings no gift";
    // The day of the last gift now lies far in the future. Waiting for the clock to pass it would
    // take months, so the count has to go on from the new date.
    engine::Time::Advance(1.5 * 86400);
    EXPECT_TRUE(gifts.IsDailyRewardActive()) << "nor takes it away for a year";
}

}  // namespace
}  // namespace Velmora
