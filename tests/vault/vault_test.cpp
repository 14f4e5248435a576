/*
 * Tests the vault that gathers coins and pays them out when its lid is bought, from the sum for
 * one level up to purchases that are answered after a restart. The Game helper builds the store,
 * the event controllers and the vault over a started game, with a practice shop in place of a real
 * one. A test begins the vault, writes coins and tier straight into its save data, buys a product
 * and then compares the player's coins with the vault's new state. The helper's start order
 * matters, because a purchase left over from an earlier run is settled there.
 */
#include <gmock/gmock.h>

#include "analytics/signals/declare_signals.h"
#include "economy/started_game.h"
#include "events/vault/vault_event_controller.h"
#include "store/purchase/practice/practice_shop.h"
#include "store/purchase/product_information_provider.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

TEST(VaultBonus, TakesItsShareAndNoMoreThanFits) {
    const VaultTierSettingsModel half{.MaxCoins = 1000, .CoinMultiplier = 0.5f};
    const auto of = [&half](int levelCoins, int inVault) {
        const VaultBonus bonus = VaultBonus::Of(levelCoins, half, inVault);
        return std::array{bonus.CoinsToAdd, bonus.CoinsToDump, bonus.CoinsInVaultAfterBonus};
    };
    // Half of 151 is 75.5, and the fraction is dropped: 75 are added, and 100 + 75 = 175.
    EXPECT_THAT(of(151, 100), ElementsAre(75, 0, 175));
    // The share is 75 but there is room for 1000 - 950 = 50, so the other 25 are counted as
    // dumped.
    EXPECT_THAT(of(150, 950), ElementsAre(50, 25, 1000));
    // At 1200 of 1000 the room counts as none instead of -200, so the whole share of 75 is dumped
    // and nothing is taken out.
    EXPECT_THAT(of(150, 1200), ElementsAre(0, 75, 1200)) << "a smaller vault than before keeps what it has";
}

// He has won eight levels.
struct LevelReached : PrerequisiteOf<LevelReached, PrerequisiteType::MatchGameLevelIndex> {
    int MinLevelIndex = 0;
    bool IsMet(const PrerequisiteEvaluationService&) override { return MinLevelIndex <= 9; }
    DESCRIBE(LevelReached, (), MinLevelIndex)
};

// The tin that ships with the game.
struct Game : StartedGame {
    explicit Game(const PracticeShopSettings::Answer answer = PracticeShopSettings::Answer::AtOnce) {
        container.Single<engine::SignalBus>([](engine::Container&) { return std::make_unique<engine::SignalBus>(); });
        DeclareAnalyticsSignals(container.Get<engine::SignalBus>());
        auto group = std::make_unique<PrerequisiteGroup>();
        group->Add<LevelReached>();
        container.Get<PrerequisiteProvider>().AddProvider(std::move(group));
        container.Single<PracticeShop>().As<IPurchasePlatform>();
        container.Single<StoreService>();
        container.Single<GameIapService>();
        container.Single<KZRIAPProductInformationProvider>();
        container.Single<TriggerableEventsDataManager>();
        container.Single<TriggerableEventController>();
        container.Single<VaultTierManager>();
        container.Single<VaultEventController>().AtStart();
        auto& shop = container.Get<PracticeShop>();
        // The way the shop answers is fixed before the purchase service is first asked for, and so
        // before it could settle anything.
        shop.settings = {.asksFirst = false, .answer = answer};
        container.Get<GameIapService>();
        Start();
        LoadInventory();
        Frame(1);
        container.Get<KZRIAPProductInformationProvider>().Initialize();
        // Purchases are confirmed here by hand, once the inventory is loaded and the product
        // information is ready. The restart test counts on this: it reads the paid coins right
        // after construction.
        container.Get<GameIapService>().ProcessPurchaseAsPending = false;
        container.Get<GameIapService>().ConfirmPendingPurchasesManually();
        Frame(1);
    }
    void Begin() {
        // As if the scheduler had found the time for it.
        container.Get<TriggerableEventController>().Initialise();
        // The event is triggered by the name BiscuitTin, while its save data is kept under
        // biscuit_tin. A failed assertion leaves this method but not the test that called it.
        ASSERT_TRUE(vaults().TryTriggerVault("BiscuitTin"));
    }
    void BuyLid(const char* product) {
        container.Get<GameIapService>().PurchaseProduct(
            product, [](auto&&...) {}, [](auto&&...) {});
        // Twenty frames of 0.5 give the shop time to answer. The callbacks do nothing, so tests
        // judge a purchase by what it changed.
        for (int i = 0; i < 20; ++i) Frame(0.5);
    }
    VaultEventController& vaults() { return container.Get<VaultEventController>(); }
    // Hands out the save data by reference, so a test that assigns to it changes what the
    // controller works with.
    VaultInfo& Tin() { return vaults().Tiers().GetOrCreateVaultSaveData("biscuit_tin"); }
};

