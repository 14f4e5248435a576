/*
 * Offers the locked part of a gift for an advert. Offer stores the rewards and the callback and
 * brings the button in; a press shows the advert, whose reward callback credits the player, and
 * OnAdEnded then withdraws the button and tells the owner.
 */
#include "economy/ui/gifts/gift_unlock_button.h"

#include <algorithm>

namespace Velmora {

REGISTER_COMPONENT(GiftUnlockButton);

namespace {

// One boost gives B[UNLOCK_BONUS], a boost together with coins B[UNLOCK_EXTRAS]. An empty list
// counts as boosts, because all_of holds for it.
const char* TextFor(const std::vector<ItemInformation>& rewards) {
    const bool areBoosts = std::ranges::all_of(
        rewards, [](const ItemInformation& reward) { return reward.ItemID.starts_with("BoostM3"); });
    if (areBoosts) return rewards.size() < 2 ? "B[UNLOCK_BONUS]" : "B[UNLOCK_BONUSES]";
    return rewards.size() < 2 ? "B[UNLOCK_EXTRA]" : "B[UNLOCK_EXTRAS]";
}

}  // namespace

bool GiftUnlockButton::IsPossible(engine::Container& container) {
    auto* adverts = container.Find<IAdvertisementService>();
    return adverts && container.Get<RewardAdLimits>().IsAvailable() && adverts->CanOffer(AdPlacements::TaskBar);
}

void GiftUnlockButton::Offer(std::vector<ItemInformation> lockedRewards, std::function<void()> onUnlocked) {
    // Reads the list before it is moved away below.
    m_text->Populate(TextFor(lockedRewards));
    m_lockedRewards = std::move(lockedRewards);
    m_onUnlocked = std::move(onUnlocked);
    Get<UI::UIAnimatedGameComponent>()->Present();
}

void GiftUnlockButton::Withdraw() {
    m_lockedRewards.clear();
    Get<UI::UIAnimatedGameComponent>()->Dismiss();
}

void GiftUnlockButton::OnPressed() {
    // m_isWatching stays set until OnAdEnded, so a second press can't start another advert.
    if (m_lockedRewards.empty() || std::exchange(m_isWatching, true)) return;
    m_adverts->ShowAd(
        AdPlacements::TaskBar,
        [rewards = m_lockedRewards, &players = m_playerProvider.Get(), &limits = m_limits.Get()] {
            players.Player().AddRewards(rewards, false);
            limits.Consume();
        },
        [self = engine::Ref(this)](bool wasWatched) {
            if (self) self->OnAdEnded(wasWatched);
        });
}

void GiftUnlockButton::OnAdEnded(bool wasWatched) {
    m_isWatching = false;
    // The offer stays as it was, and the player can press again.
    if (!wasWatched) return;
    Withdraw();
    // Called unchecked, so Offer needs a real callback.
    m_onUnlocked();
}

}  // namespace Velmora
