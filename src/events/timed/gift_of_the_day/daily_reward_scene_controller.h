#pragma once

#include <string>

#include "core/popups/popup_manager.h"
#include "economy/rewards/daily_reward_system.h"
#include "engine/base/signal_bus.h"
#include "events/timed/triggerable_event_controller.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class DailyRewardPopup;

// Offers the gift of the day at home: by itself when the player comes in, and at any time from its icon.
class DailyRewardSceneController : public engine::Tracked {
public:
    DailyRewardSceneController(SceneEntrySequencer& sequencer, TriggerableEventController& items,
                               DailyRewardSystem& dailyRewardSystem, engine::SignalBus& signalBus);

    // None when there can't be one.
    DailyRewardPopup* LaunchPopup(const std::string& context);

private:
    void PlanSteps(SceneEntryPlan& plan);

    TriggerableEventController& m_items;
    DailyRewardSystem& m_dailyRewardSystem;
    engine::SignalBus& m_signalBus;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
