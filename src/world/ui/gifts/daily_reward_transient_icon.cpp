/*
 * Checks at the start, on each change of the UI mode and after the popups have closed whether the
 * icon should show, and queues the reward popup on a press.
 */
#include "world/ui/gifts/daily_reward_transient_icon.h"

#include "economy/ui/daily/daily_reward_popup.h"
#include "world/ui/gifts/home_gifts.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(DailyRewardTransientIcon);

void DailyRewardTransientIcon::OnStart() {
    m_ui->OnUIModeUpdated.Add(this, &DailyRewardTransientIcon::ShowWhetherItWaits);
    m_popupManager->OnAllPopupsClosedEvent.Add(this, &DailyRewardTransientIcon::ShowWhetherItWaits);
    // The first state is set here, without waiting for either event.
    ShowWhetherItWaits();
}

void DailyRewardTransientIcon::ShowWhetherItWaits() {
    if (m_icon) m_icon->SetActive(m_gifts->IsGiftOfTheDayWaiting());
}

void DailyRewardTransientIcon::OnPressed() {
    // A press while a popup is active is dropped, not queued.
    if (!m_popupManager->HasNoActivePopup()) return;
    m_popupManager->Enqueue<DailyRewardPopup>(
        [](DailyRewardPopup& popup) { popup.SetLaunchContext("transient_icon"); });
}

}  // namespace Velmora
