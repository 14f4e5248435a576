#pragma once

#include "engine/scene/drawable.h"

namespace Velmora {

// The colour of the night, laid over the whole world, with all lights shining through. It falls and lifts slowly.
class WorldNight : public engine::Drawable {
public:
    // From 0 by day to 1.
    static float Darkness();

    // It has been night for long when the scene begins.
    void SkipDusk() { m_part = 1; }
    // Lifts, and is gone afterwards.
    void Leave() { m_isLeaving = true; }

    void Draw(engine::Renderer& renderer, const engine::Color& tint) override;
    bool IsHit(engine::Vec2) const override { return false; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void Update() override;

private:
    engine::Color m_color{0.05f, 0.11f, 0.28f, 0.64f};
    float m_duskSeconds = 2;
    float m_part = 0;
    bool m_isLeaving = false;
    DESCRIBE(WorldNight, (engine::Drawable), m_color, m_duskSeconds)
};

}  // namespace Velmora
