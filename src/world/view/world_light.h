#pragma once

#include "engine/ui/sprite_drawable.h"

namespace Velmora {

// A lamp, a fire, a lit window: its glow shines through the night that lies over the world. By day it is faint or gone.
class WorldLight : public engine::SpriteDrawable {
public:
    void Draw(engine::Renderer& renderer, const engine::Color& tint) override;
    // For the night, which draws all lights over its darkness; 1 when it is quite dark.
    static void DrawAll(engine::Renderer& renderer, float darkness);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Shine(engine::Renderer& renderer, float strength);

    engine::Vec2 m_size{400, 400};
    float m_byDay = 0;    // what is left of it then
    float m_flicker = 0;  // the part of its strength that comes and goes
    DESCRIBE(WorldLight, (engine::SpriteDrawable), m_size, m_byDay, m_flicker)
};

}  // namespace Velmora
