/*
 * Moves a full-length fill by its pivot and reads the value back from there, so no separate number
 * has to be kept in step.
 */
#include "ui/controls/slider_controller.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SliderController);

void SliderController::SetValue(float value) {
    if (!m_sliderFillImage) return;
    engine::Object& fill = m_sliderFillImage->GetObject();
    // The pivot's x is the part still missing: 0.25 gives 0.75, and a full bar gives 0.
    fill.SetPivot({1 - engine::Clamp01(value), fill.Place().pivot.y});
}

float SliderController::CurrentCompletionRatio() const {
    return m_sliderFillImage ? engine::Clamp01(1 - m_sliderFillImage->GetObject().Place().pivot.x) : 0;
}

void SliderController::AttachObject(float fraction, engine::Object& object, float offset) const {
    object.SetParent(&GetObject());
    const engine::Placement& place = object.Place();
    // Equal x anchors pin the mark to one point of the bar, so it keeps its own width.
    object.SetAnchors({fraction, place.anchorMin.y}, {fraction, place.anchorMax.y});
    object.SetAnchoredPosition({0, offset});
}

engine::Vec2 SliderController::GetIconWorldPosition(float progression) const {
    const engine::Rect rect = GetObject().LocalRect();
    // Not clamped: 1.5 gives a point beyond the bar's end.
    return GetObject().LocalToWorld({rect.x + rect.width * progression, rect.Center().y});
}

}  // namespace Velmora::UI
