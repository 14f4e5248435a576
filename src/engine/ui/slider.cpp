/*
 * Turns a touch along the track into a number, and the number into the place of a knob and the
 * length of a fill. A touch or drag goes through Follow to SetValue, which stores the number as
 * asked, redraws and then tells listeners. What others see comes from Value, which rounds and
 * limits the stored number when it is read.
 */
#include "engine/ui/slider.h"

#include <cmath>

#include "engine/scene/object.h"
#include "engine/ui/progress_bar.h"

namespace engine {

REGISTER_COMPONENT(Slider);

void Slider::OnCreated() {
    Control::OnCreated();
    Show();
}

// The limits apply on reading, so a stored 12 reads as 10 in a range of 0 to 10, and as 12 once
// the range reaches 20. The inner max keeps the upper limit from falling below the lower one,
// which std::clamp requires.
float Slider::Value() const {
    const float value = m_wholeNumbers ? std::round(m_value) : m_value;
    return std::clamp(value, m_min, std::max(m_min, m_max));
}

void Slider::SetValue(float value) {
    const float before = Value();
    SetValueSilently(value);
    TellChange(before);
}

void Slider::SetValueSilently(float value) {
    m_value = value;
    Show();
}

void Slider::SetRange(float min, float max) {
    const float before = Value();
    m_min = min;
    m_max = max;
    Show();
    TellChange(before);
}

void Slider::TellChange(float before) {
    const float value = Value();
    // Compares what Value gives, so a stored number that changes beyond the limits tells nobody.
    if (value == before) return;
    // A listener may destroy the slider, so its members are touched again only if this reference
    // still holds.
    const Ref<Slider> self = this;
    m_changeEvent.Raise(value);
    if (self) m_onChange.Run(GetObject(), value);
}

void Slider::OnTouchDown(Vec2 point) {
    Control::OnTouchDown(point);
    if (IsAnswering()) Follow(point);
}

void Slider::OnDragged(Vec2 point, Vec2) {
    if (IsAnswering()) Follow(point);
}

void Slider::Follow(Vec2 point) {
    const Object& track = m_knob && m_knob->Parent() ? *m_knob->Parent() : GetObject();
    const Rect rect = track.LocalRect();
    if (rect.width <= 0) return;
    // With a track from -100 and 200 wide, a touch at 50 gives 0.75, which is 7.5 in a range of 0
    // to 10.
    SetValue(Lerp(m_min, m_max, Clamp01((track.WorldToLocal(point).x - rect.x) / rect.width)));
}

void Slider::Show() {
    // An empty or reversed range counts as 0, which also avoids dividing by zero.
    const float amount = m_max > m_min ? (Value() - m_min) / (m_max - m_min) : 0;
    if (m_fill) ProgressBar::Fill(*m_fill, amount);
    if (!m_knob) return;
    const Placement& place = m_knob->Place();
    m_knob->SetAnchors({amount, place.anchorMin.y}, {amount, place.anchorMax.y});
}

}  // namespace engine
