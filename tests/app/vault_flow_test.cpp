/*
 * Plays the life of a vault called the biscuit tin through its popup: it introduces itself, is
 * sold, pays its coins out and starts again. SetUp brings the game to a home where the tin has
 * been shown once, and the tests then set its coins, open the popup and compare the inventory
 * before and after. The practice shop stands in for the store, with settings for delay and failure
 * that are shared through the project container.
 */
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "events/vault/vault_event_ui_action.h"
#include "events/vault/vault_popup.h"
#include "match3/levels/level_menu.h"
#include "played_game.h"
#include "services/localisation/localisation_manager.h"
#include "store/purchase/practice/practice_shop.h"
#include "support/texts_that_do_not_fit.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora {
namespace {

// Tom's tin, which comes with the tenth level.
struct VaultFlow : PlayedGame {
    void SetUp() override {
        project.Get<PracticeShop>().settings.asksFirst = false;
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        project.Get<GameDataModelProvider>()
            .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
            .CurrentLevelIndex = 10;
        // Whatever else there is to tell has a homecoming of its own.
        for (int visit = 0; visit < 4 && !FindInScenes<VaultPopup>(); ++visit) {
            // Up to four homecomings, with whatever came up closed before the next one; the loop
            // ends once the tin's popup is there.
            ASSERT_TRUE(CloseEverything());
            project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
            Wait(5);
        }
        ASSERT_TRUE(FindInScenes<VaultPopup>()) << "it introduces itself";
        ASSERT_TRUE(CloseEverything());
    }
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    // The save data goes by "biscuit_tin", while the popup and the icon go by "BiscuitTin".
    VaultInfo& Tin() { return project.Get<VaultTierManager>().GetOrCreateVaultSaveData("biscuit_tin"); }
    // The popup has to be there after 1.5 seconds, since the result is dereferenced unchecked. The
    // reference lasts no longer than the popup does.
    VaultPopup& Open() {
        Home().Get<VaultEventUIAction>().TryOpenSingleVaultPopup("BiscuitTin");
        Wait(1.5);
        return *FindInScenes<VaultPopup>();
    }
    int Coins() {
        return *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin);
    }
    // Without an icon the text is empty, so a comparison with a number fails instead of crashing.
    static std::string Plate() {
        const TransientIcon* icon = Home().Get<TransientIconManager>().FindIcon("BiscuitTin");
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "";
    }
};

TEST_F(VaultFlow, SellsItsLidAndBeginsAnew) {
    Tin().CurrentCoins = 1700;
    const int before = Coins();
    VaultPopup& popup = Open();
    popup.OnPrimaryButtonPressed();
    ASSERT_TRUE(PlayUntil([&] { return Coins() == before + 1700; }, 5)) << "the player's before he takes them";
    Wait(1);
    PressEscape();
    ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 10)) << "the back key takes them too";
    // Checked again after the popup has gone: taking the coins must not pay them a second time,
    // which would make it 3400 more.
    EXPECT_EQ(Coins(), before + 1700);
    // A plate that no longer speaks of 1700 shows that a new tin has begun.
    EXPECT_EQ(Plate(), "250");
}

TEST_F(VaultFlow, StaysOpenWhileItIsPaid) {
    auto& shop = project.Get<PracticeShop>().settings;
    shop.answerSeconds = 2;
    shop.failure = PurchaseFailureReason::PaymentDeclined;
    Tin().CurrentCoins = 1700;
    const int before = Coins();
    // A Ref turns empty when its object is gone, which is what the checks below ask; a plain
    // reference would dangle.
    engine::Ref<VaultPopup> popup = &Open();
    // The shop answers after 2 seconds. Escape comes at 0.5 and the check at 1.5, so the payment
    // is still open both times.
    const auto payAndPressEscape = [&] {
        popup->OnPrimaryButtonPressed();
        Wait(0.5);
        PressEscape();
        Wait(1);
    };
    payAndPressEscape();
    ASSERT_TRUE(popup);
    ASSERT_TRUE(CloseEverything()) << "it can be closed again when nothing was paid";

    shop.failure.reset();
    popup = &Open();
    payAndPressEscape();
    ASSERT_TRUE(popup);
    ASSERT_TRUE(PlayUntil([&] { return Coins() == before + 1700; }, 5));
    Wait(0.1);
    EXPECT_TRUE(popup->GetObject().FindChild("Panel/Content/Tin/Open")->IsActive());
    ASSERT_TRUE(CloseEverything());
    // The inventory is right before this, so what is checked here is that the counter in the top
    // menu has caught up with it.
    EXPECT_EQ(project.Get<UI::TopMenuController>().GetTopMenu().FindView("Coin")->TotalCurrency(), before + 1700);
}

TEST_F(VaultFlow, OpensWhenItsPaymentComesLate) {
    Tin().CurrentCoins = 1700;
    const int before = Coins();
    VaultPopup& popup = Open();
    // The purchase arrives without the popup having asked for it. The lid must open at once, and
    // the button then leads to the coins.
    project.Get<GameIapService>().ProcessPurchase({.id = "tin_lid_small", .transactionID = "late"}, false);
    EXPECT_TRUE(popup.GetObject().FindChild("Panel/Content/Tin/Open")->IsActive());
    popup.OnPrimaryButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 10));
    EXPECT_EQ(Coins(), before + 1700);
    Wait(2);
    EXPECT_TRUE(IsHomeFree()) << "he has been told";
}

TEST_F(VaultFlow, GoesOnWhenTheGameBeginsInALevel) {
    auto& items = project.Get<TriggerableEventController>();
    items.Reset();  // as after a start
    project.Get<ILevelMenu>().Play({.level = 10});
    // No homecoming lies between the reset and the level, so the item has to become active from
    // there.
    EXPECT_TRUE(PlayUntil([&items] { return items.IsItemActive("BiscuitTin"); }));
}

TEST_F(VaultFlow, SpeaksFiveLanguages) {
    auto& languages = project.Get<Core::Localisation::LocalisationManager>();
    for (const char* code : {"en", "de", "fr", "es", "it"}) {
        languages.SetCurrentLanguage(languages.GetLanguageWithCode(code));
        // Five languages with three amounts make 15 openings, and the texts are measured twice in
        // each: on opening and after the info button.
        for (const int coins : {100, 1700, 2000}) {
            Tin().CurrentCoins = coins;
            VaultPopup& popup = Open();
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << code << " " << coins;
            popup.OnInfoButtonPressed();
            Wait(1.5);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << code;
            ASSERT_TRUE(CloseEverything());
        }
    }
}

}  // namespace
}  // namespace Velmora
