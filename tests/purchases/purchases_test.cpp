/*
 * Plays whole purchases in a started game against the practice shop and checks that the player
 * gets what he paid for once, whatever the platform answers and wherever the game stops. A Game
 * adds the shop and the store services to the started game; after EnablePurchases goods can be
 * granted, and playing frames lets the shop's answers arrive. The files stay under the fixture's
 * root, so a second Game in the same test acts as the next start. Ends collects what the store
 * front controller reports and has to exist before the purchase it should hear.
 */
#include <gmock/gmock.h>

#include "economy/player/economy_models.h"
#include "economy/started_game.h"
#include "engine/base/storage/player_files.h"
#include "store/purchase/practice/practice_shop.h"
#include "store/purchase/product_information_provider.h"
#include "store/purchase/store_front_iap_controller.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using Answer = PracticeShopSettings::Answer;
using EndStatus = StoreFrontIAPController::PurchaseEndStatus;

// What a purchase is heard to have come to.
struct Ends {
    // The handlers keep a pointer to this object, so it must not be copied or moved while the
    // controller may still call them.
    explicit Ends(StoreFrontIAPController& controller) {
        controller.OnPurchaseEnded.Add(&owner,
                                       [this](EndStatus status, const StoreProduct*) { ends.push_back(status); });
        controller.OnPurchaseError.Add(
            &owner, [this](const StoreProduct&, PurchaseFailureReason reason) { reasons.push_back(reason); });
    }
    struct Owner : engine::Tracked {
    } owner;
    std::vector<EndStatus> ends;
    std::vector<PurchaseFailureReason> reasons;
};

// The player's game, and the shop that everybody has.
struct Game : StartedGame {
    explicit Game(const PracticeShopSettings& settings = {.asksFirst = false}) {
        container.Single<PracticeShop>().As<IPurchasePlatform>();
        container.Single<StoreService>();
        container.Single<GameIapService>();
        container.Single<KZRIAPProductInformationProvider>();
        container.Single<StoreFrontIAPController>();
        shop().settings = settings;
        // Only the call matters: the service is fetched from the container before the start, and
        // the result is dropped.
        purchases();
        Start();
        LoadInventory();
        Frames();
    }
    // What the start-up does when the player's goods are there.
    void EnablePurchases() {
        // The order counts. First the contents of the products become known, then purchases are
        // let through, and then those that arrived earlier and were held back are granted.
        container.Get<KZRIAPProductInformationProvider>().Initialize();
        purchases().ProcessPurchaseAsPending = false;
        purchases().ConfirmPendingPurchasesManually();
        Frames();
    }
    void Frames(double seconds = 1) {
        // Ten times 0.1 adds up to slightly less than 1 in floating point, so the default plays
        // eleven frames. A call with 0.1 plays exactly one.
        for (double now = 0; now < seconds; now += 0.1) Frame(0.1);
    }
    void Buy(const std::string& product) { controller().InitiatePurchase(product); }

    PracticeShop& shop() { return container.Get<PracticeShop>(); }
    GameIapService& purchases() { return container.Get<GameIapService>(); }
    StoreFrontIAPController& controller() { return container.Get<StoreFrontIAPController>(); }
    IAPUserData& Record() {
        // Registers an empty record if the player has none yet, so the caller always gets one.
        return container.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<IAPUserData>();
    }
    int Coins() { return Have(ItemBankTypes::k_coin); }
    int Bought(const std::string& product) {
        const IAPInfo* info = Record().IAPInfos.TryGet(product);
        // A product without an entry was never bought, which counts as zero.
        return info ? info->PurchaseCount : 0;
    }
};

class Purchases : public GameFoldersTest {
protected:
    void SetUp() override {
        GameFoldersTest::SetUp();
        engine::Time::Reset();
    }
    // What lies on the disk at this moment, without the orderly end, is what the next start finds.
    void Kill(const std::string& name = "killed") {
        // Writes that are already with the workers finish first, so that the copy doesn't catch
        // half a file.
        engine::WorkerPool::WaitUntilIdle();
        std::filesystem::copy(m_root / "persistent", m_root / name, std::filesystem::copy_options::recursive);
    }
    void ReturnTo(const std::string& name = "killed") {
        // Everything is removed first, or files written after the copy was made would survive. The
        // copy itself stays and can be used again.
        std::filesystem::remove_all(m_root / "persistent");
        std::filesystem::copy(m_root / name, m_root / "persistent", std::filesystem::copy_options::recursive);
    }
    static constexpr int k_before = 500;
    static constexpr int k_handful = 1000;
};

