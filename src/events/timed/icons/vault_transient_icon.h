#pragma once

#include <optional>

#include "events/timed/icons/transient_icon.h"

namespace Velmora {

// The icon of a vault: how many coins are in it, whether they are enough to open it, and whether it closes soon.
class VaultTransientIcon : public engine::Component {
public:
    struct VaultTransientIconData {
        int CurrentCoins = 0;
        int MinCoins = 0;  // with so many it can be opened
        int MaxCoins = 0;  // it holds no more
        std::optional<DateTime> EndTime;
        std::optional<TimeSpan> TimeLeftBeforeWarning;
    };

    void Setup(const VaultTransientIconData& data);
    // A level has brought so many of the coins; they come in when the player sees them.
    void QueueCoins(int coins);
    void CountQueuedCoins(std::function<void()> onEnd = {});

private:
    void ShowCoins(int coins);
    engine::Routine CountUp(std::function<void()> onEnd);

    engine::Ref<TransientIcon> m_icon;
    float m_coinLerpTime = 0.8f;
    float m_coinAdditionStartDelay = 0.3f;
    engine::Ref<engine::Object> m_timerWarning;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    VaultTransientIconData m_data;
    int m_queuedCoins = 0;
    DESCRIBE(VaultTransientIcon, (engine::Component), m_icon, m_coinLerpTime, m_coinAdditionStartDelay, m_timerWarning)
};

}  // namespace Velmora
