#pragma once

#include "engine/ui/control.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// Sets a number by where the finger is along the track.
class Slider : public Control {
public:
    float Value() const;
    // Tells listeners when it changes something; the silent one never does.
    void SetValue(float value);
    void SetValueSilently(float value);
    // A value that was set before its range counts as soon as the range allows it.
    void SetRange(float min, float max);
    float Min() const { return m_min; }
    float Max() const { return m_max; }

    Event<float>& ChangeEvent() { return m_changeEvent; }

    void OnTouchDown(Vec2 point) override;
    bool TakesDrags() const override { return IsAnswering(); }
    void OnDragged(Vec2 point, Vec2 delta) override;

protected:
    void OnCreated() override;

private:
    void Show();
    void Follow(Vec2 point);
    void TellChange(float before);

    float m_min = 0, m_max = 1;
    float m_value = 0;  // as it was asked for
    bool m_wholeNumbers = false;
    WiredCalls m_onChange;
    Ref<Object> m_fill;  // from the left end to the value
    Ref<Object> m_knob;  // at the value, along its parent
    Event<float> m_changeEvent;
    DESCRIBE(Slider, (Control), m_min, m_max, m_value, m_wholeNumbers, m_onChange, m_fill, m_knob, SetValue,
             SetValueSilently)
};

}  // namespace engine
