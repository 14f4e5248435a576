/*
 * Plays the shop and its special offers in a running game, with a practice shop in place of real
 * payment. Its settings decide whether a purchase succeeds, fails, takes time or finds the shop
 * closed, and tests set them before they press Buy. Offers are brought up through the save, by
 * failed levels, a finished task or a progress entry, and appear on the next visit home. Prices
 * and looks come from the operators' settings, which two tests replace with a source of their own.
 * The outcome is read from coins, purchase records, popups and signals.
 */
#include "analytics/navigation_context.h"
#include "core/scenes/transition_service.h"
#include "economy/player/economy_models.h"
#include "economy/player/player.h"
#include "economy/player/shop_door.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "match3/game/match_game_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_stats_models.h"
#include "played_game.h"
#include "store/front/store_front_scene_controller.h"
#include "store/offers/special_offer_popup.h"
#include "store/offers/special_offer_popup_ui_action.h"
#include "store/purchase/ceremony/purchase_failed_popup.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/iap_settings_model.h"
#include "store/purchase/practice/practice_shop.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/popups/generic_popup.h"
#include "world/choices/world_builder_choices_popups.h"
#include "world/model/world_progress_models.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

struct Shop : PlayedGame {
    // The shop is a scene that is loaded beside the one it was opened from, so this asks whether
    // it is loaded, not whether it is active.
    static bool IsOpen() { return engine::Scenes::Find("StoreFrontScene") != nullptr; }
    int Coins() { return *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin"); }
    // By the button beside the coins.
    void EnterFromHome() {
        // Ends with the tap and doesn't wait for the shop, because a closed shop answers with a
        // popup instead. Each caller waits for what it expects.
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        const auto& coins = *project.Get<UI::TopMenuController>().GetTopMenu().FindView("Coin");
        Tap(*coins.GetObject().FindChild("More"));
    }
    // The first thing on a shelf.
    static StoreItemViewController* FirstItem(const char* shelf = "Picks") {
        // Needs the shop to be loaded. The first root that has a shelf of this name decides, and
        // null means that there is none.
        for (const engine::Object* root : engine::Scenes::Find("StoreFrontScene")->Roots()) {
            if (const engine::Object* found = root->FindChild(shelf))
                return found->GetInChildren<StoreItemViewController>();
        }
        return nullptr;
    }
};

TEST_F(Shop, SellsAtHomeAndClosesBehindThePurchase) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    EnterFromHome();
    ASSERT_TRUE(PlayUntil([] { return IsOpen(); }, 3));
    Wait(1);
    const int before = Coins();
    Tap(*FirstItem()->GetObject().FindChild("Buy"));
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5));
    // The coins are booked as soon as the success popup is there, before anything is claimed.
    EXPECT_EQ(Coins(), before + 1000);
    Wait(1);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return !IsOpen(); }, 10));
    Wait(1);
    EXPECT_TRUE(IsHomeFree());
    // The saved amount was checked above; this is the number on the top menu, which has to catch
    // up once the shop is gone.
    EXPECT_EQ(project.Get<UI::TopMenuController>().GetTopMenu().FindView("Coin")->TotalCurrency(), before + 1000);
}

