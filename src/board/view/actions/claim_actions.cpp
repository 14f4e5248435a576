/*
 * Times and plays the flight of pieces to the counters of their objectives. CalculateViewTimings
 * reads start and duration from the shared time model and must come before ApplyViewTimings, which
 * writes back how long the counter, and in some cases the cells, are taken, so that later actions
 * queue up behind. Start, Update and Finish then drive a ClaimFlight. The flying actions change
 * the counter in Finish, even if no flyer could be made, while the action without a flight does so
 * in Start.
 */
#include "board/view/actions/claim_actions.h"

#include "board/view/playback/stagger.h"

namespace Velmora::Grid::GridViewActions {

ClaimTokenRemovedObjective::ClaimTokenRemovedObjective(PlaybackContext& board,
                                                       std::shared_ptr<const GridResolutionStage> stage,
                                                       std::shared_ptr<const ClaimedObjectiveData> claim,
                                                       ClaimFlyer flyer, std::optional<SpecialFormation> formation)
    : EntityViewAction(board, claim->entity),
      m_stage(std::move(stage)),
      m_claim(std::move(claim)),
      m_flyer(flyer),
      m_formation(formation) {
    const GridEntityView* view = View();
    // Pieces of a formation keep a pop-off time of 0, so Update never reaches the division by it
    // for them.
    if (!m_formation) m_popOffTime = board.settings.claim.PopOffTime(view ? view->Playback().popOffTimeOverride : -1);
    if (m_claim->removeData && !m_formation) JoinWave();
}

// Finds how long the piece waits behind the start of its removal. Its own stagger counts from the
// source cell and needs a synchronized removal; the stagger of the source counts from the top left
// of the board and comes on top, so 0.1 s and 0.3 s make 0.4 s.
void ClaimTokenRemovedObjective::JoinWave() {
    const EntityRemovedData& removal = *m_claim->removeData;
    const GridEntityView* view = m_board.gridView.GetPlannedEntityView(m_entity->ID());
    if (IsSynchronized() && view && view->Playback().collectionStagger.staggerType == StaggerType::Manhattan)
        m_waveDelay = ManhattanTiming(removal.sourceIndex, m_entity->Origin(), view->Playback().collectionStagger);

    const GridEntityView* source = m_board.gridView.GetPlannedEntityView(removal.sourceEntityID);
    if (removal.removeFromSynchronization || !source ||
        source->Playback().collectionStagger.staggerType != StaggerType::StaggeredFromBoardTopLeft)
        return;
    // Rows count upwards: on a board 9 cells high this is {0, 8}.
    const GridIndex topLeft{0, m_board.Layout().Height() - 1};
    m_waveDelay += ManhattanTiming(topLeft, m_claim->gridIndex, source->Playback().collectionStagger);
    m_isInWaveOfSource = true;
}

// Pieces of a formation queue up per special token, under its cell, and not in the common queue of
// the objective.
float ClaimTokenRemovedObjective::Arrival(const MappedTimeModel& times) const {
    return m_formation ? times.AtObjective(m_claim->objectiveID, m_formation->specialIndex)
                       : times.AtObjective(m_claim->objectiveID);
}

void ClaimTokenRemovedObjective::CalculateViewTimings(const MappedTimeModel& times) {
    if (IsSynchronized()) m_startTime = times.LastStartTime(m_claim->removeData->sourceIndex);
    else m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    if (m_formation) m_startTime = std::max(m_startTime, times.AtGridIndex(m_formation->specialIndex));
    m_startTime += m_waveDelay;
    // Measured after the wave delay, so that time spent waiting for the wave also counts as
    // waiting for the counter. With a start at 1.0 s, a counter free at 1.4 s, 0.2 s of pop-off
    // and 0.5 s of flight, the delay is 0.4 s and the duration 1.1 s.
    m_travelDelay = std::max(0.0f, Arrival(times) - m_startTime);
    m_duration = m_travelDelay + m_popOffTime + m_board.settings.claim.duration;
}

void ClaimTokenRemovedObjective::ApplyViewTimings(MappedTimeModel& times) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    const float arrival = std::max(m_startTime, Arrival(times));
    // The larger the formation, the closer its pieces follow each other: a stagger time of 0.2 s,
    // a factor of 0.5 and a count of 6 give 0.2 / 4 = 0.05 s. The cells of these pieces are not
    // held here.
    if (m_formation) {
        const float stagger =
            claim.staggerTime / (claim.specialStaggerFactor * static_cast<float>(m_formation->count) + 1);
        times.SetTimeForObjective(m_claim->objectiveID, m_formation->specialIndex, arrival + stagger, this);
        return;
    }
    // A wave is apart already.
    times.SetTimeForObjective(m_claim->objectiveID, arrival + (m_isInWaveOfSource ? 0 : claim.staggerTime), this);
    // A copy leaves the piece's own view alone, so its cells need not be held.
    if (m_flyer == ClaimFlyer::Copy) return;
    // A synchronized piece follows its source and may start before its own cells are due. With a
    // start at 1.0 s, cells due at 1.1 s and an occupation of 0.3 s, the cells are held from 1.1 s
    // for 0.2 s.
    const float from =
        IsSynchronized() ? std::max(m_startTime, times.GetSynchronizedTime(m_entity->GridIndices())) : m_startTime;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), from,
                               std::max(0.0f, m_startTime + claim.cellOccupationTime - from), this);
}

