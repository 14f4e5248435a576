/*
 * Connects the daily reward system with the scheduler, the icons and the steps taken when the
 * player comes home. A rule bound for the whole project tells the scheduler when a run is over,
 * while the controller, bound for the home scene, begins runs, opens the popup and asks for
 * closure once the gift is taken. TryBeginGift is the one place where a run starts, both for the
 * planned popup and for one opened from the icon.
 */
#include "events/timed/gift_of_the_day/daily_reward_scene_controller.h"

#include "analytics/signals/event_signals.h"
#include "economy/ui/daily/daily_reward_popup.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// It is on until it is taken.
struct DailyRewardRule {
    DailyRewardRule(TriggerableEventController& items, const DailyRewardSystem& dailyRewardSystem) {
        // The check keeps a reference to the reward system, which therefore must live as long as
        // the scheduler may ask.
        items.AddTypeSpecificClosureCheck(TriggerableType::DailyReward, [&dailyRewardSystem](const std::string&) {
            return !dailyRewardSystem.IsDailyRewardActive();
        });
    }
};

void BindDailyReward(engine::Container& container) { container.Single<DailyRewardRule>().AtStart(); }
REGISTER_INSTALLER(Project, BindDailyReward);

// Built at start because its work hangs on the subscriptions made in its constructor.
void BindDailyRewardAtHome(engine::Container& container) { container.Single<DailyRewardSceneController>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindDailyRewardAtHome);

}  // namespace

DailyRewardSceneController::DailyRewardSceneController(SceneEntrySequencer& sequencer,
                                                       TriggerableEventController& items, TransientIconManager& icons,
                                                       DailyRewardSystem& dailyRewardSystem,
                                                       engine::SignalBus& signalBus)
    : m_items(items), m_icons(icons), m_dailyRewardSystem(dailyRewardSystem), m_signalBus(signalBus) {
    items.OnInitCompleteEvent.Add(this, &DailyRewardSceneController::ShowIcon);
    sequencer.PlanningEvent.Add(this, &DailyRewardSceneController::PlanSteps);
    dailyRewardSystem.RewardTakenEvent.Add(this, [this](const ItemInformation& reward) {
        m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_dailyReward,
                                                  .RewardsCollected = {reward},
                                                  .EventItemsInTier = 1});
        // A gift may be taken with no run active, and then there is nothing to close.
        if (m_items.IsItemActive(k_key)) m_items.RequestClosureOfActiveItem(k_key);
    });
}

// Also between two gifts, when there is nothing to run.
void DailyRewardSceneController::ShowIcon() {
    // The game may have been killed right after the gift was taken.
    m_items.CloseExpiredItems(TriggerableType::DailyReward);
    // Follows the closing, so that the run of a gift already taken is out of the way when the key
    // is checked again.
    m_items.CheckForActivation(k_key);
    for (const std::string& key : m_items.GetPendingItemsOfType(TriggerableType::DailyReward))
        m_icons.RequestAddIcon(TriggerableType::DailyReward, key);
}

bool DailyRewardSceneController::TryBeginGift() {
    if (!m_dailyRewardSystem.PeekReward()) return false;
    m_items.CheckForActivation(k_key);
    // Fires only when a pending item has just become active, so further calls during the same run
    // don't report another start.
    if (m_items.TryActivateFirstPendingItem(TriggerableType::DailyReward))
        m_signalBus.Fire(EventStartedSignal{AnalyticsEventIdentifiers::k_dailyReward});
    // Tells whether a run is on, not whether this call began it: a second call for the same gift
    // still returns true.
    return m_items.IsItemActive(k_key);
}

void DailyRewardSceneController::PlanSteps(SceneEntryPlan& plan) {
    // TryBeginGift comes first, so the run begins even within the cancel period; only the
    // automatic popup is left out then.
    if (!TryBeginGift() || m_dailyRewardSystem.IsWithinCancelPeriod()) return;
    plan.Add({.type = SequenceTaskType::DailyReward,
              .body =
                  [this](const SceneEntryTask::Pointer& task) {
                      task->MarkPopupShown();
                      // Waits until all popups are closed, not just this one, so the entry
                      // sequence doesn't go on beneath a popup that followed.
                      m_popupManager->OnAllPopupsClosedEvent.Add(task.get(), [this, task] {
                          // Removed before completing, so that popups closed later don't complete
                          // the task again.
                          m_popupManager->OnAllPopupsClosedEvent.RemoveAll(task.get());
                          task->Complete();
                      });
                      // Without a popup the task is completed at once, so that the sequence
                      // doesn't wait for a closing.
                      if (!LaunchPopup("world_auto_launch")) task->Complete();
                  },
              .waitsForTransition = true,
              .isPopup = true,
              .canWait = true});
}

// The result of TryBeginGift isn't looked at, so the popup can also be opened between two gifts.
DailyRewardPopup* DailyRewardSceneController::LaunchPopup(const std::string& context) {
    TryBeginGift();  // a new day may have come while the player is at home
    return m_popupManager->Enqueue<DailyRewardPopup>(
        [&context](DailyRewardPopup& popup) { popup.SetLaunchContext(context); });
}

}  // namespace Velmora
