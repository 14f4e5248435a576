/*
 * Covers purchases that are confirmed when the shop is no longer waiting for them: before the
 * player gets home, while another popup is open, or after he has left the scene. ProcessPurchase
 * puts the goods into the inventory, and the news of it waits for its turn among the popups. The
 * tests check that each purchase is announced once, at the next visit if need be, and that the
 * coin counter agrees with the inventory afterwards.
 */
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "played_game.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/game_iap_service.h"
#include "store/purchase/practice/practice_shop.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {
namespace {

struct LatePurchase : PlayedGame {};

// The platform reports at the start what was paid before the game died.
TEST_F(LatePurchase, IsShownWhenThePlayerComesHome) {
    // Comes before StartAtHome, so there is no world yet in which a popup could be shown.
    project.Get<GameIapService>().ProcessPurchase({.id = "coins_jar", .transactionID = "paid before"}, false);
    StartAtHome();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
    const auto coins = [this] { return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin"); };
    EXPECT_GE(coins(), 3500);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() == nullptr; }, 10));
    EXPECT_TRUE(CloseEverything());
}

// Also what has no popup of its own in the shop.
TEST_F(LatePurchase, IsShownAsSoonAsNothingElseIs) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& popups = engine::Scenes::Active().GetContainer().Get<PopupManager>();
    auto* other =
        popups.Enqueue<GenericPopup>([](GenericPopup& made) { made.Populate("T[LIVES]", "I[FULL]", "B[OK]"); });
    Wait(1);
    for (const char* product : {"coins_jar", "dravel_pass", "tin_lid_small"})
        project.Get<GameIapService>().ProcessPurchase({.id = product, .transactionID = product}, false);
    Wait(1);
    const UI::CurrencyView& counter = *project.Get<UI::TopMenuController>().GetTopMenu().FindView("Coin");
    const int coins = *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin");
    // The coins are granted and counted at once; only the popup waits for the other one to go.
    EXPECT_EQ(counter.TotalCurrency(), coins);
    EXPECT_FALSE(FindInScenes<PurchaseSuccessPopup>());
    other->Dismiss();
    // In the order of the purchases, one popup at a time.
    for (const char* name : {"A jar of coins", "The Dravel Pass", "The lid is off. It’s all yours!"}) {
        ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5)) << name;
        Wait(1);
        auto* popup = FindInScenes<PurchaseSuccessPopup>();
        EXPECT_EQ(popup->GetObject().FindChild("Panel/Content/Name")->Get<engine::Label>()->Text(), name);
        popup->OnClaimButtonPressed();
        // Follows this very popup. Looking for any success popup wouldn't do, because the next one
        // may already have taken its place.
        ASSERT_TRUE(PlayUntil([popup = engine::Ref(popup)] { return !popup; }, 10));
    }
    Wait(2);
    EXPECT_TRUE(IsHomeFree()) << "each of them once";
    EXPECT_EQ(counter.TotalCurrency(), coins);
}

TEST_F(LatePurchase, IsShownAtTheNextVisitToWhoHasLeftMeanwhile) {
    auto& shop = project.Get<PracticeShop>().settings;
    shop.asksFirst = false;
    // The shop takes two seconds to answer, and the transition below begins right after the
    // purchase, so the answer finds the player on his way.
    shop.answerSeconds = 2;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    engine::Scenes::Active().GetContainer().Get<IAPCeremonyController>().InitiatePurchase({.productId = "coins_jar"});
    project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
    EXPECT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
}

TEST_F(LatePurchase, WaitsForTheNextVisitWhenTheSceneEndsBeforeItsTurn) {
    auto& purchases = project.Get<GameIapService>();
    for (const char* product : {"coins_jar", "tin_lid_small"})
        purchases.ProcessPurchase({.id = product, .transactionID = product}, false);
    StartAtHome();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
    engine::Scenes::UnloadAll();  // as when the game is closed
    // The popup on the screen already counts as told, though it was never claimed. Only the
    // purchase behind it is kept for the next visit.
    ASSERT_EQ(purchases.Untold().size(), 1u);
    EXPECT_EQ(purchases.Untold().front().ProductID, "tin_lid_small");
}

// Some of the coins may be gone before they are shown.
TEST_F(LatePurchase, CountsUpToWhatIsLeftOfIt) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // Holds the news back while part of the coins is spent.
    auto* shop = engine::Scenes::Active().GetContainer().Get<PopupManager>().Enqueue<GenericPopup>();
    project.Get<GameIapService>().ProcessPurchase({.id = "coins_jar", .transactionID = "late"}, false);
    PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
    constexpr int k_left = 2700;
    // Takes away whatever exceeds 2700: from 3500 coins, for example, 800.
    inventory.SubtractItemFromInventory("Coin", *inventory.TryGetItemQuantity("Coin") - k_left, true);
    shop->Dismiss();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
    Wait(1);
    const UI::CurrencyView& counter = *project.Get<UI::TopMenuController>().GetTopMenu().FindView("Coin");
    // Until the claim the counter stands at 0, although the inventory has 2700.
    EXPECT_EQ(counter.TotalCurrency(), 0);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    int most = 0;
    ASSERT_TRUE(PlayUntil(
        [&] {
            // The highest value on the way is kept, because the final one alone wouldn't show a
            // counter that ran up too far and fell back.
            most = std::max(most, counter.TotalCurrency());
            return FindInScenes<PurchaseSuccessPopup>() == nullptr;
        },
        10));
    EXPECT_EQ(most, k_left);
}

}  // namespace
}  // namespace Velmora