TEST_F(Shop, GoesOnWhenNothingWasBought) {
    // A reference to the live settings, so what is changed further down holds for the next
    // purchase.
    auto& behaviour = project.Get<PracticeShop>().settings;
    behaviour.failure = PurchaseFailureReason::PaymentDeclined;
    behaviour.asksFirst = false;
    EnterFromHome();
    ASSERT_TRUE(PlayUntil([] { return IsOpen(); }, 3));
    Wait(1);
    // The shelf used below is on the next tab and not on the one the shop opens with.
    FindInScenes<StoreFrontSceneController>()->ProgressToNextTab();
    Wait(1);
    // The same button is kept through the test: it has to be active again after the failure and
    // inactive while a payment is on its way.
    const engine::Object& buy = *FirstItem("Everything")->GetObject().FindChild("Buy");
    Tap(buy);
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseFailedPopup>() != nullptr; }, 3));
    Wait(1);
    PressEscape();
    Wait(1);
    ASSERT_TRUE(IsOpen()) << "Escape was for the popup";
    EXPECT_TRUE(buy.IsActive()) << "he may try again";

    behaviour.failure.reset();
    // Four seconds leave room to look at the time between. Two have passed at the check after
    // Escape, so the payment is still under way, and the answer comes well within the wait that
    // follows.
    behaviour.answerSeconds = 4;
    Tap(buy);
    Wait(1);
    EXPECT_FALSE(buy.IsActive()) << "on its way";
    PressEscape();
    Wait(1);
    ASSERT_TRUE(IsOpen()) << "nobody leaves while he pays";
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5));
    Wait(1);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    EXPECT_TRUE(PlayUntil([] { return !IsOpen() && IsHomeFree(); }, 10));
}

TEST_F(Shop, LeavesALevelAsItWas) {
    StartWithLevel(2);
    ASSERT_TRUE(PlayUntil([this] { return IsIn("MatchGameScene") && Game(); }));
    Wait(4);
    auto& door = engine::Scenes::Active().GetContainer().Get<IShopDoor>();
    // Kept to compare the pointer later: the same one after the visit means that the level was not
    // built anew.
    const auto* game = Game();
    int returns = 0;
    door.LaunchShop(true, [&returns] { ++returns; });
    // Asked a second time before the shop is there. This must not open a second shop, and both
    // callbacks have to be kept until the one Escape below closes it.
    door.LaunchShop(true, [&returns] { ++returns; });
    Wait(2);
    ASSERT_TRUE(IsOpen());
    EXPECT_EQ(returns, 0);
    PressEscape();
    Wait(2);
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(returns, 2) << "each who sent the player there goes on";
    EXPECT_TRUE(IsIn("MatchGameScene"));
    EXPECT_EQ(Game(), game);
    EXPECT_TRUE(engine::Scenes::Active().GetContainer().Get<PopupManager>().HasNoActivePopup());
}

TEST_F(Shop, OffersAParcelToWhoIsStuck) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    const auto comeHome = [this] {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(5);
    };
    auto& models = project.Get<GameDataModelProvider>();
    auto& level = project.Get<MatchThree::LevelConfigurationDataProvider>();
    // Has to come first, as LevelID below names the level that is set here.
    level.SetLevelIndex(3);
    // Three failures are written into the statistics instead of being played, and the next visit
    // home turns them into the offer.
    models.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>().Map["Standard"][level.LevelID()].NumberFails = 3;
    comeHome();
    // Not polled: the five seconds in comeHome have to be enough for the offer to open by itself.
    auto* popup = FindInScenes<SpecialOfferPopup>();
    ASSERT_TRUE(popup);
    const int before = Coins();
    popup->GetObject().GetInChildren<StoreItemViewController>()->OnBuyButtonClicked();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5));
    Wait(1);
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 10));
    EXPECT_EQ(Coins(), before + 1500);
    EXPECT_TRUE(project.Get<SpecialOfferController>().GetActiveOffers().empty()) << "once is enough";
    // The three failures are still in the save, so this visit has the same cause for an offer as
    // the first and yet must not bring one.
    comeHome();
    EXPECT_FALSE(FindInScenes<SpecialOfferPopup>()) << "it rests";
}