TEST_F(Purchases, GiveWhatWasPaidForAndKeepAccounts) {
    Game game;
    game.EnablePurchases();
    const Ends heard(game.controller());
    EXPECT_EQ(game.purchases().GetProductPriceString("coins_handful"), "$1.99");
    game.Buy("coins_handful");
    // The shop's usual answer comes with later frames, so between Buy and Frames the purchase is
    // open and nothing has been given.
    EXPECT_TRUE(game.purchases().IsPurchaseOrRestoreInProgress());
    EXPECT_EQ(game.Coins(), k_before) << "nothing is paid yet";
    game.Frames();
    EXPECT_THAT(heard.ends, ElementsAre(EndStatus::Complete));
    EXPECT_EQ(game.Coins(), k_before + k_handful);
    EXPECT_EQ(game.Bought("coins_handful"), 1);
    EXPECT_TRUE(game.Record().Purchaser);
    EXPECT_EQ(game.Record().purchaseHistory.allTimeTotalSpend, Decimal::From(1.99));
}

// Nobody has a table of rates here.
TEST_F(Purchases, WhoPaysInAnotherCurrencyIsABuyerToo) {
    Game game;
    // Called for its effect: the record exists before the store adds to it.
    game.Record();
    auto& store = game.container.Get<StoreService>();
    // Without a rate for 300 yen the product's own price of 1.99 dollars is added to the total.
    store.AddToPurchaseHistory("coins_handful", Decimal(300), "JPY");
    EXPECT_TRUE(game.Record().Purchaser);
    EXPECT_EQ(game.Record().purchaseHistory.allTimeTotalSpend, Decimal::From(1.99));
    engine::LogCapture log;
    // For an unknown product there is no such price either, so the total stays as it was and the
    // log tells of it.
    store.AddToPurchaseHistory("moon", Decimal(300), "JPY");
    EXPECT_EQ(game.Record().purchaseHistory.allTimeTotalSpend, Decimal::From(1.99));
    EXPECT_TRUE(log.Has("moon was bought in JPY"));
}

// The platform's moods: how often the player hears of an end, what he gets in the end, also after the next start.
TEST_F(Purchases, EndOnceAndGiveOnceWhateverTheShopDoes) {
    struct Case {
        const char* name;
        PracticeShopSettings shop;
        std::vector<EndStatus> ends;
        int given;       // in this run
        int givenLater;  // by the end of the next one
    };
    const auto complete = EndStatus::Complete, cancelled = EndStatus::Cancelled;
    // What is heard and what is given may differ. A late answer is heard as cancelled because the
    // wait was given up, yet the coins come in the same run: 500 + 1000 = 1500. After a restart
    // the first run gives nothing and the next one gives the handful.
    const Case cases[] = {
        {"at once", {.answer = Answer::AtOnce}, {complete}, 1, 1},
        {"twice", {.answer = Answer::Twice}, {complete}, 1, 1},
        {"late", {.answer = Answer::Late}, {cancelled}, 1, 1},
        {"deferred", {.answer = Answer::Deferred}, {cancelled}, 1, 1},
        {"never", {.answer = Answer::Never}, {cancelled}, 0, 0},
        {"after a restart", {.answer = Answer::AfterRestart}, {cancelled}, 0, 1},
        {"closed", {.isClosed = true}, {cancelled}, 0, 0},
        {"without prices", {.forgetsPrices = true}, {complete}, 1, 1},
        {"something unknown", {.namesUnknownProduct = true}, {cancelled}, 0, 0},
        {"declined", {.failure = PurchaseFailureReason::PaymentDeclined}, {cancelled}, 0, 0},
    };
    for (const Case& tried : cases) {
        SCOPED_TRACE(tried.name);
        // Each case needs empty folders, or it would find the purchases of the case before.
        std::filesystem::remove_all(m_root);
        const engine::LogCapture log;
        PracticeShopSettings shop = tried.shop;
        shop.asksFirst = false;
        {
            Game game(shop);
            game.EnablePurchases();
            const Ends heard(game.controller());
            game.Buy("coins_handful");
            // Long enough both for the wait to be given up and for late answers to arrive.
            game.Frames(100);
            EXPECT_EQ(heard.ends, tried.ends);
            // A cancelled purchase names one reason and a completed one none. This reads the first
            // end, so each case must list at least one.
            EXPECT_EQ(heard.reasons.size(), tried.ends.front() == cancelled ? 1 : 0);
            EXPECT_FALSE(game.purchases().IsPurchaseOrRestoreInProgress()) << "the next one may begin";
            EXPECT_EQ(game.Coins(), k_before + tried.given * k_handful);
        }
        // The first game is gone by now, and this one reads its files. It has the default
        // settings, so the shop's mood doesn't carry over.
        Game next;
        next.EnablePurchases();
        EXPECT_EQ(next.Coins(), k_before + tried.givenLater * k_handful);
        // The count of purchases must agree with the coins, also where the shop delivered the same
        // purchase twice.
        EXPECT_EQ(next.Bought("coins_handful"), tried.givenLater);
    }
}

