#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "played_game.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/game_iap_service.h"
#include "store/purchase/practice/practice_shop.h"

namespace Velmora {
namespace {

struct LatePurchase : PlayedGame {};

// The platform reports at the start what was paid before the game died.
TEST_F(LatePurchase, IsShownWhenThePlayerComesHome) {
    project.Get<GameIapService>().ProcessPurchase({.id = "coins_jar", .transactionID = "paid before"}, false);
    StartAtHome();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
    const auto coins = [this] { return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin"); };
    EXPECT_GE(coins(), 3500);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() == nullptr; }, 10));
    EXPECT_TRUE(CloseEverything());
}

TEST_F(LatePurchase, IsShownAtTheNextVisitToWhoHasLeftMeanwhile) {
    auto& shop = project.Get<PracticeShop>().settings;
    shop.asksFirst = false;
    shop.answerSeconds = 2;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    engine::Scenes::Active().GetContainer().Get<IAPCeremonyController>().InitiatePurchase({.productId = "coins_jar"});
    for (int visit = 0; visit < 2; ++visit) {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(4);
    }
    EXPECT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 20));
}

}  // namespace
}  // namespace Velmora
