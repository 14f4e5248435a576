#include "economy/player/player.h"
#include "played_game.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/game_iap_service.h"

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

}  // namespace
}  // namespace Velmora
