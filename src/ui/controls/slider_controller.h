#pragma once

#include "engine/ui/image.h"

namespace Velmora::UI {

// A bar whose full-length fill slides into view, so that its end keeps its shape, with marks along the way.
class SliderController : public engine::Component {
public:
    // 0 to 1.
    void SetValue(float value);
    float CurrentCompletionRatio() const;
    // Puts a mark at a fraction of the length. The offset is upwards.
    void AttachObject(float fraction, engine::Object& object, float offset = 0) const;
    engine::Vec2 GetIconWorldPosition(float progression) const;

private:
    engine::Ref<engine::Image> m_sliderFillImage;  // as long as the slider, below a mask
    DESCRIBE(SliderController, (engine::Component), m_sliderFillImage, SetValue)
};

}  // namespace Velmora::UI