// The operators take back what is in it, and put it in again.
TEST_F(Shop, HidesAnOfferWhileNobodyKnowsWhatIsInIt) {
    // Stands in for the operators and delivers a single block with the special offers, built anew
    // from the offers field at each call.
    struct : IRemoteSettingsSource {
        // Starts as an empty object: the settings do arrive, but they don't mention the parcel.
        engine::JsonValue offers = engine::JsonValue::object();
        std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
            const char* key = SpecialOffersSettingsModel::k_typeAndVersion;
            return {{{key, {{"TypeAndVersion", key}, {"Priority", 1}, {"SpecialOfferData", offers}}}}};
        }
    } operators;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // Makes the offer a running one straight away, without any failed levels.
    project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TriggerableEventUserData>().ProgressInfos = {
        {.Identifier = "FerryParcel", .InstanceId = "Stuck"}};
    // The order matters. The parcel is unknown first and known afterwards, and the progress entry
    // isn't written again, so it has to outlast the time in which nothing can be shown.
    for (const bool isKnown : {false, true}) {
        if (isKnown)
            operators.offers["FerryParcel"] = {{"purchaseableIdentifier", "ferry_parcel"},
                                               {"originalPriceIdentifier", "quills_window"}};
        // Set again in each round, after the offers have changed, so that the visit home works
        // with the new block.
        project.Get<RemoteSettingsService>().SetSource(operators);
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(5);
        const auto& icons = engine::Scenes::Active().GetContainer().Get<TransientIconManager>();
        EXPECT_EQ(icons.FindIcon("FerryParcel") != nullptr, isKnown);
    }
    const auto& offers = project.Get<SpecialOfferController>();
    EXPECT_EQ(offers.TryGetPurchaseData("FerryParcel")->purchaseableIdentifier, "ferry_parcel");
    // With the flag set, the answer is the product whose price serves as the original one, not the
    // product that is sold.
    EXPECT_EQ(offers.TryGetPurchaseData("FerryParcel", true)->purchaseableIdentifier, "quills_window");
}

// The operators have forgotten how it looks.
TEST_F(Shop, SellsAnOfferWithoutLooksAsAParcel) {
    // Begins before the game starts, so the count at the end covers the whole run.
    engine::LogCapture log;
    struct : IRemoteSettingsSource {
        engine::JsonValue products;
        std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
            return {{{IAPSettingsModel::k_typeAndVersion, products}}};
        }
    } operators;
    project.Get<PracticeShop>().settings.asksFirst = false;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // Starts from the products the game already has, so that the parcel's looks are the one thing
    // about them that changes.
    operators.products =
        engine::ToJson(*project.Get<GlobalRemoteSettingsProvider>().GetDataModelCopy<IAPSettingsModel>());
    operators.products["Priority"] = 1;
    // Refers into operators.products, so writing to it changes what the source delivers. The
    // parcel has to be in the list, as the result of the search is used directly.
    engine::JsonValue& parcel = *std::ranges::find(operators.products["IAPData"], "ferry_parcel",
                                                   [](const auto& one) { return one["purchaseableIdentifier"]; });
    const engine::JsonValue nowhere{{"imageVisualPrefabPath", "Nowhere"}, {"HubIconAssetPath", "no/icon"}};
    // Two ways to have no looks: no view data at all, and data of the right type that names a
    // prefab and an icon which don't exist. Both have to end with the same parcel picture.
    for (const engine::JsonValue& look :
         {engine::JsonValue::object(), engine::JsonValue{{"type", "SpecialOfferPack"}, {"data", nowhere}}}) {
        SCOPED_TRACE(look.dump());
        parcel["viewData"] = look;
        project.Get<RemoteSettingsService>().SetSource(operators);
        auto& models = project.Get<GameDataModelProvider>();
        // The first round buys the parcel. Without forgetting that, it would already count as
        // bought in the second.
        models.GetOrRegisterForCurrentPlayer<IAPUserData>().InstancedPurchasableDataList = {};
        models.GetOrRegisterForCurrentPlayer<TriggerableEventUserData>().ProgressInfos = {
            {.Identifier = "FerryParcel", .InstanceId = "Stuck"}};
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(5);
        ASSERT_TRUE(CloseEverything());
        engine::Container& home = engine::Scenes::Active().GetContainer();
        const TransientIcon* icon = home.Get<TransientIconManager>().FindIcon("FerryParcel");
        ASSERT_TRUE(icon);
        // The picture to fall back on, the same in both rounds.
        EXPECT_EQ(icon->GetObject().FindChild("Button/Picture")->Get<engine::Image>()->GetSprite()->name,
                  "icons/parcel");
        ASSERT_TRUE(
            home.Get<SpecialOfferPopupUIAction>().TryOpenSingleSpecialOfferPopup("FerryParcel", "transient_icon"));
        Wait(1);
        auto* popup = FindInScenes<SpecialOfferPopup>();
        ASSERT_TRUE(popup);
        popup->GetObject().GetInChildren<StoreItemViewController>()->OnBuyButtonClicked();
        ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5));
        Wait(1);
        FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
        ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 10));
    }
    // The settings are read again and again during two rounds, yet the complaint may appear in the
    // log just once.
    EXPECT_EQ(std::ranges::count_if(log.Entries(),
                                    [](const std::string& entry) {
                                        return entry.find("[SpecialOffer] ferry_parcel has invalid view data") !=
                                               entry.npos;
                                    }),
              1);
}

