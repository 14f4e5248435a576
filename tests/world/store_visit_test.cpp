/*
 * Checks what happens at home after a visit to the store: bought looks are put up, others are
 * shown as a preview, and the visit ends once. The fixture joins a HomeGame, a popup layer, the
 * controller of the ceremonies and the tracker of the store sequence. A purchase goes from Bundle
 * through Own to one of the Apply calls, which queue looks; the ceremonies then work through the
 * queue while Play moves time on. Looks must be owned before they are applied, since ownership
 * makes them free.
 */
#include <gmock/gmock.h>

#include "core/popups/popup_manager.h"
#include "home_game.h"
#include "world/choices/world_builder_choices_popups.h"
#include "world/choices/world_bulider_store_sequence_tracker.h"

namespace Velmora {
namespace {

using testing::ElementsAre;

// A home with popups and a store that sells looks. Each is free once it is owned.
struct StoreVisit : HomeTest {
    void SetUp() override {
        HomeTest::SetUp();
        // Set before the game is made, so that it finds this text and not the shipped one. The
        // choice is unlocked by an unlockable whose last part is the choice's own ID.
        files.texts["WORLD/ChoiceRawPrerequisiteLibrary.json"] = R"({"entries": [
            {"ID": "Collection_Harbour", "UnlockPrerequisites": [{"type": "UnlockableIsObtained",
                "data": {"UnlockableID": "WorldBuilder.Collections.*.*.{ChoiceID}"}}]}]})";
        game = std::make_unique<HomeGame>(files);
        // A list without conditions, used for both requirements of the unlockable, so nothing but
        // Own decides what is owned.
        const auto always = std::make_shared<PrerequisiteList>();
        game->container.Get<UnlockableDataManager>().Tree().BuildFromLibrary(
            {std::make_shared<Unlockable>(Unlockable{"WorldBuilder.Collections.*.*.*", always, always})});
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        // Holds until the end of SetUp, so the objects made below are created with the container
        // of the active scene in place.
        const engine::Container::Scope scope(engine::Scenes::Active().GetContainer());
        ceremonies = std::make_unique<WorldBuilderPendingChoicesUIController>(
            game->container.Get<WorldBuilderPendingChoicesProvider>(), game->controller(), game->changes(),
            game->container.Get<WorldBuilderLibraryProvider>(), game->settings, *popups);
        store = &game->container.Get<PreviewAndApplyWorldBuilderChoicesFromStoreController>();
        tracker = std::make_unique<WorldBuliderStoreSequenceTracker>(game->scene, *store);
    }
    // Takes things down against the order in which they were made: tracker and ceremonies were
    // built on the game's scene, store and services, so they go before it.
    void TearDown() override {
        tracker.reset();
        ceremonies.reset();
        game.reset();
        HomeTest::TearDown();
    }
    // The callback takes itself off when it is called, so an end that comes later is not counted
    // unless OpenStore was called again.
    void OpenStore() {
        tracker->SubscribeToStoreSequenceCompleteEvent(this, [this] {
            ++ends;
            tracker->UnsubscribeFromStoreSequenceCompleteEvent(this);
        });
    }
    void CloseStore() {
        game->scene.CloseShop();
        game->Play(4);
    }
    using Items = PreviewAndApplyWorldBuilderChoicesFromStoreController::Items;
    // Coins stand in front, so GetUnlockablesFromBundle has something to leave out.
    // "STOVE.STOVE_IRON" becomes "WorldBuilder.Collections.Harbour.STOVE.STOVE_IRON", whose last
    // three parts fill the three stars of the pattern in SetUp.
    static Items Bundle(std::initializer_list<const char*> looks) {
        Items bundle{{"Coin", 100}};
        for (const char* look : looks) bundle.push_back({std::string("WorldBuilder.Collections.Harbour.") + look, 1});
        return bundle;
    }
    // Awards the looks and no more; putting them up is left to the Apply calls.
    void Own(const Items& bundle) {
        auto& unlockables = game->container.Get<UnlockableService>();
        for (const std::string& look : store->GetUnlockablesFromBundle(bundle)) unlockables.AwardUnlockable(look);
    }

    std::unique_ptr<HomeGame> game;
    PopupManager* popups = nullptr;
    std::unique_ptr<WorldBuilderPendingChoicesUIController> ceremonies;
    PreviewAndApplyWorldBuilderChoicesFromStoreController* store = nullptr;
    std::unique_ptr<WorldBuliderStoreSequenceTracker> tracker;
    int ends = 0;
};

