#pragma once

#include <string>

#include "core/popups/popup_manager.h"
#include "economy/rewards/daily_reward_system.h"
#include "engine/base/signal_bus.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class DailyRewardPopup;

// Offers the gift of the day at home: by itself when the player comes in, and at any time from its icon. For the
// scheduler each gift is a run of its own, which begins when it is due and ends when it is taken. The icon stays, and
// tells when the next one comes.
class DailyRewardSceneController : public engine::Tracked {
public:
    static constexpr const char* k_key = "DailyReward";  // of the scheduler

    DailyRewardSceneController(SceneEntrySequencer& sequencer, TriggerableEventController& items,
                               TransientIconManager& icons, DailyRewardSystem& dailyRewardSystem,
                               engine::SignalBus& signalBus);

    // None when there can't be one.
    DailyRewardPopup* LaunchPopup(const std::string& context);

private:
    void ShowIcon();
    // False while none is due.
    bool TryBeginGift();
    void PlanSteps(SceneEntryPlan& plan);

    TriggerableEventController& m_items;
    TransientIconManager& m_icons;
    DailyRewardSystem& m_dailyRewardSystem;
    engine::SignalBus& m_signalBus;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
