#include "board/view/actions/claim_actions.h"

#include <random>

namespace Velmora::Grid::GridViewActions {

using engine::Lerp;
using engine::Vec2;

namespace {

constexpr int k_flyingOrder = 7;

// Only for looks; the board's own numbers are never touched.
float RandomPart(float range) {
    static std::minstd_rand random;
    return std::uniform_real_distribution<float>(1 - range, 1 + range)(random);
}

}  // namespace

ClaimTokenRemovedObjective::ClaimTokenRemovedObjective(PlaybackContext& board, GridEntityPtr entity,
                                                       NumericID objectiveID, Flyer flyer, bool isMerged,
                                                       const EntityRemovedData* removal)
    : EntityViewAction(board, std::move(entity)), m_objectiveID(objectiveID), m_flyer(flyer), m_isMerged(isMerged) {
    if (removal && removal->syncWithRemovedEntity) m_syncIndex = removal->sourceIndex;
}

void ClaimTokenRemovedObjective::CalculateViewTimings(const MappedTimeModel& times) {
    if (m_syncIndex) m_startTime = times.LastStartTime(*m_syncIndex);
    // The copy leaves as the piece itself slides into the merge.
    else if (m_isMerged) m_startTime = times.GetLastStartTime(m_entity->GridIndices());
    else m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    // Those that arrive later fly longer.
    const float delay = std::max(0.0f, times.AtObjective(m_objectiveID) - m_startTime);
    m_duration = m_board.settings.claim.popOffDuration + m_board.settings.claim.duration + delay;
}

void ClaimTokenRemovedObjective::ApplyViewTimings(MappedTimeModel& times) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    times.SetTimeForObjective(m_objectiveID,
                              std::max(m_startTime, times.AtObjective(m_objectiveID)) + claim.staggerTime, this);
    if (m_flyer == Flyer::OwnView)
        times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, claim.cellOccupationTime, this);
}

void ClaimTokenRemovedObjective::Start() {
    GridEntityView* view = View();
    const auto target = m_board.surroundings.GetLocationOfObjectiveView(m_objectiveID);
    if (!view || !target) return;
    const ClaimFlightSettings& claim = m_board.settings.claim;
    if (m_flyer == Flyer::OwnView) {
        view->DestroyClipGraph();
        m_board.gridView.ForgetEntityView(m_entity->ID());
        view->GetObject().SetParent(&m_board.gridView.GetObject(), true);
        m_flying = view;
        m_board.PlayEffect(view->Playback().removeEffect, view->GetObject().WorldPosition().XY());
    } else {
        m_flying = view->GetObject().Clone(&m_board.gridView.GetObject()).Get<GridEntityView>();
        m_flying->GetObject().SetWorldPosition(view->GetObject().WorldPosition());
        m_flying->ShowCollected(*view);
        m_flying->SetVisible(true);
    }
    m_flying->SetLayer("Effects");
    m_flying->SetSortingOrder(k_flyingOrder);
    m_startPosition = m_flying->GetObject().WorldPosition().XY();
    m_startScale = m_flying->GetObject().Scale().x;
    m_endPosition = *target;
    m_firstPull = claim.firstPull * RandomPart(claim.randomRange);
    m_secondPull = claim.secondPull * RandomPart(claim.randomRange);
    m_board.PlaySound(m_flying->Playback().collectionAudioEvent);
}

void ClaimTokenRemovedObjective::Update(float elapsed) {
    if (!m_flying) return;
    const ClaimFlightSettings& claim = m_board.settings.claim;
    engine::Object& object = m_flying->GetObject();
    Vec2 position;
    float scale;
    if (elapsed < claim.popOffDuration) {
        const float progress = elapsed / claim.popOffDuration;
        scale = claim.popOffScale.At(progress);
        position = m_startPosition + claim.popOffOffset * engine::Eased(engine::Ease::EaseOutQuad, progress);
    } else {
        const float progress = engine::Clamp01((elapsed - claim.popOffDuration) / (m_duration - claim.popOffDuration));
        position = PositionInFlight(progress);
        scale = Lerp(claim.popOffScale.LastValue(), claim.finalScale, progress);
    }
    object.SetWorldPosition({position, object.WorldPosition().z});
    object.SetScale(m_startScale * scale);
}

Vec2 ClaimTokenRemovedObjective::PositionInFlight(float progress) const {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    const Vec2 start = m_startPosition + claim.popOffOffset;
    return engine::CubicBezier(start, start + m_firstPull, start + m_secondPull, m_endPosition,
                               engine::Eased(claim.easeMethod, progress));
}

void ClaimTokenRemovedObjective::Finish() {
    if (m_flying) m_flying->GetObject().Destroy();
    m_board.surroundings.ClaimObjective(m_objectiveID);
    m_board.PlaySound("token_collect");
}

void UpdateGameObjective::Start() {
    if (m_isAdding) m_board.surroundings.ClaimObjective(m_objectiveID);
    else m_board.surroundings.UnclaimObjective(m_objectiveID);
}

}  // namespace Velmora::Grid::GridViewActions
