#pragma once

#include <vector>

#include "engine/ui/sprite_renderer.h"

namespace Velmora {

// Lets a thing light up, usually for a moment while it lands: clips move
// "WorldEntityObjectGlow.glowInterpolationFactor".
class WorldEntityObjectGlow : public engine::Component {
public:
    void RemoveEffect();

protected:
    void OnCreated() override;
    void LateUpdate() override;
    void OnDisabled() override { Apply(); }

private:
    void Apply();

    bool m_applyToAllChildRenderers = true;
    float m_glowInterpolationFactor = 0;  // 1: nothing but light
    engine::Color m_glowColor{1, 0.95f, 0.75f, 1};

    std::vector<engine::Ref<engine::SpriteRenderer>> m_renderers;
    float m_appliedFactor = 0;
    DESCRIBE(WorldEntityObjectGlow, (engine::Component), m_applyToAllChildRenderers, m_glowInterpolationFactor,
             m_glowColor)
};

}  // namespace Velmora
