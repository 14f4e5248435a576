/*
 * Switches the icon between a waiting gift and the countdown to the next one. Refresh picks the
 * look at the start and after a gift is taken; the end of the countdown leads straight to the
 * waiting look.
 */
#include "events/timed/gift_of_the_day/daily_reward_transient_icon.h"

#include "events/timed/gift_of_the_day/daily_reward_scene_controller.h"

namespace Velmora {

REGISTER_COMPONENT(DailyRewardTransientIcon);

void DailyRewardTransientIcon::OnStart() {
    m_icon->OnElementSelectedEvent.Add(this, [this] { m_sceneController->LaunchPopup("transient_icon"); });
    m_icon->TimeIsUpEvent().Add(this, &DailyRewardTransientIcon::ShowUnclaimed);
    m_dailyRewardSystem->RewardTakenEvent.Add(this, [this](const ItemInformation&) { Refresh(); });
    Refresh();
}

void DailyRewardTransientIcon::Refresh() {
    if (m_dailyRewardSystem->IsDailyRewardActive()) return ShowUnclaimed();
    // Clears the call to action that ShowUnclaimed may have left on.
    m_icon->ShowCallToAction(false);
    m_icon->ShowTimeUntil(m_dailyRewardSystem->GetResetTime(), {});
}

void DailyRewardTransientIcon::ShowUnclaimed() {
    m_icon->ShowCallToAction(true);
    m_icon->ShowText("L[GIFT_WAITS]");
}

}  // namespace Velmora
