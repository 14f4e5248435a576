#pragma once

#include "engine/ui/control.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// A switch that is on or off, and shows it by parts of its own.
class Toggle : public Control {
public:
    bool IsOn() const { return m_isOn; }
    // Tells listeners when it changes something; the silent one never does.
    void SetOn(bool isOn);
    void SetOnSilently(bool isOn);

    Event<bool>& ChangeEvent() { return m_changeEvent; }

    void OnClick(Vec2 point) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Show();
    void PlaceKnob();
    Routine SlideKnob();

    bool m_isOn = false;
    WiredCalls m_onChange;
    Ref<Object> m_onPart;   // there while the toggle is on
    Ref<Object> m_offPart;  // there while it is off
    Ref<Object> m_knob;     // placed in data for "on"; slides to the mirrored place for "off"
    float m_knobWay = 0;
    bool m_isSliding = false;
    Event<bool> m_changeEvent;
    DESCRIBE(Toggle, (Control), m_isOn, m_onChange, m_onPart, m_offPart, m_knob, SetOn, SetOnSilently)
};

}  // namespace engine
