#include "events/timed/gift_of_the_day/daily_reward_scene_controller.h"

#include "analytics/signals/event_signals.h"
#include "economy/ui/daily/daily_reward_popup.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// It is on until it is taken.
struct DailyRewardRule {
    DailyRewardRule(TriggerableEventController& items, const DailyRewardSystem& dailyRewardSystem) {
        items.AddTypeSpecificClosureCheck(TriggerableType::DailyReward, [&dailyRewardSystem](const std::string&) {
            return !dailyRewardSystem.IsDailyRewardActive();
        });
    }
};

void BindDailyReward(engine::Container& container) { container.Single<DailyRewardRule>().AtStart(); }
REGISTER_INSTALLER(Project, BindDailyReward);

void BindDailyRewardAtHome(engine::Container& container) { container.Single<DailyRewardSceneController>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindDailyRewardAtHome);

}  // namespace

DailyRewardSceneController::DailyRewardSceneController(SceneEntrySequencer& sequencer,
                                                       TriggerableEventController& items,
                                                       DailyRewardSystem& dailyRewardSystem,
                                                       engine::SignalBus& signalBus)
    : m_items(items), m_dailyRewardSystem(dailyRewardSystem), m_signalBus(signalBus) {
    sequencer.PlanningEvent.Add(this, &DailyRewardSceneController::PlanSteps);
    dailyRewardSystem.RewardTakenEvent.Add(this, [this](const ItemInformation& reward) {
        m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_dailyReward,
                                                  .RewardsCollected = {reward},
                                                  .EventItemsInTier = 1});
    });
}

void DailyRewardSceneController::PlanSteps(SceneEntryPlan& plan) {
    if (m_items.TryActivateFirstPendingItem(TriggerableType::DailyReward))
        m_signalBus.Fire(EventStartedSignal{AnalyticsEventIdentifiers::k_dailyReward});
    const bool isOn = !m_items.GetActiveItemsOfType(TriggerableType::DailyReward).empty();
    if (!isOn || !m_dailyRewardSystem.PeekReward() || m_dailyRewardSystem.IsWithinCancelPeriod()) return;
    plan.Add({.type = SequenceTaskType::DailyReward,
              .body =
                  [this](const SceneEntryTask::Pointer& task) {
                      task->MarkPopupShown();
                      m_popupManager->OnAllPopupsClosedEvent.Add(task.get(), [this, task] {
                          m_popupManager->OnAllPopupsClosedEvent.RemoveAll(task.get());
                          task->Complete();
                      });
                      if (!LaunchPopup("world_auto_launch")) task->Complete();
                  },
              .waitsForTransition = true,
              .isPopup = true});
}

DailyRewardPopup* DailyRewardSceneController::LaunchPopup(const std::string& context) {
    return m_popupManager->Enqueue<DailyRewardPopup>(
        [&context](DailyRewardPopup& popup) { popup.SetLaunchContext(context); });
}

}  // namespace Velmora
