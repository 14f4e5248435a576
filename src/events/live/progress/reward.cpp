/*
 * Leads a reward through two sets in the save: Update puts its id into Claimable once all its
 * rules hold, and Claim moves it on to Claimed. The object itself keeps only data, so it can be
 * made anew at will.
 */
#include "events/live/progress/reward.h"

#include <algorithm>

#include "events/live/event_log.h"
#include "events/live/kzr_event.h"

namespace Velmora {

namespace {

constexpr const char* k_isGoalComplete = "isGoalComplete";
constexpr const char* k_areAllGoalsComplete = "areAllGoalsComplete";

}  // namespace

Reward::Reward(KZREvent& event, const ComponentRewardsModel& data)
    : m_event(&event), m_id(data.rel), m_type(data.type), m_data(data.data) {
    for (const auto& rule : m_data.rules) {
        if (rule.comparator == k_isGoalComplete || rule.comparator == k_areAllGoalsComplete) continue;
        // Such a rule stays in the list and IsSatisfied answers false for it, so the reward never
        // becomes claimable.
        EventLog().ErrorFormat("[EventService] A reward rule for event '{}' contains a comparator not valid: '{}'",
                               event.Id(), rule.comparator);
    }
}

std::vector<const Goal*> Reward::GetGoals() const {
    std::vector<const Goal*> goals;
    // Going through the goals instead of the rules gives each goal once, in the order of the
    // event, even if two rules name it. The pointers last until ProgressModule makes its goals
    // anew.
    for (const Goal& goal : m_event->Progress().Goals()) {
        if (std::ranges::find(m_data.rules, goal.Id(), &ComponentRewardsModel::RulesModel::goalRel) !=
            m_data.rules.end())
            goals.push_back(&goal);
    }
    return goals;
}

bool Reward::IsSatisfied(const ComponentRewardsModel::RulesModel& rule) const {
    const ProgressModule& progress = m_event->Progress();
    // This comparator looks at the whole event and ignores goalRel.
    if (rule.comparator == k_areAllGoalsComplete) return progress.AreAllGoalsComplete();
    const auto isNamed = [&rule](const Goal& goal) { return goal.Id() == rule.goalRel && goal.IsCompleted(); };
    return rule.comparator == k_isGoalComplete && std::ranges::any_of(progress.Goals(), isNamed);
}

void Reward::Update() const {
    auto& saved = m_event->GetSavedDataOfType<SavedDataRewards>();
    // Either set ends the matter, so a claimed reward can't become claimable again in the same
    // save.
    if (saved.Claimable.contains(m_id) || saved.Claimed.contains(m_id)) return;
    // A reward without rules passes in its first step.
    if (!std::ranges::all_of(m_data.rules, [this](const auto& rule) { return IsSatisfied(rule); })) return;
    saved.Claimable.insert(m_id);
    m_event->Inbox().AddNotification(m_id, Notification::k_rewardClaimable);
    m_event->NoteProgress();
}

bool Reward::IsClaimable() const {
    return m_event->GetSavedDataOfType<SavedDataRewards>().Claimable.contains(m_id) && !IsClaimed();
}

bool Reward::IsClaimed() const { return m_event->GetSavedDataOfType<SavedDataRewards>().Claimed.contains(m_id); }

bool Reward::Claim() const {
    // Only the first claim gets past this and returns true; the contents of the reward aren't
    // handed out here.
    if (!IsClaimable()) return false;
    auto& saved = m_event->GetSavedDataOfType<SavedDataRewards>();
    saved.Claimable.erase(m_id);
    saved.Claimed.insert(m_id);
    m_event->Inbox().AddNotification(m_id, Notification::k_rewardClaimed);
    m_event->NoteProgress();
    return true;
}

}  // namespace Velmora
