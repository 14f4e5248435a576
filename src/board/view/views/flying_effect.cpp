#include "board/view/views/flying_effect.h"

#include <cmath>

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

using engine::Vec2;

REGISTER_COMPONENT(FlyingEffect);

void FlyingEffect::Send(const engine::TemplateLink& effect, engine::Object& parent, Vec2 from, Vec2 to, float duration,
                        float arc) {
    if (!effect) return;
    engine::Object& object = effect.Instantiate(&parent);
    object.SetWorldPosition(engine::Vec3(from));
    auto* flying = object.Get<FlyingEffect>();
    if (!flying) {
        LogUtils::ErrorLog(effect.Path() + ": the template has no FlyingEffect");
        return object.Destroy();
    }
    const Vec2 way = to - from;
    flying->m_from = from;
    flying->m_to = to;
    flying->m_pull = Vec2{-way.y, way.x} * arc;
    flying->m_duration = duration;
    if (flying->m_turns) object.SetRotation(std::atan2(way.y, way.x) * 57.29578f);
}

void FlyingEffect::Update() {
    m_time += engine::Time::Delta();
    const float progress = m_duration > 0 ? engine::Clamp01(m_time / m_duration) : 1;
    const Vec2 way = m_to - m_from, first = m_from + way / 3 + m_pull, second = m_from + way * (2.0f / 3) + m_pull;
    const float eased = engine::Eased(m_ease, progress);
    GetObject().SetWorldPosition(engine::Vec3(engine::CubicBezier(m_from, first, second, m_to, eased)));
    if (m_turns) {
        const Vec2 ahead = engine::CubicBezierSlope(m_from, first, second, m_to, eased);
        GetObject().SetRotation(std::atan2(ahead.y, ahead.x) * 57.29578f);
    }
    if (progress < 1) return;
    if (m_landing) m_landing.Instantiate(GetObject().Parent()).SetWorldPosition(GetObject().WorldPosition());
    GetObject().Destroy();
}

}  // namespace Velmora::Grid
