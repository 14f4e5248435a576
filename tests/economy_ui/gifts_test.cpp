/*
 * Follows gifts from the moment they are queued to the moment their ceremony ends. The items enter
 * the inventory as soon as the gift is queued, while the top menu keeps its old number until they
 * land, so the tests compare the two. Queued ceremonies come one at a time, wait for taps to open
 * and to finish, and report their end through a callback that raises the completed counter. Locked
 * rewards are the exception, given only after an advert.
 */
#include "economy/ui/gifts/gift_award_placeholder_popup.h"

#include <gmock/gmock.h>

#include "economy/player/economy_models.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "support/willing_adverts.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

struct Gifts : GameWithPlayer {
    Gifts() : menu(project.Get<UI::TopMenuController>().GetTopMenu()) {
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
    }
    void Enqueue(std::vector<ItemInformation> rewards) {
        GiftAwardPlaceholderPopup::EnqueueGift(*popups, {.rewards = std::move(rewards), .textKey = "T[GIFT]"},
                                               [this] { ++completed; });
    }
    // Null means that no ceremony is on the screen; a queued gift has none until its turn comes.
    GiftAwardController* Ceremony() const {
        for (const engine::Object* root : engine::Scenes::Active().Roots()) {
            if (auto* found = root->GetInChildren<GiftAwardController>()) return found;
        }
        return nullptr;
    }
    int Shown(const char* type) const { return menu.FindView(type)->TotalCurrency(); }

    UI::TopMenuView& menu;
    PopupManager* popups = nullptr;
    int completed = 0;
};

TEST_F(Gifts, AreThePlayersBeforeTheyOpenAndShownWhenTheyLand) {
    Enqueue({{"Coin", 100}, {"BoostM3InGameRemoveOne", 1}, {"Heart", 1}});
    // This is read after the gift was queued, so it already counts the new boost; the ceremony
    // must not add another.
    const int boosts = *Inventory().TryGetItemQuantity("BoostM3InGameRemoveOne");
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), 600);
    EXPECT_EQ(Inventory().TryGetItemQuantity("Heart"), 6);
    Play(20);
    ASSERT_TRUE(Ceremony()) << "it must wait for the player";
    Ceremony()->OnTapped();
    Play(20);
    ASSERT_TRUE(Ceremony()) << "he wants to see what is in it";
    EXPECT_TRUE(menu.FindView("Coin")->IsVisible());
    // The player began with 500 and has 600 by now, but the coins haven't landed yet.
    EXPECT_EQ(Shown("Coin"), 500);
    Ceremony()->OnTapped();
    Play(3);
    EXPECT_FALSE(Ceremony());
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(Shown("Coin"), 600);
    EXPECT_FALSE(menu.FindView("Coin")->IsVisible()) << "it wasn't there before";
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), 600) << "given once";
    EXPECT_EQ(Inventory().TryGetItemQuantity("BoostM3InGameRemoveOne"), boosts);
    EXPECT_TRUE(popups->HasNoActivePopup());
}

TEST_F(Gifts, HurryForAnImpatientPlayerAndComeOneAfterAnother) {
    Enqueue({{"Coin", 100}});
    Enqueue({{"Coin", 10}});
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), 610);
    double seconds = 0;
    // The limit of 10 seconds ends the loop if the gift never completes.
    for (; completed < 1 && seconds < 10; seconds += k_frame) {
        if (Ceremony()) Ceremony()->OnTapped();
        Play(k_frame / 2);
    }
    EXPECT_LT(seconds, 1.5);
    Play(0.1);
    ASSERT_TRUE(Ceremony());
    EXPECT_EQ(Ceremony()->PossibleRewards().front().Quantity, 10);
    // 500 and the first gift make 600, while the inventory already stands at 610.
    EXPECT_EQ(Shown("Coin"), 600) << "the second gift is still to come";
}

TEST_F(Gifts, ShowOnlyWhatThePlayerGot) {
    // Moon is nothing the player can be given, so there is nothing to show and the callback runs
    // within the call. Next to coins it is just left out.
    Enqueue({{"Moon", 1}});
    EXPECT_EQ(completed, 1) << "whoever waits goes on";
    EXPECT_TRUE(popups->HasNoActivePopup());
    Enqueue({{"Moon", 1}, {"Coin", 10}});
    ASSERT_TRUE(Ceremony());
    EXPECT_EQ(Ceremony()->PossibleRewards(), (std::vector<ItemInformation>{{"Coin", 10}}));
}

