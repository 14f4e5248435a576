#pragma once

#include <functional>
#include <vector>

#include "events/live/progress/goal.h"
#include "events/live/progress/reward.h"

namespace Velmora {

// Watches how far the player is in an event: which goals he has reached, and what he may claim for them.
class ProgressModule {
public:
    explicit ProgressModule(KZREvent& event) : m_event(event) {}

    const std::vector<Goal>& Goals() const { return m_goals; }
    const std::vector<Reward>& Rewards() const { return m_rewards; }
    bool AreAllGoalsComplete() const;

    RuleFunctions& Functions() { return m_functions; }
    const RuleFunctions& Functions() const { return m_functions; }
    // No goal is reached while it answers false.
    void AddGoalsCompletionRule(std::function<bool()> rule) { m_canCompleteGoals = std::move(rule); }

    // Makes goals and rewards anew from the event's data; what was reached lies in the save.
    void Initialise();
    void Update() const;

private:
    KZREvent& m_event;
    RuleFunctions m_functions;
    std::function<bool()> m_canCompleteGoals;
    std::vector<Goal> m_goals;
    std::vector<Reward> m_rewards;
};

}  // namespace Velmora
