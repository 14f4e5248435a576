/*
 * Shows either the gift that is due or a countdown to the next one, and hands a taken gift over to
 * the gift popup. Launch asks the reward system which of the two applies; when the countdown ends,
 * the view switches to the offer by itself. Pressing OK takes the reward directly or through an
 * advert, and both ways end in ShowGift, which queues the gift and closes this popup.
 */
#include "economy/ui/daily/daily_reward_popup.h"

#include "analytics/signals/event_signals.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"

namespace Velmora {

REGISTER_COMPONENT(DailyRewardPopup);

void DailyRewardPopup::Launch() {
    AbstractPopupController::Launch();
    UpdateContinueButtonView();
}

void DailyRewardPopup::UpdateContinueButtonView() {
    const bool isDue = m_dailyRewardSystem->IsDailyRewardActive();
    ShowOffer(isDue);
    if (isDue) return;
    // Old handlers go first, so that a repeated launch doesn't leave two of them on the same
    // timer.
    m_timerView->TimerExpiredEvent.RemoveAll(this);
    m_timerView->TimerExpiredEvent.Add(this, [this] { ShowOffer(true); });
    m_timerView->Setup(m_dailyRewardSystem->GetResetTime());
}

void DailyRewardPopup::ShowOffer(bool isDue) {
    m_offer->SetActive(isDue);
    m_waiting->SetActive(!isDue);
    if (const auto next = m_dailyRewardSystem->PeekNextReward()) m_next->Setup(*next, m_icons->GetSprite(next->ItemID));
    // Once set, this stays set for the life of the popup, even if adverts are switched off later.
    m_wasAdOffered |= isDue && IsForAdvert();
}

void DailyRewardPopup::OnOkPressed() {
    if (IsDismissing()) return;
    // Whether an advert is needed is asked again at the press, so the answer can differ from the
    // one at the time of the offer.
    if (!IsForAdvert()) return ShowGift(m_dailyRewardSystem->TryTakeReward(), false);
    SetIsInteractive(false);
    // Both callbacks share this slot: the first fills it, the second reads it. If the first never
    // runs it stays empty, ShowGift does nothing, and the popup remains open and usable.
    const auto reward = std::make_shared<std::optional<ItemInformation>>();
    // The reward is taken through the reward system and not through the popup, so it doesn't
    // depend on the popup still being there. Only the second callback needs the popup, and checks
    // for it.
    m_adverts->ShowAd(
        AdPlacements::GiftPost, [reward, &gifts = m_dailyRewardSystem.Get()] { *reward = gifts.TryTakeReward(); },
        [reward, self = engine::Ref(this)](bool) {
            if (!self) return;
            self->SetIsInteractive(true);
            self->ShowGift(*reward, true);
        });
}

void DailyRewardPopup::ShowGift(const std::optional<ItemInformation>& reward, bool isForAdvert) {
    if (!reward) return;
    SetConsumeContext(isForAdvert ? "ad_watched" : "reward_taken");
    // The player has it already; the ceremony follows as soon as this popup has closed.
    GiftAwardPlaceholderPopup::EnqueueGift(*manager, {.rewards = {*reward},
                                                      .textKey = "T[DAILY_GIFT]",
                                                      .type = GiftAwardPopupType::DailyReward,
                                                      .isCredited = true,
                                                      .occasion = ItemReceivedSignal::k_dailyReward,
                                                      .isForAdvert = isForAdvert});
    Dismiss();
}

void DailyRewardPopup::OnCloseButtonPressed() {
    if (!IsPossibleToClosePopup()) return;
    // Closing while a gift is due counts as declining it; during the countdown there is nothing to
    // decline.
    if (m_dailyRewardSystem->IsDailyRewardActive()) m_dailyRewardSystem->Decline();
    AbstractPopupController::OnCloseButtonPressed();
}

}  // namespace Velmora
