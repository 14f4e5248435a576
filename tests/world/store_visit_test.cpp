#include <gtest/gtest.h>

#include "home_game.h"
#include "world/choices/world_bulider_store_sequence_tracker.h"

namespace Velmora {
namespace {

using StoreVisit = HomeTest;

TEST_F(StoreVisit, IsOverOnceWhateverWasShownAndBought) {
    HomeGame game(files);
    auto& store = game.container.Get<PreviewAndApplyWorldBuilderChoicesFromStoreController>();
    WorldBuliderStoreSequenceTracker tracker(game.scene, store);
    int ends = 0;
    const auto open = [&] {
        tracker.SubscribeToStoreSequenceCompleteEvent(&game, [&] {
            ++ends;
            tracker.UnsubscribeFromStoreSequenceCompleteEvent(&game);
        });
    };
    open();
    game.scene.CloseShop();
    EXPECT_EQ(ends, 1);

    open();
    store.OnPreviewOrApplyBegan(false);
    game.scene.CloseShop();
    open();  // behind a preview the store opens again
    store.OnPreviewOrApplyEnded(false);
    store.OnPreviewOrApplyBegan(true);
    game.scene.CloseShop();
    EXPECT_EQ(ends, 1);
    store.OnPreviewOrApplyEnded(true);
    EXPECT_EQ(ends, 2);
    game.scene.CloseShop();
    EXPECT_EQ(ends, 2);
}

}  // namespace
}  // namespace Velmora
