/*
 * Plays through the lives and energy popups in a running game and checks what they charge, give
 * and show, and when they close. Refills starts the project with a PopupManager and a Pastime
 * whose answers can change while a popup is open; a shop or adverts are bound by the tests that
 * need them. Each test first spends hearts or energy, enqueues a popup and lets game time pass
 * with Play before it presses or reads anything. Popups are held by Ref, which turns false once
 * they have closed.
 */
#include "economy/player/currency_spent_signal.h"
#include "economy/ui/refills/energy_popup.h"
#include "economy/ui/refills/lives_popup.h"
#include "support/willing_adverts.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

struct Pastime : IWaitingPastime {
    UI::CrossFeaturePanelModel panel{.titleTextKey = "T[MEANWHILE]", .instructionsTextKey = "I[MEANWHILE]"};
    bool isThere = true;
    std::string wentFor;
    const UI::CrossFeaturePanelModel* FindPastime(const std::string&) const override {
        return isThere ? &panel : nullptr;
    }
    void GoToPastime(const std::string& missingItem) override { wentFor = missingItem; }
};

struct Refills : GameWithPlayer {
    Refills() {
        project.Instance(pastime).As<IWaitingPastime>();
        signals.Declare<CurrencySpentSignal>();
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        project.Start();
        Play(0.1);
    }
    // Dereferences the answer at once, so the item must be one the inventory knows; hearts spent
    // down to 0 still count as known.
    int Have(const char* item) { return *Inventory().TryGetItemQuantity(item); }
    static std::string Text(const AbstractPopupController& popup, const char* part) {
        return popup.GetObject().FindChild(std::string("Panel/Content/") + part)->Get<engine::Label>()->Text();
    }
    Pastime pastime;
    // Fetched before the constructor body runs, which then declares the spent signal on this bus.
    engine::SignalBus& signals = project.Get<engine::SignalBus>();
    PopupManager* popups = nullptr;
};

TEST_F(Refills, CostCoinsOnceAndGiveAllHearts) {
    auto& lives = project.Get<PlayerLivesController>();
    ASSERT_TRUE(lives.TryDeductResources(5));
    const engine::Ref<LivesPopup> popup = popups->Enqueue<LivesPopup>();
    Play(1);
    EXPECT_TRUE(Text(*popup, "Status").starts_with("Next heart in ")) << Text(*popup, "Status");
    // He has 500 coins here and a refill costs 900, so the press changes nothing and the popup
    // stays.
    popup->OnRefillPressed();
    Play(2);
    ASSERT_TRUE(popup) << "500 coins are not enough";
    EXPECT_EQ(Have("Heart"), 0);
    EXPECT_EQ(Have("Coin"), 500);

    std::vector<CurrencySpentSignal> spent;
    signals.Subscribe<CurrencySpentSignal>(this,
                                           [&spent](const CurrencySpentSignal& signal) { spent.push_back(signal); });
    const auto readsThatHeCannotPay = [&popup] {
        return popup->GetObject().FindChild("Panel/Content/NotEnough")->IsActive();
    };
    EXPECT_TRUE(readsThatHeCannotPay());
    Inventory().AddItemToInventory("Coin", 1500, true);
    EXPECT_FALSE(readsThatHeCannotPay()) << "a payment has come late";
    Inventory().SubtractItemFromInventory("Coin", 200, true);
    // 500 + 1500 - 200 leaves 1800 coins. The first press takes 900 for 5 hearts, and the second
    // must not charge again, so one signal and 900 coins remain.
    popup->OnRefillPressed();
    popup->OnRefillPressed();
    EXPECT_FALSE(readsThatHeCannotPay());
    ASSERT_EQ(spent.size(), 1u);
    EXPECT_EQ(spent[0].SpentQuantity, 900);
    EXPECT_EQ(spent[0].PurchasedItemId, "lives_refill");
    EXPECT_EQ(spent[0].PurchasedQuantity, 5);
    EXPECT_EQ(Have("Heart"), 5);
    EXPECT_EQ(Have("Coin"), 900);
    Play(3);
    EXPECT_FALSE(popup);
}

struct Shop : IShopDoor {
    std::function<void()> leave;
    // Keeps the callback instead of opening anything, so the test decides when the player returns.
    void LaunchShop(bool, std::function<void()> onReturn) override { leave = std::move(onReturn); }
};