struct Vault : GameFoldersTest {
    void SetUp() override {
        GameFoldersTest::SetUp();
        engine::Time::Reset();
    }
};

TEST_F(Vault, GivesAllThatIsInItAndGrows) {
    Game game;
    game.Begin();
    EXPECT_EQ(game.Tin().CurrentTier, 1);
    game.Tin().CurrentCoins = 1730;
    int opened = 0;
    game.vaults().VaultOpenedEvent.Add(&game, [&opened](const std::string&, int coins) { opened = coins; });
    // Taken before the purchase, so the check measures the gain and does not depend on how many
    // coins the player starts with.
    const int before = game.Have(ItemBankTypes::k_coin);
    game.BuyLid("tin_lid_small");
    EXPECT_EQ(opened, 1730);
    EXPECT_EQ(game.Have(ItemBankTypes::k_coin), before + 1730);
    EXPECT_EQ(game.Tin().CurrentTier, 2);
    EXPECT_EQ(game.Tin().CurrentCoins, 250) << "the large tin begins with something";

    // The second tier is the last one here, so another purchase leaves the tier at 2 and the vault
    // still running.
    game.Tin().CurrentCoins = 5000;
    game.BuyLid("tin_lid_large");
    EXPECT_EQ(game.Tin().CurrentTier, 2) << "there is no larger one";
    EXPECT_FALSE(game.Tin().Expired);
}

// Other tins than those that ship with the game, all sold as the same product.
struct TinsOfOnePrice final : IRemoteSettingsSource {
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
        // Three tiers in two vaults share one product, so the product alone does not tell which of
        // them was bought. The vault that is not running comes first in the list.
        return std::vector{RemoteSettingsBlock{VaultEventSettingsModel::k_typeAndVersion, engine::ParseJson(R"({
            "Priority": 1, "VaultEventData": {
                "last_years_tin": {"Tiers": [{"TierIndex": 1, "PurchaseableIdentifier": "tin_lid_small", "MinCoins": 10}]},
                "biscuit_tin": {"EndVaultOnLastTierPurchase": true, "Tiers": [
                    {"TierIndex": 1, "PurchaseableIdentifier": "tin_lid_small", "MinCoins": 20},
                    {"TierIndex": 2, "PurchaseableIdentifier": "tin_lid_small", "MinCoins": 30}]}}})",
                                                                                                            "tins")}};
    }
};

TEST_F(Vault, OpensTheOneThatIsThereWhenOthersAreSoldAsTheSame) {
    // Declared before the game, so it is destroyed after the game that was given it as a source.
    TinsOfOnePrice tins;
    Game game;
    game.container.Get<RemoteSettingsService>().SetSource(tins);
    // Last year's tin has save data at tier 1 but is never triggered, so the purchase must pass it
    // by.
    game.vaults().Tiers().GetOrCreateVaultSaveData("last_years_tin").CurrentTier = 1;
    game.Begin();
    // At tier 2 the purchase is for the last tier, and EndVaultOnLastTierPurchase then makes the
    // vault expire instead of starting over.
    game.Tin().CurrentTier = 2;
    game.Tin().CurrentCoins = 730;
    const int before = game.Have(ItemBankTypes::k_coin);
    game.BuyLid("tin_lid_small");
    EXPECT_EQ(game.Have(ItemBankTypes::k_coin), before + 730);
    EXPECT_TRUE(game.Tin().Expired) << "that was its last lid";
    EXPECT_TRUE(game.vaults().GetActive().empty());
}

TEST_F(Vault, PaysWhatWasPromisedWhenTheShopAnswersAfterARestart) {
    {
        // The inner block ends the first game before the second one is built, which is what stands
        // for the restart.
        Game game(PracticeShopSettings::Answer::AfterRestart);
        game.Begin();
        game.Tin().CurrentCoins = 1800;
        // The 1800 coins are written out before the purchase, so the next game can find them in
        // the save.
        game.container.Get<GameDataModelProvider>().RequestWriteProgressSaveDataToExternal("Test");
        game.BuyLid("tin_lid_small");
        // No answer has come yet, so the vault must keep its coins.
        EXPECT_EQ(game.Tin().CurrentCoins, 1800);
        engine::PlayerFiles::Close();
    }
    Game game;
    // 500 coins come with the loaded inventory and 1800 from the vault, which has also moved up a
    // tier without a new purchase.
    EXPECT_EQ(game.Have(ItemBankTypes::k_coin), 500 + 1800);
    EXPECT_EQ(game.Tin().CurrentTier, 2);
}

}  // namespace
}  // namespace Velmora
