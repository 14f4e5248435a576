#pragma once

#include <string>
#include <vector>

#include "events/live/data/event_components.h"

namespace Velmora {

class Goal;
class KZREvent;

// What the player gets for goals of an event.
class Reward {
public:
    Reward(KZREvent& event, const ComponentRewardsModel& data);

    const std::string& Id() const { return m_id; }
    const std::string& Type() const { return m_type; }
    const std::vector<ComponentRewardsModel::CreditsModel>& Credits() const { return m_data.credits; }
    const std::string& RewardViewRel() const { return m_data.rewardViewRel; }
    // The goals that it names.
    std::vector<const Goal*> GetGoals() const;

    // Becomes claimable as soon as its rules hold, and stays so.
    void Update() const;
    bool IsClaimable() const;
    bool IsClaimed() const;
    // Notes that the player has it; true once only. Who claims it grants the credits, in the same JointWrite.
    bool Claim() const;

private:
    bool IsSatisfied(const ComponentRewardsModel::RulesModel& rule) const;

    KZREvent* m_event;
    std::string m_id, m_type;
    ComponentRewardsModel::DataModel m_data;
};

}  // namespace Velmora
