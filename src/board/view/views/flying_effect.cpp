/*
 * Moves an object along a curve between two points in the world, then lets its tail fade and
 * destroys it. Send makes the instance and fills in the flight; Update then runs one clock through
 * two phases, flight until m_duration and fading for m_fadeTime after it. Within a frame the
 * object is moved before its tail is stretched, because the tail is measured from where the object
 * is now.
 */
#include "board/view/views/flying_effect.h"

#include <cmath>

#include "core/utils/log_utils.h"
#include "engine/animation/particles.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

using engine::Vec2;

REGISTER_COMPONENT(FlyingEffect);

namespace {

// The factor turns radians into degrees, so a way straight up, (0, 1), gives 90.
float AngleOf(Vec2 way) { return std::atan2(way.y, way.x) * 57.29578f; }

}  // namespace

FlyingEffect* FlyingEffect::Send(const engine::TemplateLink& effect, engine::Object& parent, Vec2 from, Vec2 to,
                                 float duration, float arc) {
    if (!effect) return nullptr;
    engine::Object& object = effect.Instantiate(&parent);
    object.SetWorldPosition(engine::Vec3(from));
    auto* flying = object.Get<FlyingEffect>();
    if (!flying) {
        LogUtils::ErrorLog(effect.Path() + ": the template has no FlyingEffect");
        object.Destroy();
        return nullptr;
    }
    // The pull is the way turned a quarter to the left, times the arc. From (0, 0) to (4, 0) with
    // an arc of 0.5 it is (0, 2), and the middle of the curve lies three quarters of that, 1.5,
    // off the straight line. A negative arc swings to the right.
    const Vec2 way = to - from;
    flying->m_from = from;
    flying->m_to = to;
    flying->m_pull = Vec2{-way.y, way.x} * arc;
    flying->m_duration = duration;
    if (flying->m_turns) object.SetRotation(AngleOf(way));
    if (flying->m_tail) {
        // Read before the first StretchTail, which writes this same scale.
        flying->m_tailThickness = flying->m_tail->GetObject().Scale().y;
        flying->StretchTail();
    }
    flying->MarkTarget(flying->m_marker, to);
    return flying;
}

void FlyingEffect::MarkTarget(const engine::TemplateLink& marker, Vec2 position) {
    if (!marker) return;
    if (m_shownMarker) m_shownMarker->Destroy();
    // Made beside the flying object, not under it, so the marker stays put while the object moves.
    m_shownMarker = &marker.Instantiate(GetObject().Parent());
    m_shownMarker->SetWorldPosition(engine::Vec3(position));
}

void FlyingEffect::OnDestroyed() {
    if (m_shownMarker) m_shownMarker->Destroy();
}

void FlyingEffect::Update() {
    m_time += engine::Time::Delta();
    if (!m_hasArrived) {
        Fly();
        if (m_tail) StretchTail();
        if (m_time < m_duration) return;
        Arrive();
    }
    // What is left of the fade, from 1 to 0. With a duration of 1 and a fade of 0.5, a time of
    // 1.25 leaves 0.5. Without a fade time the object goes in the very frame it arrives.
    const float left = m_fadeTime > 0 ? 1 - (m_time - m_duration) / m_fadeTime : 0;
    if (left <= 0) return GetObject().Destroy();
    if (!m_tail) return;
    m_tail->SetAlpha(left);
    m_tail->GetObject().SetScale({m_tail->GetObject().Scale().x, m_tailThickness * left});
}

void FlyingEffect::Fly() {
    const float progress = m_duration > 0 ? engine::Clamp01(m_time / m_duration) : 1;
    // The inner points sit at one and two thirds of the way, so without a pull the curve is a
    // straight line flown at the pace of the easing.
    const Vec2 way = m_to - m_from, first = m_from + way / 3 + m_pull, second = m_from + way * (2.0f / 3) + m_pull;
    const float eased = engine::Eased(m_ease, progress);
    GetObject().SetWorldPosition(engine::Vec3(engine::CubicBezier(m_from, first, second, m_to, eased)));
    if (m_turns) GetObject().SetRotation(AngleOf(engine::CubicBezierSlope(m_from, first, second, m_to, eased)));
    if (!m_scale.IsEmpty()) GetObject().SetScale(m_scale.At(progress));
}

// What it has left behind may fade; it itself is no longer seen.
void FlyingEffect::Arrive() {
    m_hasArrived = true;
    if (m_landing) m_landing.Instantiate(GetObject().Parent()).SetWorldPosition(GetObject().WorldPosition());
    if (m_shownMarker) m_shownMarker->Destroy();
    if (m_body) m_body->SetActive(false);
    for (auto* trail : GetObject().GetAll<engine::ParticleSystem>()) trail->Stop();
}

// The picture reaches from its middle to both sides.
void FlyingEffect::StretchTail() const {
    engine::Object& tail = m_tail->GetObject();
    const float way = (GetObject().WorldPosition().XY() - m_from).Length();
    // How wide the tail is in the world at a scale of 1. Dividing by it undoes the object's own
    // scale, which m_scale may change during the flight.
    const float width = m_tail->LocalBounds().width * GetObject().WorldScale().x;
    tail.SetWorldPosition(engine::Vec3((GetObject().WorldPosition().XY() + m_from) / 2));
    tail.SetScale({width > 0 ? way / width : 0, m_tailThickness});
}

}  // namespace Velmora::Grid
