/*
 * Builds an event's goals and rewards from its components, and in each step completes goals before
 * rewards look at them.
 */
#include "events/live/progress/progress_module.h"

#include <algorithm>

#include "events/live/kzr_event.h"

namespace Velmora {

// Also true when the event has no goals.
bool ProgressModule::AreAllGoalsComplete() const { return std::ranges::all_of(m_goals, &Goal::IsCompleted); }

void ProgressModule::Initialise() {
    m_goals.clear();
    for (const auto* goal : m_event.GetComponentsByType<ComponentGoalsModel>()) m_goals.emplace_back(m_event, *goal);
    m_rewards.clear();
    for (const auto* reward : m_event.GetComponentsByType<ComponentRewardsModel>())
        m_rewards.emplace_back(m_event, *reward);
}

void ProgressModule::Update() const {
    if (!m_canCompleteGoals || m_canCompleteGoals()) {
        const auto& completed = m_event.GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals;
        for (const Goal& goal : m_goals) {
            if (!completed.contains(goal.Id()) && goal.AreAllRulesSatisfied()) goal.Complete();
        }
    }
    // Rewards are checked even while m_canCompleteGoals holds goals back; coming last, they can
    // follow a goal completed in this same step.
    for (const Reward& reward : m_rewards) reward.Update();
}

}  // namespace Velmora
