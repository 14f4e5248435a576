#pragma once

#include "engine/animation/curve.h"
#include "engine/scene/component.h"
#include "engine/ui/sprite_renderer.h"

namespace Velmora::Grid {

// Brightens a piece for a moment, so that a hint is seen also by players who don't notice the movement.
class TokenGlow : public engine::Component {
public:
    // In seconds. One that still glows begins again.
    void ShowIdleHintGlow(float duration) { Show(m_hint, duration); }
    void ShowGlow(float duration) { Show(m_flash, duration); }

protected:
    void Update() override;

private:
    struct Glow {
        float startEndAlpha = 0;
        float peakAlpha = 0.75f;
        engine::Curve curve;  // from the one to the other, over a time of 1
        DESCRIBE(Glow, (), startEndAlpha, peakAlpha, curve)
    };
    void Show(const Glow& glow, float duration);

    engine::Ref<engine::SpriteRenderer> m_targetSprite;
    Glow m_hint;
    Glow m_flash;
    const Glow* m_shown = nullptr;
    engine::Ref<engine::SpriteRenderer> m_glow;
    float m_duration = 0;
    float m_time = 0;
    DESCRIBE(TokenGlow, (engine::Component), m_targetSprite, m_hint, m_flash)
};

}  // namespace Velmora::Grid
