/*
 * Reports a gift to analytics, then gives and shows it through a ceremony, or only gives it when
 * no ceremony can be created. The ceremony is fully prepared before it runs: rewards, unlock
 * callback, texts, start and the places where the rewards fly. Rewards behind an advert are
 * reported separately, once they are unlocked.
 */
#include "economy/ui/gifts/gift_award_utils.h"

#include "analytics/signals/event_signals.h"
#include "engine/base/signal_bus.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// Fires one signal per reward. A gift of 200 k_coin with something locked gives CoinAdded 200,
// AdOffered true and AdWatched false; when the locked part is unlocked, its rewards follow with
// both flags true.
void Tell(const GiftAward& gift, const std::vector<ItemInformation>& rewards, bool wasAdWatched,
          engine::SignalBus& signals) {
    if (gift.occasion.empty()) return;
    for (const ItemInformation& reward : rewards) {
        signals.Fire(ItemReceivedSignal{.Type = gift.occasion,
                                        .CoinAdded = reward.ItemID == ItemBankTypes::k_coin ? reward.Quantity : 0,
                                        .Item = reward.ItemID,
                                        .Quantity = reward.Quantity,
                                        .AdOffered = wasAdWatched || !gift.adLockedRewards.empty(),
                                        .AdWatched = wasAdWatched});
    }
}

}  // namespace

void GiftAwardUtils::Award(GiftAward gift, std::function<void()> onComplete) {
    engine::Container& container = engine::Scenes::Active().GetContainer();
    auto& signals = container.Get<engine::SignalBus>();
    Tell(gift, gift.rewards, gift.isForAdvert, signals);
    GiftAwardController* ceremony = GiftAwardController::Create(gift.type);
    if (!ceremony) {
        // What was promised is given, seen or not.
        Player& player = container.Get<PlayerProvider>().Player();
        // Last use of the rewards, so they can be moved; a gift credited earlier, as by
        // EnqueueGift, only needs its views synced.
        if (!gift.isCredited) player.AddRewards(std::move(gift.rewards), false);
        player.Inventory().SyncAllViewsWithInventory();
        if (onComplete) onComplete();
        return;
    }
    ceremony->Setup(gift.rewards, gift.adLockedRewards);
    // Holds its own copy of the gift, as this may run long after Award has returned. The signal
    // bus is held by reference and must outlive the ceremony.
    ceremony->OnUnlocked = [gift, &signals] { Tell(gift, gift.adLockedRewards, true, signals); };
    ceremony->SetRewardText(gift.textKey, gift.descriptionKey);
    ceremony->StartPosition = gift.startPosition;
    const UI::TopMenuView& topMenu = container.Get<UI::TopMenuController>().GetTopMenu();
    const auto* settings = container.Find<GiftAwardSettings>();
    // The locked ones get their targets too, since they may be unlocked while the ceremony runs.
    for (const auto* rewards : {&gift.rewards, &gift.adLockedRewards}) {
        for (const ItemInformation& reward : *rewards) SetEscapeAnimationInfo(*ceremony, reward, topMenu, settings);
    }
    if (!gift.isCredited) ceremony->TryCreditPendingAwardsToPlayerInventory();
    // Added before RunCeremony, so that even an end that comes at once is heard.
    if (onComplete) ceremony->CeremonyComplete.Add(ceremony, std::move(onComplete));
    ceremony->RunCeremony();
}

// An icon in the top menu wins over the settings. Without one, ids starting with "BoostM3" go to
// the bottom right and others to the bottom left; where no settings are bound either, the info is
// passed on without a target.
void GiftAwardUtils::SetEscapeAnimationInfo(GiftAwardController& ceremony, const ItemInformation& reward,
                                            const UI::TopMenuView& topMenu, const GiftAwardSettings* settings) {
    RewardAnimationInfo info;
    if (engine::Object* icon = topMenu.GetViewIconTransform(reward.ItemID)) {
        info = {.target = icon, .height = icon->WorldBounds().height, .scalesQuantityLabel = true};
    } else if (settings) {
        info.target =
            reward.ItemID.starts_with("BoostM3") ? settings->BottomRightTarget() : settings->BottomLeftTarget();
    }
    ceremony.SetEscapeAnimationInfo(reward.ItemID, std::move(info));
}

}  // namespace Velmora