TEST_F(Purchases, FailWithThePlatformsReason) {
    Game game;
    game.EnablePurchases();
    const engine::LogCapture log;
    // Walks through the reasons by number, which relies on Unknown being the last of them and on
    // there being no gaps.
    for (int i = 0; i <= static_cast<int>(PurchaseFailureReason::Unknown); ++i) {
        const auto reason = static_cast<PurchaseFailureReason>(i);
        // Made anew in each round, so it holds the reason of this round alone.
        const Ends heard(game.controller());
        game.shop().settings.failure = reason;
        game.Buy("coins_handful");
        game.Frames();
        EXPECT_THAT(heard.reasons, ElementsAre(reason));
    }
    EXPECT_EQ(game.Coins(), k_before);
}

// The game is killed behind every frame of a purchase; wherever that was, the next start finds all or nothing, and in
// the end the player has exactly what he paid for.
TEST_F(Purchases, SurviveAKillAtEveryStep) {
    std::vector<std::string> kills;
    // The name is formed before the list grows, so the copies are called kill0, kill1 and so on,
    // in the order of the kills.
    const auto kill = [&] { Kill(kills.emplace_back(fmt::format("kill{}", kills.size()))); };
    {
        Game game;
        game.EnablePurchases();
        struct Owner : engine::Tracked {
        } owner;
        // Copies are also taken inside the events, because the steps between two frames would
        // otherwise go untested.
        game.purchases().GrantingEvent.Add(&owner, [&](const GrantedPurchase&) { kill(); });
        game.controller().OnPurchaseInitiated.Add(&owner, kill);
        game.controller().OnPurchaseEnded.Add(&owner, [&](EndStatus, const StoreProduct*) { kill(); });
        game.Buy("coins_handful");
        for (int i = 0; i < 10; ++i) {
            kill();
            game.Frames(0.1);
        }
        ASSERT_EQ(game.Coins(), k_before + k_handful);
    }
    // The loop makes ten copies, so more than twelve means that the events added at least three.
    // Without this check a silent event would go unnoticed.
    ASSERT_GT(kills.size(), 12);
    for (const std::string& killed : kills) {
        SCOPED_TRACE(killed);
        ReturnTo(killed);
        // Before the shop had taken any money there is nothing to give.
        const bool isPaid = std::filesystem::exists(Persistent("PracticeShop.json"));
        // The shop's file is missing from the first copy alone; from the second on the money
        // counts as taken.
        EXPECT_EQ(isPaid, killed != kills.front());
        // The first start has to make up for what is missing, and the second must not give it
        // again.
        for (int start = 0; start < 2; ++start) {
            Game next;
            next.EnablePurchases();
            EXPECT_EQ(next.Coins(), k_before + (isPaid ? k_handful : 0));
            EXPECT_EQ(next.Bought("coins_handful"), isPaid ? 1 : 0);
            // Taking the news also removes it, so the second start finds none.
            const auto untold = next.purchases().TakeUntold("coins_handful");
            EXPECT_EQ(untold.has_value(), isPaid && start == 0) << "he hears of it once";
        }
    }
}

// A purchase may only be forgotten by the platform when the player's files hold what was paid for.
TEST_F(Purchases, StayOpenUntilTheyAreStored) {
    Game game;
    game.EnablePurchases();
    const auto isOpen = [] {
        // Writes that are due go to disk first, so the ledger read here is current. A missing
        // ledger counts as not open.
        engine::PlayerFiles::WriteDue();
        const auto ledger = engine::Files::Read(engine::Folders::Persistent() / "PracticeShop.json");
        return ledger && engine::FromJson<PracticeLedger>(engine::ParseJson(*ledger, "ledger")).open.size() == 1;
    };
    game.shop().settings.answer = Answer::AtOnce;
    game.Buy("coins_handful");
    // The shop answers within the call to Buy, so the coins are there before any frame has passed,
    // while the platform still holds the purchase open.
    EXPECT_EQ(game.Coins(), k_before + k_handful);
    EXPECT_TRUE(isOpen());
    // The frames give the game time to store its files and then close the purchase with the
    // platform.
    game.Frames();
    EXPECT_FALSE(isOpen());
}

TEST_F(Purchases, WaitForThePlayersGoodsAndForTheirDescription) {
    {
        // This run ends with a purchase that the shop delivers only to the next one.
        Game game({.asksFirst = false, .answer = Answer::AfterRestart});
        game.EnablePurchases();
        game.Buy("coins_handful");
    }
    Game game;
    EXPECT_EQ(game.Coins(), k_before) << "the start-up isn't ready for it";
    const engine::LogCapture log;
    // The switch is cleared while the product descriptions are still missing, so the purchase
    // can't be granted, but it must not be lost either.
    game.purchases().ProcessPurchaseAsPending = false;
    game.purchases().ConfirmPendingPurchasesManually();
    EXPECT_EQ(game.Coins(), k_before);
    EXPECT_TRUE(log.Has("nobody knows what is in it"));
    // Loading the descriptions is enough to grant the waiting purchase; it needs no second
    // confirmation.
    game.container.Get<KZRIAPProductInformationProvider>().Initialize();
    EXPECT_EQ(game.Coins(), k_before + k_handful);
}

