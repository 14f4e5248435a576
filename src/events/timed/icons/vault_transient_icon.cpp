/*
 * Shows a vault's coins and lets newly won ones count up later. Queued coins are held back from
 * the number shown until CountQueuedCoins takes them and runs the number up to the full sum.
 */
#include "events/timed/icons/vault_transient_icon.h"

namespace Velmora {

REGISTER_COMPONENT(VaultTransientIcon);

void VaultTransientIcon::Setup(const VaultTransientIconData& data) {
    m_data = data;
    ShowCoins(data.CurrentCoins - m_queuedCoins);
    m_timerWarning->SetActive(data.EndTime && data.TimeLeftBeforeWarning &&
                              m_timeService->GetTimeUntil(*data.EndTime) <= *data.TimeLeftBeforeWarning);
}

void VaultTransientIcon::ShowCoins(int coins) {
    if (coins >= m_data.MaxCoins) m_icon->ShowText("I[FULL]");
    else m_icon->ShowNumber(coins);
    m_icon->ShowCallToAction(coins >= m_data.MinCoins);
}

void VaultTransientIcon::QueueCoins(int coins) {
    m_queuedCoins = coins;
    ShowCoins(m_data.CurrentCoins - coins);
}

void VaultTransientIcon::CountQueuedCoins(std::function<void()> onEnd) {
    if (m_queuedCoins > 0) StartRoutine(CountUp(std::move(onEnd)), true);
    else if (onEnd) onEnd();
}

engine::Routine VaultTransientIcon::CountUp(std::function<void()> onEnd) {
    // Taken at once, so a second call during the count finds nothing queued and just runs its
    // onEnd.
    const int added = std::exchange(m_queuedCoins, 0);
    co_await engine::Seconds(m_coinAdditionStartDelay);
    m_icon->PlayIncrease(engine::PictureLibrary::Find("icons/coin"), added);
    for (float time = 0; time < m_coinLerpTime; time += engine::Time::Delta()) {
        // With 830 coins, 120 of them added, and 0.4 of 0.8 seconds gone, it shows 710 + 60 = 770.
        ShowCoins(m_data.CurrentCoins - added + static_cast<int>(static_cast<float>(added) * time / m_coinLerpTime));
        co_await engine::NextFrame();
    }
    // The loop stops short of the full time, so the exact sum is set here.
    ShowCoins(m_data.CurrentCoins);
    if (onEnd) onEnd();
}

}  // namespace Velmora