TEST_F(Shop, TakesWhatIsPaidLateOffTheShelf) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TriggerableEventUserData>().ProgressInfos = {
        {.Identifier = "FerryParcel", .InstanceId = "Stuck"}};
    project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
    Wait(5);
    ASSERT_TRUE(CloseEverything());
    engine::Scenes::Active().GetContainer().Get<IShopDoor>().LaunchShop(true, [] {});
    ASSERT_TRUE(PlayUntil([] { return IsOpen(); }, 3));
    Wait(1);
    // Finds the offer's card inside the shop; it has to be visible now, or its disappearance below
    // would prove nothing.
    auto* offer = FindInScenes<SpecialOfferDetails>();
    ASSERT_TRUE(offer && offer->GetObject().IsActiveInTree());
    // Hands in a purchase for which nobody pressed Buy here, as when the payment comes through
    // after a delay.
    project.Get<GameIapService>().ProcessPurchase({.id = "ferry_parcel", .transactionID = "late"}, false);
    // Checked without any wait, so the card has to go within the call above.
    EXPECT_FALSE(offer->GetObject().IsActiveInTree());
    Wait(6);  // a light runs over all cards
    // Leaving the shop makes room for the success popup, which is still owed to the player.
    PressEscape();
    EXPECT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 10)) << "he hears of it";
}

// What was paid before a restart is granted while the scheduler knows of nothing yet; it must not be sold again.
TEST_F(Shop, CountsAParcelThatIsGrantedWhileTheGameStarts) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    StartAtHome();
    auto& models = project.Get<GameDataModelProvider>();
    // Puts the running offer into the save, where the grant has to find it.
    models.GetOrRegisterForCurrentPlayer<TriggerableEventUserData>().ProgressInfos.push_back(
        {.Identifier = "FerryParcel", .InstanceId = "Stuck"});
    // Empties the scheduler after the entry was saved, so that the save knows of the offer and the
    // scheduler doesn't, as in the middle of a start.
    project.Get<TriggerableEventController>().Reset();
    ASSERT_TRUE(project.Get<GameIapService>().PurchaseProduct(
        "ferry_parcel", [](const StoreProduct&) {}, [](const StoreProduct&, PurchaseFailureReason) {}));
    Wait(2);
    auto& bought = models.GetOrRegisterForCurrentPlayer<IAPUserData>();
    // The call would also create a missing entry, so it is the count of 1 that proves the purchase
    // was noted for this very offer.
    EXPECT_EQ(bought.GetOrCreatePurchasableDataInstance("ferry_parcel", "Stuck").IndividualPurchases, 1);
}

