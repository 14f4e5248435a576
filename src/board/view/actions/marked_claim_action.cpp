/*
 * Takes a piece to its objective counter, its mark to another, or just one of the two. The
 * constructor sorts the claims into a token and a mark tracker, which the later steps share. The
 * token's flight carries the whole piece while it pops off; Leave then parts the mark from it, and
 * Update moves what is left to fly. Finish lands both and changes the counters.
 */
#include "board/view/actions/marked_claim_action.h"

namespace Velmora::Grid::GridViewActions {

ClaimMarkedTokenRemovedObjective::ClaimMarkedTokenRemovedObjective(
    PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
    std::shared_ptr<const ClaimMarkedObjectiveData> claim, ClaimFlyer flyer, std::optional<SpecialFormation> formation)
    : EntityViewAction(board, claim->entity),
      m_stage(std::move(stage)),
      m_claim(std::move(claim)),
      m_flyer(flyer),
      m_formation(formation) {
    (m_claim->CollectMark ? m_mark : m_token).claim = m_claim.get();
    (m_claim->CollectMark ? m_token : m_mark).claim = m_claim->simultaneousClaimAction.get();
    const GridEntityView* view = View();
    m_isOfOneCell = view && view->Playback().collectMultiIndexAsIndividualEntities;
    if (!m_formation) m_popOffTime = board.settings.claim.PopOffTime(view ? view->Playback().popOffTimeOverride : -1);
}

std::span<const GridIndex> ClaimMarkedTokenRemovedObjective::Cells() const {
    // The span points into the claim's own index, not at a temporary, so it can be returned.
    if (m_isOfOneCell) return {&m_claim->gridIndex, 1};
    return m_entity->GridIndices();
}

void ClaimMarkedTokenRemovedObjective::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.GetSynchronizedTime(Cells());
    if (m_formation) m_startTime = std::max(m_startTime, times.AtGridIndex(m_formation->specialIndex));
    // Both leave together, and so the later counter decides.
    float delay = 0;
    for (const ObjectiveCollectionTracker* tracker : {&m_mark, &m_token}) {
        // With a start at 1 and counters at 1.2 and 1.5, the delay is 0.5. Counters that are free
        // before the start add nothing.
        if (tracker->claim) delay = std::max(delay, times.AtObjective(tracker->claim->objectiveID) - m_startTime);
    }
    m_duration = delay + m_popOffTime + m_board.settings.claim.duration;
}

void ClaimMarkedTokenRemovedObjective::ApplyViewTimings(MappedTimeModel& times) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    for (const ObjectiveCollectionTracker* tracker : {&m_token, &m_mark}) {
        if (!tracker->claim) continue;
        const NumericID objective = tracker->claim->objectiveID;
        times.SetTimeForObjective(objective, std::max(m_startTime, times.AtObjective(objective)) + claim.staggerTime,
                                  this);
    }
    // A copy leaves the piece's own view in place, so only the own view holds the cells.
    if (m_flyer == ClaimFlyer::OwnView)
        times.SetTimeAtGridIndices(Cells(), m_startTime, claim.cellOccupationTime, this);
}

void ClaimMarkedTokenRemovedObjective::Start() {
    const GridIndex cell = m_formation ? m_formation->specialIndex : m_claim->gridIndex;
    GridEntityView* token = TakeClaimFlyer(m_board, *m_stage, *m_entity, m_flyer, cell);
    if (!token) return;
    // Without a token claim the mark's objective stands in, since the flight needs a target even
    // just to pop off. Leave destroys such a token before it flies.
    const NumericID objective = (m_token.claim ? m_token : m_mark).claim->objectiveID;
    const auto target = m_board.surroundings.GetLocationOfObjectiveView(objective);
    m_token.flight.Begin(m_board, token->GetObject(), target.value_or(engine::Vec2{}),
                         SpreadOf(m_formation, m_board.settings.claim));
    m_board.PlaySound(token->Playback().collectionAudioEvent);
}

void ClaimMarkedTokenRemovedObjective::Update(float elapsed) {
    if (elapsed < m_popOffTime) {
        if (m_token.flight.Flyer()) m_token.flight.PopOff(elapsed / m_popOffTime);
        return;
    }
    // Once, on the first update after the pop-off, and before the first Fly, because Leave begins
    // the mark's flight.
    if (!std::exchange(m_hasLeft, true)) Leave();
    const float progress = engine::Clamp01((elapsed - m_popOffTime) / (m_duration - m_popOffTime));
    if (m_token.claim) m_token.flight.Fly(progress);
    m_mark.flight.Fly(progress);
}

// The mark and its bearer part.
void ClaimMarkedTokenRemovedObjective::Leave() {
    if (!m_token.flight.Flyer()) return;
    engine::Object& token = *m_token.flight.Flyer();
    const GridEntityView* view = token.Get<GridEntityView>();
    GridEntityMark* mark = view->Mark();
    if (mark && m_mark.claim) {
        const auto target = m_board.surroundings.GetLocationOfObjectiveView(m_mark.claim->objectiveID);
        // Taken off the token first, since the token may be destroyed below.
        mark->GetObject().SetParent(&m_board.gridView.GetObject(), true);
        m_mark.flight.Begin(m_board, mark->GetObject(), target.value_or(engine::Vec2{}));
        m_mark.flight.SetScales(1, m_board.settings.claim.markFinalScale);
    } else if (mark) {
        mark->SetMarkVisibility(false);
    }
    // A token that counts flies on. Otherwise its remove effect plays where it stands, and its
    // place has to be read before it is destroyed.
    if (m_token.claim) return;
    m_board.PlayEffect(view->RemoveEffect(), token.WorldPosition().XY());
    token.Destroy();
}

void ClaimMarkedTokenRemovedObjective::Land(ObjectiveCollectionTracker& tracker) {
    tracker.flight.Land();
    // A tracker without a claim changes no counter and makes no sound. With a claim, the counter
    // changes even if no picture flew.
    if (!tracker.claim) return;
    if (tracker.claim->isAdding) m_board.surroundings.ClaimObjective(tracker.claim->objectiveID);
    else m_board.surroundings.UnclaimObjective(tracker.claim->objectiveID);
    m_board.PlaySound("token_collect");
}

void ClaimMarkedTokenRemovedObjective::Finish() {
    Land(m_token);
    Land(m_mark);
}

}  // namespace Velmora::Grid::GridViewActions
