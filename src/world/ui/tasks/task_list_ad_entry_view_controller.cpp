/*
 * Offers an advert beside the tasks and runs one viewing at a time. OnPressed locks the list and
 * starts the advert. Its reward callback credits the item and notes it in m_won, and its end
 * callback leads to OnAdEnded, which unlocks the list and either offers again or presents the
 * gift.
 */
#include "world/ui/tasks/task_list_ad_entry_view_controller.h"

#include "economy/ui/gifts/gift_award_utils.h"

namespace Velmora {

REGISTER_COMPONENT(TaskListAdEntryViewController);

void TaskListAdEntryViewController::OnCreated() {
    if (m_adverts) m_adverts->OnAdArrived.Add(this, &TaskListAdEntryViewController::Offer);
    Offer();
}

void TaskListAdEntryViewController::Offer() {
    GetObject().SetActive(m_adverts && m_adverts->CanOffer(AdPlacements::TaskUi));
}

void TaskListAdEntryViewController::OnPressed() {
    // Further presses are dropped until OnAdEnded clears the flag.
    if (std::exchange(m_isWatching, true)) return;
    // Another finger must not begin a task meanwhile.
    SetListInteractive(false);
    m_adverts->ShowRewardedAd(
        AdPlacements::TaskUi,
        [self = engine::Ref(this), &players = m_playerProvider.Get()](const ItemInformation& reward) {
            // The player is paid even if this entry is gone by now, which is why the provider is
            // captured apart from self.
            players.Player().AddRewards({reward}, false);
            if (self) self->m_won = reward;
        },
        [self = engine::Ref(this)](bool wasWatched) {
            if (self) self->OnAdEnded(wasWatched);
        });
}

void TaskListAdEntryViewController::SetListInteractive(bool isInteractive) {
    if (auto* hub = GetObject().GetInParents<AbstractPopupController>()) hub->SetIsInteractive(isInteractive);
}

// The tasks make room for the gift, and come back behind it.
void TaskListAdEntryViewController::OnAdEnded(bool wasWatched) {
    m_isWatching = false;
    SetListInteractive(true);
    if (!wasWatched || !m_won) return Offer();
    GetObject().SetActive(false);
    m_popupManager->Hide();
    // isCredited is set because the reward callback has already added the item.
    GiftAwardUtils::Award(
        {.rewards = {*m_won}, .textKey = "T[POSTER_BONUS]", .type = GiftAwardPopupType::Coins, .isCredited = true},
        [popups = engine::Ref(&m_popupManager.Get())] {
            if (popups) popups->Show();
        });
}

}  // namespace Velmora
