#include "board/view/views/special_token_effect.h"

#include "board/resolution/grid_resolution_stage.h"
#include "engine/base/frame_time.h"

namespace Velmora::Grid {

using engine::Vec2;

REGISTER_COMPONENT(SpecialTokenEffect);
REGISTER_COMPONENT(FlyingEffect);

void SpecialTokenEffect::Setup(const OnRemoveActionSetupArgs& args) {
    m_board = &args.board;
    m_caller = args.caller;
    m_entity = args.entity;
    for (const auto& damage : args.stage->FilteredGridDamage()) {
        if (damage->sourceEntityID == m_entity->ID()) m_damages.push_back(damage);
    }
}

void SpecialTokenEffect::CalculateViewTimings(const MappedTimeModel& times) { m_startTime = times.GetSynchronizedTime(m_entity->GridIndices()); }

void SpecialTokenEffect::ApplyViewTimings(MappedTimeModel& times) {
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_holdTime, m_caller);
}

void SpecialTokenEffect::StartAction() {
    auto* view = Get<GridEntityView>();
    if (!view) return;
    view->SetSortingOrder(8);
    m_playing = view->PlayPausedAnimationClip(m_swelling);
}

void SpecialTokenEffect::OnUpdate(float elapsed) {
    m_playing.SetTime(elapsed);
    if (elapsed >= m_swellTime && !std::exchange(m_hasExploded, true)) Explode();
}

void SpecialTokenEffect::Explode() {
    m_board->PlaySound(m_sound);
    m_board->PlayEffect(m_explosion, GetObject().WorldPosition().XY());
    if (m_damages.empty()) return;
    if (m_rocket) SendRockets();
    if (m_beam) SendBeams();
    if (m_seeker) SendSeekers();
}

void SpecialTokenEffect::SendRockets() {
    constexpr int k_offTheBoard = 12;
    const GridView& gridView = m_board->gridView;
    for (const auto& ray : m_damages.front()->orderedIndices) {
        if (ray.indices.empty()) continue;
        const CoordinateOffset step = gridView.Layout().GetCoordinateOffsetFromDirection(ray.direction);
        const GridIndex from = ray.indices.front();
        const GridIndex to = ray.wasBlocked ? ray.indices.back() : from + step * k_offTheBoard;
        const float length = (to - from).ToVector2().Length();
        auto* rocket = m_rocket.Instantiate(&m_board->particles.GetObject()).Get<FlyingEffect>();
        if (rocket) rocket->Fly(gridView.GetWorldPositionForIndex(from), gridView.GetWorldPositionForIndex(to), length / m_rocketSpeed);
    }
}

void SpecialTokenEffect::SendBeams() {
    const Vec2 from = GetObject().WorldPosition().XY();
    std::vector<GridIndex> targets;
    for (const auto& damage : m_damages) targets.insert(targets.end(), damage->damagedIndices.begin(), damage->damagedIndices.end());
    const GridIndex origin = m_entity->Origin();
    std::stable_sort(targets.begin(), targets.end(), [origin](GridIndex a, GridIndex b) {
        return (a - origin).ToVector2().Length() < (b - origin).ToVector2().Length();
    });
    float duration = m_beamDuration;
    for (const GridIndex target : targets) {
        auto* beam = m_beam.Instantiate(&m_board->particles.GetObject()).Get<FlyingEffect>();
        if (beam) beam->Fly(from, m_board->gridView.GetWorldPositionForIndex(target), duration, 0.12f);
        duration += m_beamInterval;
    }
}

void SpecialTokenEffect::SendSeekers() {
    const Vec2 from = GetObject().WorldPosition().XY();
    for (std::size_t i = 1; i < m_damages.size(); ++i) {
        // An area that was hit from afar has its middle where the piece came down.
        const bool isStrike = m_damages[i]->damageType == GridDamageType::Direct || m_damages[i]->damagedIndices.size() == 1;
        const GridIndex target = isStrike && !m_damages[i]->damagedIndices.empty() ? m_damages[i]->damagedIndices.front() : m_damages[i]->sourceGridIndex;
        auto* seeker = m_seeker.Instantiate(&m_board->particles.GetObject()).Get<FlyingEffect>();
        if (seeker) seeker->Fly(from, m_board->gridView.GetWorldPositionForIndex(target), m_seekerDuration, i % 2 ? 0.35f : -0.35f);
    }
}

void FlyingEffect::Fly(Vec2 from, Vec2 to, float duration, float arc) {
    m_from = from;
    m_to = to;
    m_duration = duration;
    const Vec2 way = to - from;
    m_pull = Vec2{-way.y, way.x} * arc;
    GetObject().SetWorldPosition(engine::Vec3(from));
    if (m_turns) GetObject().SetRotation(std::atan2(way.y, way.x) * 57.29578f);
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
