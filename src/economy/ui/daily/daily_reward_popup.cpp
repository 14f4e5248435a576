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
    m_timerView->TimerExpiredEvent.RemoveAll(this);
    m_timerView->TimerExpiredEvent.Add(this, [this] { ShowOffer(true); });
    m_timerView->Setup(m_dailyRewardSystem->GetResetTime());
}

void DailyRewardPopup::ShowOffer(bool isDue) {
    m_offer->SetActive(isDue);
    m_waiting->SetActive(!isDue);
}

void DailyRewardPopup::OnOkPressed() {
    if (IsDismissing()) return;
    const auto reward = m_dailyRewardSystem->TryTakeReward();
    if (!reward) return;
    SetConsumeContext("reward_taken");
    // The player has it already; the ceremony follows as soon as this popup has closed.
    GiftAwardPlaceholderPopup::EnqueueGift(*manager, {.rewards = {*reward},
                                                      .textKey = "T[DAILY_GIFT]",
                                                      .type = GiftAwardPopupType::DailyReward,
                                                      .isCredited = true,
                                                      .occasion = ItemReceivedSignal::k_dailyReward});
    Dismiss();
}

void DailyRewardPopup::OnCloseButtonPressed() {
    if (!IsPossibleToClosePopup()) return;
    if (m_dailyRewardSystem->IsDailyRewardActive()) m_dailyRewardSystem->Decline();
    AbstractPopupController::OnCloseButtonPressed();
}

}  // namespace Velmora
