/*
 * Plays purchases through the ceremony controller and its popups, with the practice shop as
 * platform, and compares what the player owns, what he sees and which signals go out. The fixture
 * binds the store services to the project, then the ceremony to the scene, and starts the project
 * after that. A test buys something, presses the buttons of the popup on top and lets time pass in
 * between. The callbacks write into one string and the signals into two lists, so that missing or
 * repeated reports show up.
 */
#include <gmock/gmock.h>

#include "core/input/input_service.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "store/purchase/ceremony/purchase_failed_popup.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/practice/practice_shop.h"
#include "store/purchase/product_information_provider.h"
#include "store/purchase/restore/restore_purchases_controller.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// A screen that sells, with the practice shop behind it.
struct PurchaseCeremony : GameWithPlayer {
    PurchaseCeremony() : menu(project.Get<UI::TopMenuController>().GetTopMenu()) {
        project.Single<PracticeShop>().As<IPurchasePlatform>();
        project.Single<StoreService>();
        project.Single<GameIapService>();
        project.Single<PurchaseAccounts>().AtStart();
        project.Single<KZRIAPProductInformationProvider>();
        engine::Container& scene = engine::Scenes::Active().GetContainer();
        BindPurchaseCeremony(scene);
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        auto& purchases = project.Get<GameIapService>();
        // The descriptions of the products must be there before purchases are let through, because
        // goods can't be granted while their contents are unknown.
        project.Get<KZRIAPProductInformationProvider>().Initialize();
        purchases.ProcessPurchaseAsPending = false;
        ceremony = &scene.Get<IAPCeremonyController>();
        project.Start();
        Play(0.1);
        auto& bus = project.Get<engine::SignalBus>();
        // Subscribed after the start, so signals sent during the start-up don't enter the lists.
        bus.Subscribe<RevenueSignal>(&owner, [this](const RevenueSignal& signal) { revenues.push_back(signal); });
        bus.Subscribe<StoreInteractionSignal>(
            &owner, [this](const StoreInteractionSignal& signal) { visits.push_back(signal); });
    }
    // Starts a purchase and plays one second, which leaves time for the first popup. Each end
    // appends its words, so two ends of the same kind remain distinguishable from one.
    void Buy(const std::string& product) {
        ceremony->InitiatePurchase({.productId = product,
                                    .onBought = [this] { ends += "bought "; },
                                    .onNotBought = [this] { ends += "not bought "; }});
        Play(1);
    }
    // The popup that lies on top.
    template <class Popup>
    Popup* Current() {
        // Gives null when the popup on top is of another kind, so the tests can use the result as
        // a check.
        return dynamic_cast<Popup*>(popups->CurrentPopup());
    }
    // Reads the number in the top menu, which may lag behind the inventory while a reward hasn't
    // been claimed.
    int Shown() const { return menu.FindView("Coin")->TotalCurrency(); }

    UI::TopMenuView& menu;
    PopupManager* popups = nullptr;
    IAPCeremonyController* ceremony = nullptr;
    struct Owner : engine::Tracked {
    } owner;
    std::vector<RevenueSignal> revenues;
    std::vector<StoreInteractionSignal> visits;
    std::string ends;
};

TEST_F(PurchaseCeremony, AsksShowsAndCountsUp) {
    ceremony->StartSession(IAPCeremonyController::StoreTypes::full_store);
    Buy("coins_handful");
    ASSERT_TRUE(Current<PracticePurchasePopup>()) << "the player must know that it costs nothing";
    Play(100);
    ASSERT_TRUE(Current<PracticePurchasePopup>()) << "he may think about it";
    Current<PracticePurchasePopup>()->OnBuyPressed();
    Play(2);
    ASSERT_TRUE(Current<PurchaseSuccessPopup>());
    // The handful adds 1000 to the 500 coins from the start. The inventory has them before the
    // claim, so closing the game at the popup can't cost the player his goods.
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), 1500) << "his already";
    EXPECT_EQ(Shown(), 500) << "but not yet on its way";
    // The caller hears of the end only after the popup has been claimed.
    EXPECT_EQ(ends, "");
    Current<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    Play(5);
    EXPECT_TRUE(popups->HasNoActivePopup());
    EXPECT_EQ(ends, "bought ");
    EXPECT_EQ(Shown(), 1500);
    // The visit is looked at after the session has ended; a single signal carries the store type
    // and what happened during the session.
    ceremony->EndSession();
    ASSERT_EQ(revenues.size(), 1);
    EXPECT_EQ(revenues[0].Status, RevenueSignal::EndStatus::Complete);
    EXPECT_EQ(revenues[0].CurrencyCode, "USD");
    ASSERT_EQ(visits.size(), 1);
    EXPECT_THAT(visits[0].Interactions, ElementsAre("purchase_completed"));
    EXPECT_EQ(visits[0].StoreType, "full_store");
}

