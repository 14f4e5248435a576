#include "engine/ui/button.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(Button);

void Button::Click() {
    if (!IsAnswering()) return;
    if (IsPressed()) OnTouchUp({});  // by a key or a test, which lift no finger
    PlaySound();
    const Ref<Button> self = this;  // a listener may destroy the button
    m_clickEvent.Raise();
    if (self) m_onClick.Run(GetObject());
}

void Button::OnTouchDown(Vec2 point) {
    m_wasHeld = false;
    Control::OnTouchDown(point);
    if (IsPressed() && (!m_onHold.IsEmpty() || !m_holdEvent.IsEmpty())) StartRoutine(WaitForHold());
}

Routine Button::WaitForHold() {
    float held = 0;
    while (IsPressed() && held < m_holdSeconds) {
        co_await NextFrame();
        held += Time::UnscaledDelta();
    }
    if (!IsPressed()) co_return;
    m_wasHeld = true;
    m_holdEvent.Raise();
    m_onHold.Run(GetObject());
}

void Button::OnClick(Vec2) {
    if (!m_wasHeld) Click();
}

}  // namespace engine
