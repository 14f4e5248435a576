#include "board/view/views/special_token_effect.h"

#include <algorithm>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/views/flying_effect.h"

namespace Velmora::Grid {

using engine::Vec2;

REGISTER_COMPONENT(SpecialTokenEffect);

void SpecialTokenEffect::Setup(const OnRemoveActionSetupArgs& args) {
    m_board = &args.board;
    m_caller = args.caller;
    m_entity = args.entity;
    for (const auto& damage : args.stage->FilteredGridDamage()) {
        if (damage->sourceEntityID != m_entity->ID()) continue;
        m_damages.push_back(damage);
        m_targets.insert(m_targets.end(), damage->damagedIndices.begin(), damage->damagedIndices.end());
    }
    for (const auto& collection : args.stage->TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) {
            if (transform->sourceEntityID == m_entity->ID()) m_targets.push_back(transform->entity->Origin());
        }
    }
    std::stable_sort(m_targets.begin(), m_targets.end(), [origin = m_entity->Origin()](GridIndex a, GridIndex b) {
        return (a - origin).ToVector2().Length() < (b - origin).ToVector2().Length();
    });
}

void SpecialTokenEffect::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
}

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
    if (HasStrikes() && elapsed >= Duration() && !std::exchange(m_hasStruck, true)) Strike();
}

void SpecialTokenEffect::Explode() {
    m_board->PlaySound(m_sound);
    m_board->PlayEffect(m_explosion, GetObject().WorldPosition().XY());
    if (m_spark) SendSparks();
    if (HasStrikes()) SendSeekers();
    else if (!m_damages.empty()) SendRockets(*m_damages.front());
}

void SpecialTokenEffect::SendRockets(const GridDamageData& damage) const {
    constexpr int k_offTheBoard = 12;
    const GridView& gridView = m_board->gridView;
    for (const auto& ray : damage.orderedIndices) {
        if (ray.indices.empty()) continue;
        const GridIndex from = ray.indices.front();
        const GridIndex to =
            ray.wasBlocked ? ray.indices.back()
                           : from + gridView.Layout().GetCoordinateOffsetFromDirection(ray.direction) * k_offTheBoard;
        FlyingEffect::Send(m_rocket, m_board->particles.GetObject(), gridView.GetWorldPositionForIndex(from),
                           gridView.GetWorldPositionForIndex(to), (to - from).ToVector2().Length() / m_rocketSpeed);
    }
}

void SpecialTokenEffect::SendSparks() const {
    const Vec2 from = GetObject().WorldPosition().XY();
    float duration = m_sparkDuration;
    for (const GridIndex target : m_targets) {
        FlyingEffect::Send(m_spark, m_board->particles.GetObject(), from,
                           m_board->gridView.GetWorldPositionForIndex(target), duration, 0.12f);
        duration += m_sparkInterval;
    }
}

// An area that is hit from afar has its middle where the piece comes down.
GridIndex SpecialTokenEffect::TargetOf(const GridDamageData& strike) {
    const bool isSingle = strike.damagedIndices.size() == 1;
    return isSingle ? strike.damagedIndices.front() : strike.sourceGridIndex;
}

void SpecialTokenEffect::SendSeekers() const {
    const Vec2 from = GetObject().WorldPosition().XY();
    for (std::size_t i = 1; i < m_damages.size(); ++i) {
        FlyingEffect::Send(m_seeker, m_board->particles.GetObject(), from,
                           m_board->gridView.GetWorldPositionForIndex(TargetOf(*m_damages[i])), m_seekerDuration,
                           i % 2 ? 0.35f : -0.35f);
    }
}

void SpecialTokenEffect::Strike() const {
    m_board->PlaySound(m_strikeSound);
    for (std::size_t i = 1; i < m_damages.size(); ++i) {
        m_board->PlayEffect(m_strikeExplosion, m_board->gridView.GetWorldPositionForIndex(TargetOf(*m_damages[i])));
        SendRockets(*m_damages[i]);
    }
}

}  // namespace Velmora::Grid
