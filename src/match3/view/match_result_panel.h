#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "match3/game/match_complete_reward_tracker.h"

namespace Velmora::MatchThree {

// Tells how the level ended, or asks whether to leave it. One of its faces is shown at a time.
class MatchResultPanel : public engine::Component {
public:
    enum class Face { Won, Lost, Leave, NoHearts };

    engine::Event<> LeaveEvent;
    engine::Event<> RetryEvent;

    void Show(Face face);
    void ShowRewards(const MatchCompleteRewardTracker& rewards);
    bool IsShown() const { return GetObject().IsActive(); }
    void OnLeave() { LeaveEvent.Raise(); }
    void OnRetry() { RetryEvent.Raise(); }
    void OnStay() { GetObject().SetActive(false); }

private:
    engine::Ref<engine::Object> m_won;
    engine::Ref<engine::Object> m_lost;
    engine::Ref<engine::Object> m_leave;
    engine::Ref<engine::Object> m_noHearts;
    engine::Ref<engine::Object> m_rewards;
    DESCRIBE(MatchResultPanel, (engine::Component), m_won, m_lost, m_leave, m_noHearts, m_rewards, OnLeave, OnRetry,
             OnStay)
};

}  // namespace Velmora::MatchThree
