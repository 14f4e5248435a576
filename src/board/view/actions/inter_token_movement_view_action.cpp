/*
 * Flies a copy of one entity to the cell of another. The constructor derives the duration from the
 * distance, ApplyViewTimings holds the target's cells until the arrival, and Update divides the
 * elapsed time between popping off and flying.
 */
#include "board/view/actions/inter_token_movement_view_action.h"

namespace Velmora::Grid::GridViewActions {

InterTokenMovementViewAction::InterTokenMovementViewAction(PlaybackContext& board,
                                                           std::shared_ptr<const GridResolutionStage> stage,
                                                           std::shared_ptr<const InterTokenMovementData> movement)
    : EntityViewAction(board, movement->entity),
      m_stage(std::move(stage)),
      m_movement(std::move(movement)),
      m_target(board.gridView.GetWorldPositionForIndex(m_movement->otherEntity->Origin())) {
    const InterEntityMovementSettings& settings = board.settings.interEntityMovement;
    const engine::Vec2 way = m_target - board.gridView.GetWorldPositionForIndex(m_entity->Origin());
    m_duration =
        board.settings.claim.popOffDuration + std::max(settings.minTravelTime, way.Length() * settings.timeDistFactor);
}

void InterTokenMovementViewAction::ApplyViewTimings(MappedTimeModel& times) {
    const auto target = m_movement->otherEntity->GridIndices();
    // If the target is busy until 3 and the flight runs from 2 to 3.5, only the remaining 0.5 is
    // added; a flight that ends earlier adds 0.
    const float from = std::max(m_startTime, times.GetSynchronizedTime(target));
    times.SetTimeAtGridIndices(target, from, std::max(0.0f, m_startTime + m_duration - from), this);
}

void InterTokenMovementViewAction::Start() {
    GridEntityPtr traveller = m_entity;
    // Another template can travel in its place, under the same ID and on the same cells.
    if (const SharedText id = m_movement->travelOverrideTemplateID; !id.empty())
        traveller = GridEntityBlock::Create(m_entity->ID(), id, m_entity->GridIndices());
    const GridEntityView* flyer = TakeClaimFlyer(m_board, *m_stage, *traveller, ClaimFlyer::Copy, m_entity->Origin());
    if (!flyer) return;
    m_flight.Begin(m_board, flyer->GetObject(), m_target);
    // The flight starts at the scale where the pop-off curve ends, so the size doesn't jump
    // between the two phases.
    m_flight.SetScales(m_board.settings.claim.popOffScale.LastValue(), 1);
}

void InterTokenMovementViewAction::Update(float elapsed) {
    if (!m_flight.Flyer()) return;
    const float popOffTime = m_board.settings.claim.popOffDuration;
    if (elapsed < popOffTime) m_flight.PopOff(elapsed / popOffTime);
    else m_flight.Fly((elapsed - popOffTime) / (m_duration - popOffTime));
}

}  // namespace Velmora::Grid::GridViewActions
