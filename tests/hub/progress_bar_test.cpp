/*
 * Tests a progress bar that shows a gift at each reward threshold it passes. The fixture registers
 * the thumbnails and creates the popup layer before it builds the bar. A test then places rewards,
 * moves the bar with UpdateProgress and lets time pass with Play, so that the animation runs and
 * gifts open. Coins reach the inventory before the player sees a gift, so the first test checks
 * the two separately.
 */
#include "economy/ui/gifts/gift_award_controller.h"
#include "ui/game_with_player.h"
#include "world/story/chapter_settings.h"
#include "world/ui/progress/progressbar_ui_controller.h"

namespace Velmora {
namespace {

struct ProgressBar : GameWithPlayer {
    ProgressBar() {
        thumbnails.ProgressRewardThumbnails["Box"] = "Prefabs/UI/WorldBuilder/ProgressGift";
        project.Instance(thumbnails);
        engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        bar = Make(R"({"extends": "Controls/SlidingBar", "ProgressbarUIController": {"sliderController": "."}})")
                  .Get<ProgressbarUIController>();
    }
    static ProgressReward Coins(float threshold, int amount) { return {threshold, "Box", {{"Coin", amount}}}; }
    std::vector<ProgressbarMarkerMono*> Markers() const {
        return bar->GetObject().GetAll<ProgressbarMarkerMono>(false);
    }
    GiftAwardController* Gift() const {
        for (const engine::Object* root : engine::Scenes::Active().Roots()) {
            if (auto* found = root->GetInChildren<GiftAwardController>()) return found;
        }
        return nullptr;
    }
    void OpenGift() {
        // Gift is looked up anew for every tap, since playing on may have removed the last one.
        // The limit of 20 taps makes a gift that never closes fail the test instead of hanging it.
        for (int i = 0; i < 20 && Gift(); ++i) {
            Gift()->OnTapped();
            Play(0.5);
        }
    }

    ChapterTaskRewardsSettings thumbnails;
    engine::Ref<ProgressbarUIController> bar;
};

TEST_F(ProgressBar, GivesEverythingItPassesBeforeItShowsAnyOfIt) {
    int ends = 0, completed = 0;
    bar->OnGiftAwardEnds.Add(&ends, [&ends] { ++ends; });
    const int before = *Inventory().TryGetItemQuantity("Coin");
    bar->PopulateRewards({Coins(0.25f, 10), Coins(0.5f, 20), Coins(1, 40)});
    ASSERT_EQ(Markers().size(), 3u);
    bar->UpdateProgress(0.6f, {}, [&completed] { ++completed; });
    // 0.6 passes the marks at 0.25 and 0.5, so 10 + 20 coins are there before any time is played.
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), before + 30) << "whatever ends the game now";
    Play(3);
    ASSERT_TRUE(Gift());
    EXPECT_EQ(Gift()->PossibleRewards().front().Quantity, 10);
    EXPECT_LT(bar->GetCurrentProgress(), 0.5f) << "it waits for the player";
    OpenGift();
    Play(3);
    EXPECT_EQ(ends, 1);
    OpenGift();
    Play(3);
    EXPECT_FALSE(Gift());
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(ends, 1) << "the last gift ends with the count";
    EXPECT_FLOAT_EQ(bar->GetCurrentProgress(), 0.6f);
    EXPECT_EQ(Markers().size(), 1u) << "the others are gone";
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), before + 30) << "given once";
}

TEST_F(ProgressBar, CanCollectAllGiftsInOneAndLeavesOutWhatLiesBehindIt) {
    // The bar must stand at 0.5 before the rewards are placed: the one at 0.4 then gets no marker,
    // while the one at exactly 0.5 keeps its own.
    bar->ForceUpdateBarVisuals(0.5f);
    bar->PopulateRewards({Coins(0.4f, 5), Coins(0.5f, 10), Coins(0.75f, 20)});
    ASSERT_EQ(Markers().size(), 2u);
    const auto coins = Inventory().TryGetItemQuantity("Coin");
    bar->UpdateProgress(0.5f, {});
    Play(1);
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), coins) << "the player has come no further";
    bar->UpdateProgress(1, {.ShouldCollectRewardsSimultaneously = true});
    Play(3);
    ASSERT_TRUE(Gift());
    EXPECT_FLOAT_EQ(bar->GetCurrentProgress(), 1);
    EXPECT_EQ(Gift()->PossibleRewards(), (std::vector<ItemInformation>{{"Coin", 10}, {"Coin", 20}}));
}

}  // namespace
}  // namespace Velmora