TEST_F(Refills, WaitBehindTheShopForWhoeverCannotPay) {
    Shop shop;
    project.Instance(shop).As<IShopDoor>();
    ASSERT_TRUE(project.Get<PlayerLivesController>().TryDeductResources(5));
    const engine::Ref<LivesPopup> popup = popups->Enqueue<LivesPopup>();
    Play(1);
    popup->OnRefillPressed();
    ASSERT_TRUE(shop.leave);
    // While the shop is open the popup ignores its close button and waits for the return.
    popup->OnCloseButtonPressed();
    Play(2);
    ASSERT_TRUE(popup);
    EXPECT_FALSE(popup->IsInteractive());
    Inventory().AddItemToInventory("Coin", 500, true);
    shop.leave();
    EXPECT_TRUE(popup->IsInteractive());
    EXPECT_EQ(Text(*popup, "Purse/Number"), "1,000");
    // Emptied so that a second launch would show. With 500 + 500 = 1000 coins the press pays 900
    // directly and the shop isn't called.
    std::exchange(shop.leave, {});
    popup->OnRefillPressed();
    EXPECT_FALSE(shop.leave);
    EXPECT_EQ(Have("Heart"), 5);
}

TEST_F(Refills, KeepUpWithWhatHappensMeanwhile) {
    auto& lives = project.Get<PlayerLivesController>();
    ASSERT_TRUE(lives.TryDeductResources(5));
    engine::Ref<LivesPopup> popup = popups->Enqueue<LivesPopup>();
    Play(1);
    const auto panel = [&popup] { return popup->GetObject().GetInChildren<UI::CrossFeaturePanel>(); };
    EXPECT_TRUE(panel());
    pastime.isThere = false;
    Inventory().AddItemToInventory("Heart", 1, true);
    Play(1);
    EXPECT_FALSE(panel()) << "one heart is enough for a level";
    Inventory().AddItemToInventory("Heart", 4, true);
    Play(1);
    ASSERT_TRUE(popup);
    EXPECT_EQ(Text(*popup, "Status"), "You have all your hearts.");
    popup->Dismiss(true);

    ASSERT_TRUE(lives.TryDeductResources(1));
    // Full hearts from elsewhere left the first popup open; CloseWhenRefilled, set while the popup
    // is made, lets 4 + 1 = 5 hearts close this one.
    popup = popups->Enqueue<LivesPopup>([](LivesPopup& made) { made.CloseWhenRefilled(); });
    Play(1);
    Inventory().AddItemToInventory("Heart", 1, true);
    Play(1);
    EXPECT_FALSE(popup) << "whoever lacked hearts can go on";
}

TEST_F(Refills, GiveAHeartForAnAdvertAndLetWhoHadNoneGoOn) {
    WillingAdverts adverts;
    adverts.reward = {"Heart", 1};
    project.Instance(adverts).As<IAdvertisementService>();
    ASSERT_TRUE(project.Get<PlayerLivesController>().TryDeductResources(5));
    const engine::Ref<LivesPopup> popup = popups->Enqueue<LivesPopup>();
    Play(1);
    EXPECT_TRUE(popup->IsAdOffered());
    popup->OnShowAdPressed();
    // An advert finished with false gives nothing and keeps the popup, so the offer can be taken
    // again.
    adverts.Finish(false);
    Play(1);
    ASSERT_TRUE(popup);
    EXPECT_EQ(Have("Heart"), 0);
    popup->OnShowAdPressed();
    adverts.Finish(true);
    EXPECT_EQ(Have("Heart"), 1);
    Play(3);
    EXPECT_FALSE(popup);
}

TEST_F(Refills, LeadElsewhereMeanwhile) {
    ASSERT_TRUE(project.Get<EnergyController>().TryDeductResources(60));
    const engine::Ref<EnergyPopup> popup = popups->Enqueue<EnergyPopup>();
    Play(1);
    EXPECT_EQ(Text(*popup, "Bar/Label"), "40 / 100");
    // The panel's button closes the popup and hands the name of the missing item to the pastime.
    popup->GetObject().GetInChildren<UI::CrossFeaturePanel>()->OnButtonPressed();
    Play(2);
    EXPECT_FALSE(popup);
    EXPECT_EQ(pastime.wentFor, "Energy");
}

}  // namespace
}  // namespace Velmora