// It stands in the attic as soon as it is paid, and the player may have a look before.
TEST_F(Shop, SellsAWindowForTheAttic) {
    project.Get<PracticeShop>().settings.asksFirst = false;
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& models = project.Get<GameDataModelProvider>();
    // This finished task is what brings the window's offer up on the next visit home.
    models.GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks.Add(
        TaskStateModel("T[E01C02T05_GO_TO_MARKET]", TaskState::Complete));
    project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<SpecialOfferPopup>() != nullptr; }, 10));
    Wait(1);
    auto* popup = FindInScenes<SpecialOfferPopup>();
    popup->GetObject().GetInChildren<SpecialOfferDetails>()->OnPreviewButtonPressed();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<WorldBuilderChoicesPreviewPopup>() != nullptr; }, 5));
    const auto placed = [&models] {
        // Reads the save anew at each call. A preview must leave no trace in it, while the
        // purchase has to.
        const auto& selected = models.GetOrRegisterForCurrentPlayer<WorldBuilderProgressModel>().CurrentSelected;
        return selected.Find("ATTIC_WINDOW") != nullptr;
    };
    EXPECT_FALSE(placed());
    Wait(3);
    PressEscape();
    Wait(2);
    // The preview returns to the popup it came from. It has to be the same object, and it has to
    // take input again.
    ASSERT_EQ(FindInScenes<SpecialOfferPopup>(), popup);
    EXPECT_TRUE(popup->IsInteractive());
    struct Accounts : engine::Tracked {
        std::vector<std::string> looks;
    } accounts;
    // Subscribed just before the purchase. A later signal would overwrite the list of an earlier
    // one.
    project.Get<engine::SignalBus>().Subscribe<RevenueSignal>(
        &accounts, [&accounts](const RevenueSignal& revenue) { accounts.looks = revenue.WorldItemsAdded; });
    popup->GetObject().GetInChildren<StoreItemViewController>()->OnBuyButtonClicked();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 5));
    Wait(1);
    const engine::Object& panel = *FindInScenes<PurchaseSuccessPopup>()->GetObject().FindChild("Panel");
    // The success popup changes its panel with what was sold; this one goes with looks for the
    // world.
    EXPECT_EQ(panel.Get<engine::Image>()->GetSprite()->name, "skin_looks/panel");
    FindInScenes<PurchaseSuccessPopup>()->OnClaimButtonPressed();
    EXPECT_TRUE(PlayUntil([&placed] { return placed() && IsHomeFree(); }, 20));
    EXPECT_FALSE(accounts.looks.empty());
}

// Its icon stays until the player has seen it once more.
TEST_F(Shop, CountsTheLastChanceForAnOfferByItself) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    const auto& context = project.Get<Core::Context::KZRContextListener>();
    // A copy of the text, since the context changes with each popup and the old value is needed
    // twice below.
    const std::string home = context.GetCurrentSnapshot();
    // The closing time is long past, and still the offer has to open once from its icon, as its
    // last chance.
    project.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<TriggerableEventUserData>()
        .ProgressInfos.push_back(
            {.Identifier = "FerryParcel", .InstanceId = "Stuck", .ClosingTime = DateTime(2020, 1, 1)});
    auto& offers = engine::Scenes::Active().GetContainer().Get<SpecialOfferPopupUIAction>();
    ASSERT_TRUE(offers.TryOpenSingleSpecialOfferPopup("FerryParcel", "transient_icon"));
    Wait(1);
    // The last chance becomes part of the popup's entry, followed by the offer, so these visits
    // can be told from ordinary ones. Closing the popup has to restore the old context exactly.
    EXPECT_EQ(context.GetCurrentSnapshot(), home + "/special_offer_popuplast_chance/FerryParcel");
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(context.GetCurrentSnapshot(), home);
}

TEST_F(Shop, SaysThatItIsClosed) {
    // Set before the button is tapped, so the shop is already closed when the player knocks.
    project.Get<PracticeShop>().settings.isClosed = true;
    EnterFromHome();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<GenericPopup>() != nullptr; }, 3));
    Wait(1);
    FindInScenes<GenericPopup>()->PrimaryButtonCallback();
    Wait(2);
    // After the notice is dismissed the shop must not open belatedly, and nothing may keep the
    // home blocked.
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(IsHomeFree());
}

}  // namespace
}  // namespace Velmora