TEST_F(StoreVisit, PutsUpWhatWasBoughtShowsWhatCouldBeAndIsOverOnce) {
    // Another stove than the one bought is saved, so STOVE_IRON at the end can only come from the
    // purchase.
    game->Saved<WorldBuilderProgressModel>().CurrentSelected["STOVE"] = {"STOVE_TILED", "STOVE", "STOVE_TILED"};
    OpenStore();
    const auto bought = Bundle({"STOVE.STOVE_IRON", "SIGN.SIGN_LANTERN"});
    Own(bought);
    store->ApplyWBChoicesFromNonWBStoreFront(bought);
    store->ApplyWBChoicesFromWBStoreFront(*ceremonies, game->scene);
    // The desk is not owned and is only shown. It is asked for last and has to wait until the
    // bought looks are dealt with.
    store->PreviewWBChoicesFromStoreFront(*ceremonies, game->scene, Bundle({"DESK.DESK_BOAT"}), "");
    CloseStore();

    // The sign has no place yet, and the player is told.
    auto* told = dynamic_cast<WorldBuilderUnavailableChoicePopup*>(popups->CurrentPopup());
    ASSERT_TRUE(told);
    told->OnCloseButtonPressed();
    game->Play(6);
    EXPECT_EQ(game->Shows("STOVE"), "STOVE_IRON");
    EXPECT_EQ(game->Shows("SIGN"), "SIGN_BEFORE");
    // What was bought has left the queue before the preview is looked at.
    EXPECT_FALSE(ceremonies->AreItemsQueuedForWorldBuilder());

    auto* preview = dynamic_cast<WorldBuilderChoicesPreviewPopup*>(popups->CurrentPopup());
    ASSERT_TRUE(preview);
    EXPECT_EQ(game->Shows("DESK"), "DESK_BOAT");
    // The visit isn't over while a preview is open, although the store was closed long ago.
    EXPECT_EQ(ends, 0);
    preview->OnCloseButtonPressed();
    game->Play(1);
    EXPECT_NE(game->Shows("DESK"), "DESK_BOAT");
    EXPECT_EQ(game->scene.shopVisits, 1) << "the store is open again";

    // No end had been counted so far, so the two calls of OpenStore together must bring exactly
    // one. The last CloseStore then finds nobody subscribed.
    OpenStore();
    CloseStore();
    EXPECT_EQ(ends, 1);
    CloseStore();
    EXPECT_EQ(ends, 1);
}

// Two fingers can press "See it at home" and the price together.
TEST_F(StoreVisit, WhatWasBoughtDuringItsPreviewStays) {
    game->Saved<WorldBuilderProgressModel>().CurrentSelected["STOVE"] = {"STOVE_TILED", "STOVE", "STOVE_TILED"};
    const auto bought = Bundle({"STOVE.STOVE_IRON"});
    // The preview is started before the purchase, so the purchase arrives while the preview is
    // under way.
    engine::RoutineRunner::Start(ceremonies->ShowPreviewOfWorldBuilderItems(store->PreviewOf(bought, "")));
    Own(bought);
    store->ApplyWBChoicesFromNonWBStoreFront(bought);
    engine::RoutineRunner::Start(ceremonies->ProcessAllQueuedWorldBuilderItems());
    game->Play(6);
    auto* preview = dynamic_cast<WorldBuilderChoicesPreviewPopup*>(popups->CurrentPopup());
    ASSERT_TRUE(preview);
    // Closing a preview takes its look away again, as with the desk above. Here the same look has
    // been bought meanwhile and must stay.
    preview->OnCloseButtonPressed();
    game->Play(6);
    EXPECT_EQ(game->Shows("STOVE"), "STOVE_IRON");
    EXPECT_TRUE(popups->HasNoActivePopup());
}

TEST_F(StoreVisit, LooksForOnePlaceDontWaitForEachOther) {
    auto& pending = game->container.Get<WorldBuilderPendingChoicesProvider>();
    // Both looks are for the stove; the later one, STOVE_BRICK, has to be what is seen in the end.
    pending.QueueSetToBeApplied({{"STOVE", "STOVE_TILED"}, {"STOVE", "STOVE_BRICK"}}, {});
    int completed = 0;
    engine::RoutineRunner::Start(ceremonies->ProcessAllQueuedWorldBuilderItems([&] { ++completed; }));
    // A second call while the first is at work: the queue is dealt with once, and one of the two
    // callbacks is called, not both.
    engine::RoutineRunner::Start(ceremonies->ProcessAllQueuedWorldBuilderItems([&] { ++completed; }));
    game->Play(6);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(game->Shows("STOVE"), "STOVE_BRICK");
    EXPECT_TRUE(popups->HasNoActivePopup());
}

}  // namespace
}  // namespace Velmora
