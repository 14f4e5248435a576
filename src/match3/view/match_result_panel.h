#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace Velmora::MatchThree {

// Tells how the level ended, or asks whether to leave it. One of its faces is shown at a time.
class MatchResultPanel : public engine::Component {
public:
    enum class Face { Won, Lost, Leave };

    engine::Event<> LeaveEvent;
    engine::Event<> RetryEvent;

    void Show(Face face);
    bool IsShown() const { return GetObject().IsActive(); }
    void OnLeave() { LeaveEvent.Raise(); }
    void OnRetry() { RetryEvent.Raise(); }
    void OnStay() { GetObject().SetActive(false); }

private:
    engine::Ref<engine::Object> m_won;
    engine::Ref<engine::Object> m_lost;
    engine::Ref<engine::Object> m_leave;
    DESCRIBE(MatchResultPanel, (engine::Component), m_won, m_lost, m_leave, OnLeave, OnRetry, OnStay)
};

}  // namespace Velmora::MatchThree
