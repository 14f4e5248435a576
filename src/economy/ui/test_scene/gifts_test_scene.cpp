/*
 * Puts sample gifts and popups on the popup queue on demand, with the gifts' rewards written out
 * in the code. On creation the scene object registers itself in the scene's container as the
 * waiting pastime, and it withdraws that when destroyed. On start a routine loads the player's
 * items, hands the item manager to its provider and only then has the top menu show its items.
 */
#include "economy/ui/test_scene/gifts_test_scene.h"

#include "economy/inventory/item_manager.h"
#include "economy/ui/daily/daily_reward_popup.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "economy/ui/refills/energy_popup.h"
#include "economy/ui/refills/lives_popup.h"
#include "economy/ui/stars/out_of_stars_popup.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(GiftsTestScene);

void GiftsTestScene::OnCreated() { GetObject().GetScene().GetContainer().Instance(*this).As<IWaitingPastime>(); }

void GiftsTestScene::OnDestroyed() {
    // The container must not go on handing out this object after its end, so both bindings are
    // withdrawn here.
    engine::Container& container = GetObject().GetScene().GetContainer();
    container.Unbind<IWaitingPastime>();
    container.Unbind<GiftsTestScene>();
}

// The start-up, which was left out, would have loaded what the player has.
void GiftsTestScene::OnStart() {
    // The scene comes in as a parameter, not as a capture: a coroutine keeps its parameters in its
    // own frame, while captures stay in the lambda object, which is gone once this statement ends.
    StartRoutine([](GiftsTestScene& self) -> engine::Routine {
        const auto items = std::make_shared<ItemManager>(self.m_playerProvider->Player().Identifier());
        const engine::Task<> loading = items->ReloadData();
        // Holding the task by reference works because it lives in the routine's frame, which
        // outlasts the wait.
        const auto untilLoaded = engine::Until([&loading] { return loading.IsDone(); });
        co_await untilLoaded;
        // Comes after the wait, so that nobody is given a manager from here whose items are still
        // loading.
        self.m_itemManagerProvider->SetItemManager(items);
        using enum UI::TopMenuItems;
        self.m_topMenu->GetTopMenu().SetItemStateUsingAnimation(Lives | Coins | Stars | Energy, true);
    }(*this));
}

void GiftsTestScene::OpenGift(const std::string& type) {
    using Reward = std::vector<ItemInformation>;
    static const std::map<std::string, Reward> gifts{
        {"Default", {{"Coin", 250}, {"BoostM3PreGameColourBomb", 1}, {"Heart", 1}}},
        {"Type2", {{"Coin", 1000}, {"Star", 1}, {"Energy", 40}, {"BoostM3InGameRemoveOne", 2}, {"Heart", 2}}},
        {"HOGMastery", {{"Coin", 150}, {"BoostM3InGameFreeSwap", 1}}},
        {"HOGMasteryFullMastered", {{"Coin", 600}, {"BoostM3PreGameColourBombUnlimited", 1800}}},
        {"Lives", {{"Heart", 1}}},
        {"Coins", {{"Coin", 500}}},
        {"DailyReward", {{"Energy", 30}}},
        {"ZuvodoReZozovuRazevirure", {{"Coin", 1500}, {"BoostM3PreGameColourBomb", 3}, {"BoostM3InGameRemoveOne", 3}}},
        {"TokenShopEventDefault", {{"Coin", 300}, {"BoostM3InGameFreeSwap", 1}}},
        {"TokenShopEventType2", {{"Coin", 800}, {"BoostM3PreGameColourBombUnlimited", 3600}}},
        {"PremiumPass", {{"Coin", 100}}},
        {"SeasonPassEventFreeGiftbox", {{"Coin", 200}, {"Heart", 1}}},
        {"SeasonPassEventPremiumGiftbox", {{"Coin", 600}, {"Energy", 40}, {"BoostM3InGameRemoveMultiple", 1}}},
        {"SeasonPassNakedRewards", {{"Coin", 150}, {"BoostM3PreGameLineAreaBombs", 1}}},
        {"SeasonPassNakedRewardsNoBounce", {{"Coin", 150}}}};
    // A name that is not in the table makes at() throw std::out_of_range, so a new box needs a row
    // above, even if the enum knows it already.
    GiftAward gift{.rewards = gifts.at(type), .textKey = "T[GIFT]"};
    // The same name also picks the look; one that is no value of the enum gets the default look
    // but keeps the rewards of its row.
    gift.type = engine::EnumFromName<GiftAwardPopupType>(type).value_or(GiftAwardPopupType::Default);
    GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager, std::move(gift));
}

void GiftsTestScene::OpenLockedGift() {
    GiftAwardPlaceholderPopup::EnqueueGift(*m_popupManager, {.rewards = {{"Coin", 250}, {"Heart", 1}},
                                                             .textKey = "T[CHAPTER_GIFT]",
                                                             .adLockedRewards = {{"BoostM3InGameRemoveOne", 1}}});
}

void GiftsTestScene::ShowLives() { m_popupManager->Enqueue<LivesPopup>(); }
void GiftsTestScene::ShowEnergy() { m_popupManager->Enqueue<EnergyPopup>(); }
void GiftsTestScene::ShowOutOfStars() { m_popupManager->Enqueue<OutOfStarsPopup>(); }
void GiftsTestScene::ShowDailyReward() { m_popupManager->Enqueue<DailyRewardPopup>(); }

void GiftsTestScene::ShowPopup(const std::string& path) {
    const ExtendedPopupFactory<AbstractPopupController> factory(GetObject().GetScene().GetContainer(), path);
    // The factory may give no popup, and then nothing is queued.
    if (auto* popup = factory.Create()) m_popupManager->EnqueuePopup(*popup);
}

void GiftsTestScene::AddCoins() {
    m_playerProvider->Player().Inventory().AddItemToInventory(ItemBankTypes::k_coin, 1000, true);
}

}  // namespace Velmora
