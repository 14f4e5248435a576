/*
 * Draws glows whose strength wavers with time. Lights stand in a shared list while enabled;
 * DrawAll walks it to shine them over the night, while a light's own Draw gives only its daytime
 * share, which shrinks as the darkness grows.
 */
#include "world/view/world_light.h"

#include "engine/animation/animations.h"
#include "world/view/world_night.h"

namespace Velmora {

REGISTER_COMPONENT(WorldLight);

namespace {

std::vector<WorldLight*> s_burning;

// Between 0 and 1, never quite the same twice; each light has its own place in the pattern.
float Unrest(int light) {
    const double time = engine::Animations::CalmNow() + light * 7.31;
    // The three amplitudes add up to 0.5 around a middle of 0.5, so the sum can't leave the range
    // from 0 to 1.
    return static_cast<float>(0.5 + 0.25 * std::sin(time * 9.1) + 0.15 * std::sin(time * 14.7 + 2) +
                              0.1 * std::sin(time * 23.3));
}

}  // namespace

void WorldLight::OnCreated() {
    if (!m_sprite) SetSprite("effects/soft_dot");
    SetAdditive(true);
}

void WorldLight::OnEnabled() { s_burning.push_back(this); }

void WorldLight::OnDisabled() { std::erase(s_burning, this); }

void WorldLight::Draw(engine::Renderer& renderer, const engine::Color& tint) {
    const float strength = m_byDay * (1 - WorldNight::Darkness());
    if (strength > 0) Shine(renderer, strength * tint.a);
}

void WorldLight::DrawAll(engine::Renderer& renderer, float darkness) {
    for (WorldLight* light : s_burning) light->Shine(renderer, darkness);
}

void WorldLight::Shine(engine::Renderer& renderer, float strength) {
    // With a flicker of 0.2 and an unrest of 0.5, a strength of 1 shines at 0.9.
    const float part = strength * (1 - m_flicker * Unrest(GetObject().Id()));
    const engine::Rect rect{-m_size.x / 2, -m_size.y / 2, m_size.x, m_size.y};
    renderer.Draw(*m_sprite, rect, GetObject().ToWorld(), MakeBrush({1, 1, 1, part}));
}

}  // namespace Velmora
