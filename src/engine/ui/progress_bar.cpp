/*
 * Shows a value by moving the right anchor of a part, at once through SetValue or at the end of
 * the frame when something else changed the field.
 */
#include "engine/ui/progress_bar.h"

#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(ProgressBar);

void ProgressBar::SetValue(float value) {
    m_value = value;
    Show();
}

void ProgressBar::LateUpdate() {
    if (m_value != m_shownValue) Show();
}

void ProgressBar::Show() {
    m_shownValue = m_value;
    if (!m_fill) return;
    m_fill->SetActive(m_value > 0);
    Fill(*m_fill, Clamp01(m_value));
}

void ProgressBar::Fill(Object& part, float amount) {
    const Placement& place = part.Place();
    // The amount covers the way from the left anchor to the parent's right edge: left 0.2 and
    // amount 0.5 give 0.2 + 0.8 * 0.5 = 0.6.
    part.SetAnchors(place.anchorMin, {place.anchorMin.x + (1 - place.anchorMin.x) * amount, place.anchorMax.y});
}

}  // namespace engine