TEST_F(PurchaseCeremony, TellsOnceThatNothingWasBought) {
    Buy("coins_handful");
    // The first purchase is still waiting in its popup, so this one is refused at once and reports
    // its own end.
    Buy("coins_jar");
    EXPECT_EQ(ends, "not bought ") << "the second tap";
    // Closing the popup counts as the player's cancellation, but the caller isn't told before the
    // failure popup has been answered too.
    popups->CurrentPopup()->OnCloseButtonPressed();
    Play(2);
    ASSERT_TRUE(Current<PurchaseFailedPopup>());
    EXPECT_EQ(ends, "not bought ");
    Current<PurchaseFailedPopup>()->PrimaryButtonCallback();
    Play(2);
    EXPECT_EQ(ends, "not bought not bought ");
    EXPECT_TRUE(popups->HasNoActivePopup());
    // Two calls give two ends but one signal: the refused second tap never became a purchase.
    ASSERT_EQ(revenues.size(), 1);
    EXPECT_EQ(revenues[0].FailReason, PurchaseFailureReason::UserCancelled);
}

// Who has to be asked first may say no after days.
TEST_F(PurchaseCeremony, TellsOfALatePaymentWhenItIsDecided) {
    auto& shop = project.Get<PracticeShop>();
    shop.settings.asksFirst = false;
    shop.settings.answer = PracticeShopSettings::Answer::Deferred;
    // Buy plays one second and the test another 20, so the late answer falls within the 21 seconds
    // played.
    shop.settings.lateSeconds = 20;
    Buy("coins_handful");
    EXPECT_TRUE(Current<PurchaseFailedPopup>());
    // A deferred payment looks like a failure to the player for now, but no revenue is reported
    // until it is decided.
    EXPECT_THAT(revenues, testing::IsEmpty());
    Play(20);
    ASSERT_EQ(revenues.size(), 1);
    EXPECT_EQ(revenues[0].Status, RevenueSignal::EndStatus::Complete);
    EXPECT_THAT(revenues[0].Payouts, testing::Not(testing::IsEmpty()));

    // A failure that arrives with no purchase under way is still reported.
    project.Get<GameIapService>().OnPurchaseFailed({.id = "coins_jar"}, PurchaseFailureReason::PaymentDeclined);
    ASSERT_EQ(revenues.size(), 2);
    EXPECT_EQ(revenues[1].FailReason, PurchaseFailureReason::PaymentDeclined);
    // Passing true here grants without reporting revenue, so the count stays at two.
    project.Get<GameIapService>().ProcessPurchase({.id = "coins_jar", .transactionID = "bought elsewhere"}, true);
    EXPECT_EQ(revenues.size(), 2);
}

TEST_F(PurchaseCeremony, ShowsNothingWhereTheFeatureDoesItself) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    // In a session of this type the ceremony leaves the popups out and reports the end within the
    // second that Buy plays.
    ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
    Buy("tin_lid_small");
    EXPECT_EQ(ends, "bought ");
    EXPECT_TRUE(popups->HasNoActivePopup());
    ceremony->EndSession();
    EXPECT_TRUE(visits.empty()) << "an offer is no visit to the shop";
}

TEST_F(PurchaseCeremony, LetsEveryKindOfGoodsBeSeenAndTaken) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    Buy("sunday_basket");
    Play(1);
    ASSERT_TRUE(Current<PurchaseSuccessPopup>());
    EXPECT_EQ(popups->CurrentPopup()->GetObject().GetAll<UI::GenericRewardItemView>().size(), 8);
    // Like the coins, the unlimited lives are given before the player claims them.
    EXPECT_TRUE(project.Get<PlayerLivesController>().IsInfinite());
    Current<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    Play(5);
    // The basket adds 3000 coins to the 500 from the start.
    EXPECT_EQ(Shown(), 3500);
    EXPECT_EQ(ends, "bought ");
}

TEST_F(PurchaseCeremony, RestoringAlwaysEnds) {
    auto& shop = project.Get<PracticeShop>();
    RestorePurchasesController restore(project.Get<GameIapService>(), project.Get<engine::SignalBus>());
    // The loading popup has to give way to the closing one even if the platform never answers.
    // Both rounds use the same controller, so the first must leave nothing behind that blocks the
    // second.
    for (const auto answer : {PracticeShopSettings::Answer::Usual, PracticeShopSettings::Answer::Never}) {
        shop.settings.answer = answer;
        restore.RequestRestorePurchases(*popups);
        Play(0.1);
        ASSERT_TRUE(Current<RestorePurchaseLoadingPopup>());
        // Long enough for the controller to give up waiting in the round without an answer.
        Play(70);
        ASSERT_TRUE(Current<RestorePurchaseCompletePopup>());
        Current<RestorePurchaseCompletePopup>()->PrimaryButtonCallback();
        Play(2);
        EXPECT_TRUE(popups->HasNoActivePopup());
    }
}

}  // namespace
}  // namespace Velmora
