#pragma once

#include "engine/animation/curve.h"
#include "engine/scene/component.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// Brightens a piece for a moment, so that a hint is seen also by players who don't notice the movement.
class TokenGlow : public engine::Component {
public:
    // In seconds. One that still glows begins again.
    void ShowGlow(float duration);

protected:
    void Update() override;

private:
    engine::Ref<engine::SpriteRenderer> m_targetSprite;
    float m_startEndAlpha = 0;
    float m_peakAlpha = 0.75f;
    engine::Curve m_glowCurve;  // from the one to the other, over a time of 1
    engine::Ref<engine::SpriteRenderer> m_glow;
    float m_duration = 0;
    float m_time = 0;
    DESCRIBE(TokenGlow, (engine::Component), m_targetSprite, m_startEndAlpha, m_peakAlpha, m_glowCurve)
};

}  // namespace Velmora::Grid
