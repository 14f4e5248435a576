#pragma once

#include "core/animation/animated_game_component.h"
#include "match3/game/event_rewards_award.h"

namespace Velmora::MatchThree {

// Warns who is about to give up a level that live events would have paid for, and shows what he would lose. It lies in
// the popup with the button that gives up, which asks first whether the panel has something to say.
class AreYouSurePanel : public AnimatedGameComponent {
public:
    enum class States { Inactive, Activating, Active };

    // True the first time, and until the player has seen the panel.
    bool HoldsBack();
    bool IsActive() const { return m_currentState == States::Active; }

private:
    void UpdateUI() const;

    States m_currentState = States::Inactive;
    engine::Ref<engine::Object> m_rewardRow;
    engine::Inject<EventRewardsAward> m_eventRewards;
    DESCRIBE(AreYouSurePanel, (AnimatedGameComponent), m_rewardRow)
};

}  // namespace Velmora::MatchThree