TEST_F(Gifts, GiveTheLockedPartOnlyForAnAdvert) {
    WillingAdverts adverts;
    project.Instance(adverts).As<IAdvertisementService>();
    const int boosts = *Inventory().TryGetItemQuantity("BoostM3InGameRemoveOne");
    // Both rounds give 100 coins, 500 + 200 = 700, but only the second, with the advert watched,
    // gives the boost and raises DailyCount to 1.
    for (const bool isWatched : {false, true}) {
        SCOPED_TRACE(isWatched);
        GiftAwardUtils::Award(
            {.rewards = {{"Coin", 100}}, .textKey = "T[GIFT]", .adLockedRewards = {{"BoostM3InGameRemoveOne", 1}}},
            [this] { ++completed; });
        Play(3);
        Ceremony()->OnTapped();
        Play(3);
        auto* unlock = Ceremony()->GetObject().GetInChildren<GiftUnlockButton>();
        unlock->OnPressed();
        // A second press must not start a second advert, nor may the tap end the ceremony while
        // the advert runs: two rounds show 2 adverts.
        unlock->OnPressed();
        Ceremony()->OnTapped();
        Play(1);
        ASSERT_TRUE(Ceremony()) << "he looks at the advert";
        adverts.Finish(isWatched);
        EXPECT_EQ(Inventory().TryGetItemQuantity("BoostM3InGameRemoveOne"), boosts + (isWatched ? 1 : 0));
        Ceremony()->OnTapped();
        Play(3);
        EXPECT_FALSE(Ceremony());
    }
    EXPECT_EQ(completed, 2);
    EXPECT_EQ(adverts.shown.size(), 2u);
    EXPECT_EQ(Inventory().TryGetItemQuantity("Coin"), 700);
    EXPECT_EQ(project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<RewardAdDataModel>().DailyCount, 1);
}

TEST_F(Gifts, ThatBreakOffGiveTheScreenBack) {
    auto* ceremony = GiftAwardController::Create(GiftAwardPopupType::Default);
    ceremony->Setup({{"Coin", 10}});
    // The exception comes in the middle of the ceremony. It has to be caught and logged, and the
    // ceremony must still be removed and report its end, or the caller would wait for ever.
    ceremony->OnEnterAnimationFinished = [] { throw std::runtime_error("no lid"); };
    ceremony->CeremonyComplete.Add(this, [this] { ++completed; });
    const engine::LogCapture log;
    ceremony->RunCeremony();
    Play(3);
    EXPECT_TRUE(log.Has("no lid"));
    EXPECT_FALSE(Ceremony());
    EXPECT_EQ(completed, 1) << "whoever waits goes on";
}

TEST_F(Gifts, ComeInAllBoxesAndWithoutOne) {
    const engine::LogCapture log;
    // The loop stops at the type named here, so one added after it isn't tested until this bound
    // moves.
    for (int type = 0; type <= static_cast<int>(GiftAwardPopupType::SeasonPassNakedRewardsNoBounce); ++type) {
        SCOPED_TRACE(type);
        completed = 0;
        auto* ceremony = GiftAwardController::Create(static_cast<GiftAwardPopupType>(type));
        ASSERT_TRUE(ceremony);
        ceremony->Setup({{"Coin", 10}, {"Heart", 1}});
        ceremony->StartPosition = engine::Vec3{300, 200, 0};
        ceremony->CeremonyComplete.Add(this, [this] { ++completed; });
        ceremony->RunCeremony();
        const auto reward = [ceremony](std::size_t index) -> const engine::Object& {
            const auto& slots = ceremony->GetObject().FindChild("Row")->Children();
            return *slots[index]->Get<GiftAwardItemController>()->RewardRoot();
        };
        Play(2);
        // Some open by themselves.
        if (!reward(0).IsActive()) {
            ceremony->OnTapped();
            Play(2);
        }
        const engine::Rect first = reward(0).WorldBounds();
        EXPECT_GE(reward(1).WorldBounds().x, first.x + first.width) << "each has a place of its own";
        ceremony->OnTapped();
        Play(3);
        EXPECT_EQ(completed, 1);
    }
    // The log is checked before the unknown type is tried, so what Create does with 99 can't
    // disturb it.
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
    EXPECT_FALSE(GiftAwardController::Create(static_cast<GiftAwardPopupType>(99))) << "a number of the next version";
}

// However many things there are, the player sees each of them, between the title and the box.
TEST_F(Gifts, OfManyThingsStayOnTheScreen) {
    for (const int count : {1, 6, 7, 13, 24}) {
        SCOPED_TRACE(count);
        std::vector<ItemInformation> things;
        // The item is the same and only the amounts differ, yet each entry must keep a slot of its
        // own instead of being added up.
        for (int i = 0; i < count; ++i) things.push_back({"Coin", i + 1});
        auto* ceremony = GiftAwardController::Create(GiftAwardPopupType::Default);
        ceremony->Setup(things);
        ceremony->RunCeremony();
        Play(3);
        ceremony->OnTapped();
        Play(5);
        const engine::Rect view = engine::Camera::Main()->WorldView();
        const auto& shown = ceremony->GetObject().FindChild("Row")->Children();
        ASSERT_EQ(std::ssize(shown), count);
        for (const auto& thing : shown) {
            const engine::Rect place = thing->Get<GiftAwardItemController>()->RewardRoot()->WorldBounds();
            EXPECT_GE(place.x, view.x);
            EXPECT_LE(place.x + place.width, view.x + view.width);
            // y grows upwards, so this is the top edge: in a view from 0 to 1000 it may reach 880.
            EXPECT_LE(place.y + place.height, view.y + view.height * 0.88f) << "there stands the title";
        }
        ceremony->OnTapped();
        Play(5);
    }
}

}  // namespace
}  // namespace Velmora
