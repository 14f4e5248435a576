/*
 * Lays an additive copy of a piece's picture over it and fades that along a curve. Show starts or
 * restarts the time, and Update copies the sprite's current look until the duration is over and
 * then destroys the copy.
 */
#include "board/view/views/token_glow.h"

#include <cmath>

#include "engine/base/frame_time.h"
#include "engine/scene/object.h"

namespace Velmora::Grid {

REGISTER_COMPONENT(TokenGlow);

void TokenGlow::Show(const Glow& glow, float duration) {
    if (!m_targetSprite || duration <= 0) return;
    m_shown = &glow;
    m_duration = duration;
    m_time = 0;
    // A glow that is still there is used again; only its settings and time begin anew.
    if (m_glow) return;
    m_glow = &engine::Object::Create("Glow", &m_targetSprite->GetObject()).Add<engine::SpriteRenderer>();
    m_glow->SetAdditive(true);
    m_glow->SetAlpha(0);
}

// The piece may change its picture, its colour and its place in the order meanwhile.
void TokenGlow::Update() {
    if (!m_glow || !m_targetSprite) return;
    m_time += engine::Time::Delta();
    if (m_time >= m_duration) {
        m_glow->GetObject().Destroy();
        m_glow = nullptr;
        return;
    }
    m_glow->SetSprite(m_targetSprite->GetSprite());
    m_glow->SetLayer(m_targetSprite->Layer());
    m_glow->SetOrder(m_targetSprite->Order() + 1);
    engine::Color color = m_targetSprite->GetColor();
    // With a peak of 0.75, a curve value of 1 and a piece at alpha 0.8, the glow has 0.6.
    color.a *= std::lerp(m_shown->startEndAlpha, m_shown->peakAlpha, m_shown->curve.At(m_time / m_duration));
    m_glow->SetColor(color);
}

}  // namespace Velmora::Grid