void ClaimTokenRemovedObjective::Start() {
    const auto target = m_board.surroundings.GetLocationOfObjectiveView(m_claim->objectiveID);
    const GridIndex cell = m_formation ? m_formation->specialIndex : m_claim->gridIndex;
    GridEntityView* flyer = target ? TakeClaimFlyer(m_board, *m_stage, *m_entity, m_flyer, cell) : nullptr;
    if (!flyer) return;
    m_flight.Begin(m_board, flyer->GetObject(), *target, SpreadOf(m_formation, m_board.settings.claim));
    // Those behind it wait inside the special token.
    if (m_formation) flyer->SetVisible(m_travelDelay <= 0);
    if (!m_claim->removeData || !m_claim->removeData->muteAudio)
        m_board.PlaySound(flyer->Playback().collectionAudioEvent);
}

void ClaimTokenRemovedObjective::Update(float elapsed) {
    if (!m_flight.Flyer()) return;
    if (elapsed < m_popOffTime) return m_flight.PopOff(elapsed / m_popOffTime);
    // Pieces from the board fly the longer the later they may arrive.
    const float departure = m_formation ? m_travelDelay : m_popOffTime;
    // With a travel delay of 0.4 s and a claim duration of 0.5 s, a piece from the board flies for
    // 0.9 s, while one of a formation waits 0.4 s and flies for 0.5 s.
    if (elapsed < departure) return;
    m_flight.Flyer()->SetActive(true);
    m_flight.Fly(engine::Clamp01((elapsed - departure) / (m_duration - departure)));
}

void ClaimTokenRemovedObjective::Finish() {
    m_flight.Land();
    m_board.surroundings.ClaimObjective(m_claim->objectiveID);
    m_board.PlaySound("token_collect");
}

ClaimOrRemoveCollectableProperty::ClaimOrRemoveCollectableProperty(
    PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
    std::shared_ptr<const CollectableObjectiveData> collectable)
    : EntityViewAction(board, collectable->entity), m_stage(std::move(stage)), m_collectable(std::move(collectable)) {
    // The target stays empty when there is no objective, and the other methods take that as the
    // sign to fade the piece out and claim nothing.
    if (m_collectable->Objective)
        m_target = board.surroundings.GetLocationOfObjectiveView(m_collectable->Objective->ID());
}

void ClaimOrRemoveCollectableProperty::CalculateViewTimings(const MappedTimeModel& times) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    m_startTime = times.LastStartTime(m_collectable->sourceIndex);
    m_duration = claim.popOffDuration;
    if (!m_target) return;
    // Here the wait comes first, then the pop-off, then the flight: 0.3 s, 0.2 s and 0.5 s make an
    // action of 1 s.
    m_travelDelay = std::max(0.0f, times.AtObjective(m_collectable->Objective->ID()) - m_startTime);
    m_duration += m_travelDelay + claim.duration;
}

void ClaimOrRemoveCollectableProperty::ApplyViewTimings(MappedTimeModel& times) {
    if (!m_target) return;
    const NumericID objective = m_collectable->Objective->ID();
    // The counter is taken for one stagger step per flyer, whatever the spawn count.
    times.SetTimeForObjective(
        objective, std::max(m_startTime, times.AtObjective(objective)) + m_board.settings.claim.staggerTime, this);
}

void ClaimOrRemoveCollectableProperty::Start() {
    ShowWhatIsLeft();
    GridView& board = m_board.gridView;
    GridEntityView* flyer = board.CreateTemporaryEntityView(*m_entity, m_stage->GridEntityModel());
    if (!flyer) return;
    flyer->ShowCollected();
    flyer->GetObject().SetParent(&board.GetObject(), true);
    // The zero end point is never flown to, since Update calls Fly only when there is a target.
    m_flight.Begin(m_board, flyer->GetObject(), m_target.value_or(engine::Vec2{}));
    flyer->SetVisible(m_travelDelay <= 0);
    m_board.PlaySound(flyer->Playback().collectionAudioEvent);
}

void ClaimOrRemoveCollectableProperty::ShowWhatIsLeft() {
    GridEntityView* view = View();
    // A newer transform may have changed the view already, and this older state must not overwrite
    // it.
    if (!view || view->HasNewerTransformAction(*this)) return;
    view->SetCurrentTransformAction(*this);
    view->RefreshState(m_collectable->entityPropertyData.Properties());
    view->PlayIdleAnimationForState();
}

void ClaimOrRemoveCollectableProperty::Update(float elapsed) {
    const float popOffTime = m_board.settings.claim.popOffDuration;
    const float sinceDeparture = elapsed - m_travelDelay;
    if (!m_flight.Flyer() || sinceDeparture < 0) return;
    m_flight.Flyer()->SetActive(true);
    if (sinceDeparture < popOffTime) {
        if (!m_target) m_flight.Flyer()->Get<GridEntityView>()->SetAlpha(1 - sinceDeparture / popOffTime);
        return m_flight.PopOff(sinceDeparture / popOffTime);
    }
    if (m_target) m_flight.Fly(engine::Clamp01((sinceDeparture - popOffTime) / m_board.settings.claim.duration));
}

void ClaimOrRemoveCollectableProperty::Finish() {
    m_flight.Land();
    if (!m_target) return;
    // One flyer stands for the whole count: with a spawn count of 3 the objective is claimed three
    // times as it lands.
    for (int i = 0; i < m_collectable->spawnCount; ++i)
        m_board.surroundings.ClaimObjective(m_collectable->Objective->ID());
    m_board.PlaySound("token_collect");
}

void UpdateGameObjective::Start() {
    if (m_isAdding) m_board.surroundings.ClaimObjective(m_objectiveID);
    else m_board.surroundings.UnclaimObjective(m_objectiveID);
}

}  // namespace Velmora::Grid::GridViewActions
