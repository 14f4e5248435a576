/*
 * Plays the daily gift popup through being accepted, paid for with an advert, and declined.
 * Pressing OK claims the gift at once, or after the advert when one is offered; the opening that
 * follows only shows what the player already has. The tests let time pass with Play before they
 * look at what is on the screen.
 */
#include "economy/ui/daily/daily_reward_popup.h"

#include "analytics/signals/event_signals.h"
#include "core/popups/popup_manager.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "support/willing_adverts.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

struct DailyGift : GameWithPlayer {
    // The Ref turns false when the popup is destroyed, which the tests use to see that it has
    // closed.
    engine::Ref<DailyRewardPopup> Open() {
        const engine::Ref<DailyRewardPopup> popup = popups->Enqueue<DailyRewardPopup>();
        Play(1);
        return popup;
    }
    static bool IsOffered(const DailyRewardPopup& popup) {
        return popup.GetObject().FindChild("Panel/Content/Offer")->IsActive();
    }
    PopupManager* popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
    DailyRewardSystem& gifts = project.Get<DailyRewardSystem>();
};

TEST_F(DailyGift, OpensOnceAndThenTellsOfTheNextOne) {
    const ItemInformation gift = *gifts.PeekReward();
    const int before = *Inventory().TryGetItemQuantity(gift.ItemID);
    auto popup = Open();
    EXPECT_TRUE(IsOffered(*popup));
    popup->OnOkPressed();
    // No time passes between the two presses, and the second must not give the gift again.
    popup->OnOkPressed();
    EXPECT_EQ(Inventory().TryGetItemQuantity(gift.ItemID), before + gift.Quantity);
    Play(4);
    EXPECT_FALSE(popups->HasNoActivePopup()) << "the player looks at his gift";
    for (const engine::Object* root : engine::Scenes::Active().Roots()) {
        if (auto* ceremony = root->GetInChildren<GiftAwardController>()) ceremony->OnTapped();
    }
    Play(3);
    EXPECT_TRUE(popups->HasNoActivePopup());
    EXPECT_EQ(Inventory().TryGetItemQuantity(gift.ItemID), before + gift.Quantity);

    popup = Open();
    // The popup still opens after the claim, but it offers nothing and OK gives nothing.
    EXPECT_FALSE(IsOffered(*popup));
    popup->OnOkPressed();
    EXPECT_EQ(Inventory().TryGetItemQuantity(gift.ItemID), before + gift.Quantity);
}

TEST_F(DailyGift, CanStandBehindAnAdvert) {
    WillingAdverts adverts;
    project.Instance(adverts).As<IAdvertisementService>();
    struct Accounts : engine::Tracked {
        std::vector<ItemReceivedSignal> received;
    } told;
    project.Get<engine::SignalBus>().Subscribe<ItemReceivedSignal>(
        &told, [&told](const ItemReceivedSignal& signal) { told.received.push_back(signal); });
    const auto popup = Open();
    EXPECT_TRUE(popup->IsAdOffered());
    popup->OnOkPressed();
    adverts.Finish(false);
    // An advert that wasn't finished leaves the gift unclaimed, and the same popup can be pressed
    // again.
    EXPECT_TRUE(gifts.IsDailyRewardActive());
    popup->OnOkPressed();
    adverts.Finish(true);
    EXPECT_FALSE(gifts.IsDailyRewardActive());
    Play(2);
    EXPECT_FALSE(popup) << "the gift opens";
    // The failed advert sent no signal, so there is one for two presses.
    ASSERT_EQ(told.received.size(), 1u);
    EXPECT_TRUE(told.received[0].AdOffered && told.received[0].AdWatched);
}

TEST_F(DailyGift, LeavesThePlayerAloneWhenHeDeclines) {
    const auto popup = Open();
    EXPECT_FALSE(gifts.IsWithinCancelPeriod());
    popup->OnCloseButtonPressed();
    Play(1);
    EXPECT_FALSE(popup);
    // Declining starts the cancel period without using up the gift.
    EXPECT_TRUE(gifts.IsWithinCancelPeriod());
    EXPECT_TRUE(gifts.IsDailyRewardActive()) << "it is still his";
}

}  // namespace
}  // namespace Velmora
