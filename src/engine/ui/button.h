#pragma once

#include "engine/ui/control.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// Does something when it is clicked, and something else when it is held, if it is asked to.
class Button : public Control {
public:
    // What a finger does; for tests, keys and other code as well.
    void Click();

    Event<>& ClickEvent() { return m_clickEvent; }
    // The finger stayed for `holdSeconds`; its lifting is no click then.
    Event<>& HoldEvent() { return m_holdEvent; }

    void OnTouchDown(Vec2 point) override;
    void OnClick(Vec2 point) override;

private:
    Routine WaitForHold();

    WiredCalls m_onClick;
    WiredCalls m_onHold;
    float m_holdSeconds = 0.5f;
    bool m_wasHeld = false;
    Event<> m_clickEvent, m_holdEvent;
    DESCRIBE(Button, (Control), m_onClick, m_onHold, m_holdSeconds, Click)
};

}  // namespace engine