TEST_F(Purchases, ComeBackWithoutWhatWasUsedUp) {
    {
        Game game;
        game.EnablePurchases();
        game.Buy("quills_window");
        game.Frames();
        EXPECT_EQ(game.Coins(), k_before + 500);
        const engine::LogCapture log;
        const Ends heard(game.controller());
        // This product can be bought only once. The second attempt fails as a duplicate, and the
        // coins stay at 500 + 500.
        game.Buy("quills_window");
        game.Frames();
        EXPECT_THAT(heard.reasons, ElementsAre(PurchaseFailureReason::DuplicateTransaction));
    }
    // Installed anew: the platform knows what the game has forgotten.
    const auto ledger = engine::Files::Read(Persistent("PracticeShop.json"));
    std::filesystem::remove_all(m_root / "persistent");
    // Only the shop's own ledger comes back, so the game starts without any record of the
    // purchase.
    engine::Files::Write(Persistent("PracticeShop.json"), *ledger);
    Game game;
    game.EnablePurchases();
    std::vector<bool> restored;
    struct Owner : engine::Tracked {
    } owner;
    game.purchases().GrantingEvent.Add(&owner,
                                       [&](const GrantedPurchase& granted) { restored.push_back(granted.isRestored); });
    int successes = 0;
    // The return value tells whether a restore has begun. The second call is turned down and calls
    // neither of its callbacks.
    EXPECT_TRUE(game.purchases().RestoreProducts([&] { ++successes; }, [] { FAIL(); }));
    EXPECT_FALSE(game.purchases().RestoreProducts([] { FAIL(); }, [] { FAIL(); })) << "one at a time";
    game.Frames();
    EXPECT_EQ(successes, 1);
    EXPECT_THAT(restored, ElementsAre(true));
    // The window's 500 coins are not given again, although the purchase itself is restored and
    // counted.
    EXPECT_EQ(game.Coins(), k_before) << "coins may have been spent";
    EXPECT_EQ(game.Bought("quills_window"), 1) << "nobody offers it to him again";
    EXPECT_TRUE(game.purchases().Untold().empty());
    EXPECT_EQ(game.Record().purchaseHistory.allTimeTotalSpend, Decimal()) << "and nothing was paid again";
}

TEST_F(Purchases, AreNotPaidTwiceForWhatIsBoughtOnce) {
    {
        Game game({.asksFirst = false, .answer = Answer::AfterRestart});
        game.EnablePurchases();
        const engine::LogCapture log;
        for (const char* product : {"quills_window", "coins_handful"}) {
            game.Buy(product);
            // The shop stays silent in this run. After 61 seconds the first attempt has been given
            // up, so the second can begin and both wait for the next start.
            game.Frames(61);
            game.Buy(product);
            game.Frames(61);
        }
    }
    Game game;
    game.EnablePurchases();
    // Both products arrive twice. The one that is bought once counts a single time, while each
    // handful of coins counts.
    EXPECT_EQ(game.Bought("quills_window"), 1);
    EXPECT_EQ(game.Bought("coins_handful"), 2);
}

TEST_F(Purchases, BeginOneAtATimeAndOnlyForWhatTheGameKnows) {
    Game game;
    game.EnablePurchases();
    const engine::LogCapture log;
    const Ends heard(game.controller());
    int idle = 0;
    // The callback runs when the product is no longer pending, whether it was bought or not.
    game.controller().AddToPending("nothing_we_know", [&] { ++idle; });
    game.Buy("nothing_we_know");
    EXPECT_EQ(idle, 1) << "its button must not stay dead";
    EXPECT_THAT(heard.reasons, ElementsAre(PurchaseFailureReason::ProductUnavailable));
    game.controller().AddToPending("coins_jar", [&] { ++idle; });
    game.Buy("coins_jar");
    // The jar is still under way, so this is refused at once. It is heard as cancelled but must
    // not release the jar.
    EXPECT_FALSE(game.controller().InitiatePurchase("coins_handful"));
    game.Frames();
    EXPECT_EQ(idle, 2);
    // In order: the unknown product, the refused handful and the jar. The jar's 3000 coins are the
    // only ones added.
    EXPECT_THAT(heard.ends, ElementsAre(EndStatus::Cancelled, EndStatus::Cancelled, EndStatus::Complete));
    EXPECT_EQ(game.Coins(), k_before + 3000);
}

}  // namespace
}  // namespace Velmora
