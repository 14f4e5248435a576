/*
 * Keeps an on or off state and shows it by two parts and a knob that slides between mirrored
 * places. A click goes through SetOn, which stores and shows the state before it tells listeners.
 * One routine at a time moves the knob.
 */
#include "engine/ui/toggle.h"

#include <cmath>

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(Toggle);

void Toggle::OnCreated() {
    Control::OnCreated();
    // The distance from the centre is kept without its sign, so "on" is on the positive side.
    if (m_knob) m_knobWay = std::abs(m_knob->AnchoredPosition().x);
    Show();
    PlaceKnob();
}

void Toggle::OnDisabled() {
    Control::OnDisabled();
    StopRoutines();
    // The stopped routine can't clear this itself, and while it is set Show would start no new
    // slide.
    m_isSliding = false;
    PlaceKnob();
}

void Toggle::PlaceKnob() {
    if (m_knob) m_knob->SetAnchoredPosition({m_isOn ? m_knobWay : -m_knobWay, m_knob->AnchoredPosition().y});
}

void Toggle::SetOn(bool isOn) {
    if (m_isOn == isOn) return;
    SetOnSilently(isOn);
    const Ref<Toggle> self = this;
    m_changeEvent.Raise(isOn);
    if (self) m_onChange.Run(GetObject(), isOn);
}

void Toggle::SetOnSilently(bool isOn) {
    m_isOn = isOn;
    Show();
}

void Toggle::OnClick(Vec2) {
    if (!IsAnswering()) return;
    PlaySound();
    SetOn(!m_isOn);
}

void Toggle::Show() {
    if (m_onPart) m_onPart->SetActive(m_isOn);
    if (m_offPart) m_offPart->SetActive(!m_isOn);
    // A slide under way reads the state anew each frame, so it turns round by itself and needs no
    // second routine.
    if (m_knobWay == 0 || !m_knob || m_isSliding) return;
    if (IsWorking()) StartRoutine(SlideKnob());
    else PlaceKnob();
}

Routine Toggle::SlideKnob() {
    constexpr float k_slideSeconds = 0.1f;
    m_isSliding = true;
    while (m_knob) {
        const Vec2 place = m_knob->AnchoredPosition();
        const float goal = m_isOn ? m_knobWay : -m_knobWay;
        // The whole way takes 0.1 seconds: with the knob at 20 that is 40 units, or 6.4 in a frame
        // of 0.016 seconds.
        const float step = 2 * m_knobWay * Time::UnscaledDelta() / k_slideSeconds;
        m_knob->SetAnchoredPosition({place.x + std::clamp(goal - place.x, -step, step), place.y});
        if (m_knob->AnchoredPosition().x == goal) break;
        co_await NextFrame();
    }
    m_isSliding = false;
}

}  // namespace engine
