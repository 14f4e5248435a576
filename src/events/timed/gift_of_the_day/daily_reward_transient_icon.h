#pragma once

#include "economy/rewards/daily_reward_system.h"
#include "events/timed/icons/transient_icon.h"

namespace Velmora {

class DailyRewardSceneController;

// The gift of the day beside the world, for who has put it off. Once it is taken, it tells when the next one comes.
class DailyRewardTransientIcon : public engine::Component {
protected:
    void OnStart() override;

private:
    void Refresh();
    void ShowUnclaimed();

    engine::Ref<TransientIcon> m_icon;
    engine::Inject<DailyRewardSystem> m_dailyRewardSystem;
    engine::Inject<DailyRewardSceneController> m_sceneController;
    DESCRIBE(DailyRewardTransientIcon, (engine::Component), m_icon)
};

}  // namespace Velmora
