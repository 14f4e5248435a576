#include "world/view/world_night.h"

#include "engine/animation/easing.h"
#include "engine/base/frame_time.h"
#include "engine/graphics/renderer.h"
#include "world/view/world_light.h"

namespace Velmora {

REGISTER_COMPONENT(WorldNight);

namespace {

std::vector<const WorldNight*> s_nights;

}  // namespace

float WorldNight::Darkness() {
    float darkness = 0;
    for (const WorldNight* night : s_nights) darkness = std::max(darkness, night->m_part);
    return darkness;
}

void WorldNight::OnEnabled() { s_nights.push_back(this); }

void WorldNight::OnDisabled() {
    std::erase(s_nights, this);
    // Night has fallen or lifted when the world comes back from behind a film.
    m_part = m_isLeaving ? 0 : 1;
}

void WorldNight::Update() {
    const float step = m_duskSeconds > 0 ? engine::Time::Delta() / m_duskSeconds : 1;
    m_part = engine::Clamp01(m_part + (m_isLeaving ? -step : step));
    if (m_isLeaving && m_part <= 0) GetObject().Destroy();
}

void WorldNight::Draw(engine::Renderer& renderer, const engine::Color& tint) {
    // Wider than any world. The stages of dialogues and films lie beside it, and have a light of their own.
    constexpr engine::Rect k_everything{-20000, -20000, 40000, 40000};
    const float part = engine::Eased(engine::Ease::EaseInOutSine, m_part) * tint.a;
    renderer.DrawRect(k_everything, {}, m_color.WithAlpha(m_color.a * part));
    WorldLight::DrawAll(renderer, part);
}

}  // namespace Velmora
