/*
 * Sends temporary copies of a piece, or of its mark, from a duplicating piece to the objective
 * counters. The subclass constructors choose the clip, the delay and the duration, and the timing
 * methods trade start times with the shared time model. Start makes the copies, Update lets them
 * go once the delay is over and moves them, and Finish lands them and claims their objectives.
 * Actions on the same duplicator share its interruption event: one that starts makes an earlier
 * one release its copies at once.
 */
#include "board/view/actions/duplicator_actions.h"

namespace Velmora::Grid::GridViewActions {

DuplicatedFlights::DuplicatedFlights(PlaybackContext& board, GridEntityPtr duplicator,
                                     std::shared_ptr<const GridResolutionStage> stage)
    : EntityViewAction(board, std::move(duplicator)), m_stage(std::move(stage)) {
    const GridEntityView* view = View();
    m_duplicator = view ? view->Get<DuplicatorEffectComponent>() : nullptr;
}

// The handler is registered under this object's address, so it has to go before the object does,
// or a later action's Raise would call into a dead one.
DuplicatedFlights::~DuplicatedFlights() {
    if (m_duplicator) m_duplicator->RequestAnimationInterruptionEvent.RemoveAll(this);
}

void DuplicatedFlights::AddCopy(const GridEntity& entity, NumericID objectiveID, bool isMark) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    // Listed before the view is known to exist, so a copy without a picture still claims its
    // objective in Finish. The reference holds only until the next emplace_back.
    Copy& copy = m_copies.emplace_back(Copy{.objectiveID = objectiveID, .finalScale = claim.finalScale});
    GridView& board = m_board.gridView;
    GridEntityView* view = board.CreateTemporaryEntityView(entity, m_stage->GridEntityModel());
    if (!view) return;
    view->ShowCollected();
    engine::Object* flyer = &view->GetObject();
    engine::SpriteRef picture = view->RepresentativeView();
    GridEntityMark* mark = view->Mark();
    // When the mark is what counts, it flies alone and shrinks to its own final scale. Otherwise
    // the piece flies, with its mark hidden.
    if (mark && isMark) {
        flyer = &mark->GetObject();
        picture = mark->RepresentativeMarkSprite();
        copy.finalScale = claim.markFinalScale;
    } else if (mark) {
        mark->SetMarkVisibility(false);
    }
    // The flyer moves under the board's object first, so that a mark no longer hangs on the view
    // that is destroyed below.
    flyer->SetParent(&board.GetObject(), true);
    flyer->SetActive(false);
    if (flyer != &view->GetObject()) view->GetObject().Destroy();
    copy.flyer = flyer;
    // This copy is already in the list, so the first one asks for sprite 0 and the third for
    // sprite 2. Without a sprite, Release leaves the flyer where it is and starts it at scale 1.
    copy.internalSprite = m_duplicator ? m_duplicator->InternalSpriteView(m_copies.size() - 1) : nullptr;
    if (!copy.internalSprite) return;
    copy.internalSprite->SetSprite(std::move(picture));
    copy.internalSprite->GetObject().SetActive(true);
}

void DuplicatedFlights::Start() {
    if (m_duplicator) {
        // Raised before this action adds its own handler, so the request goes to those that were
        // there earlier.
        m_duplicator->RequestAnimationInterruptionEvent.Raise(*this);
        m_duplicator->RequestAnimationInterruptionEvent.Add(this, &DuplicatedFlights::OnInterruptionRequested);
    }
    // Called from here because a virtual call in the base constructor would not reach the
    // subclass's version.
    CreateCopies();
    if (GridEntityView* view = View()) m_playing = view->PlayPausedAnimationClip(m_clip);
}

// What waits leaves at once, and the piece is free for the next ones.
void DuplicatedFlights::OnInterruptionRequested(const IGridViewAction& by) {
    if (&by == this || m_isReleased) return;
    // The flight now counts from this moment while m_duration stays, so it gets longer. With a
    // delay of 1 and a duration of 1.5, an interruption at 0.4 gives 1.1 of flight instead of 0.5.
    m_delayBeforeStart = m_elapsed;
    Release();
    StopClip();
}

void DuplicatedFlights::StopClip() {
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
    // Several paths lead here. With the handle cleared, a second call can't remove the same clip
    // after a later action has started it again on this piece.
    m_playing = {};
}

void DuplicatedFlights::Release() {
    m_isReleased = true;
    for (Copy& copy : m_copies) {
        const auto target = m_board.surroundings.GetLocationOfObjectiveView(copy.objectiveID);
        // A copy whose counter has no place begins no flight; Finish then destroys its flyer
        // directly.
        if (!copy.flyer || !target) continue;
        float scale = 1;
        if (copy.internalSprite) {
            // Place and size are read from the sprite as the clip has moved it, before the sprites
            // are hidden at the end.
            const engine::Object& place = copy.internalSprite->GetObject();
            copy.flyer->SetWorldPosition(place.WorldPosition());
            scale = place.Scale().x;
        }
        copy.flight.Begin(m_board, *copy.flyer, *target, m_board.settings.claim.copyRangeFactor);
        copy.flight.SetScales(scale, copy.finalScale);
        if (const auto* view = copy.flyer->Get<GridEntityView>())
            m_board.PlaySound(view->Playback().collectionAudioEvent);
    }
    if (m_duplicator) m_duplicator->HideInternalSprites();
}

void DuplicatedFlights::Update(float elapsed) {
    m_elapsed = elapsed;
    m_playing.SetTime(elapsed);
    if (elapsed > LengthOf(m_clip)) StopClip();
    if (elapsed < m_delayBeforeStart) return;
    if (!m_isReleased) Release();
    // With a delay of 0.8 and a duration of 1.3, an elapsed time of 1.05 is halfway.
    const float progress = engine::Clamp01((elapsed - m_delayBeforeStart) / (m_duration - m_delayBeforeStart));
    for (Copy& copy : m_copies) copy.flight.Fly(progress);
}

void DuplicatedFlights::Finish() {
    StopClip();
    for (Copy& copy : m_copies) {
        if (copy.flight.Flyer()) copy.flight.Land();
        else if (copy.flyer) copy.flyer->Destroy();
        // Once for each copy, so three copies count three times, even those that had no picture.
        m_board.surroundings.ClaimObjective(copy.objectiveID);
        m_board.PlaySound("token_collect");
    }
}

DuplicateAndClaimObjective::DuplicateAndClaimObjective(PlaybackContext& board,
                                                       std::shared_ptr<const GridResolutionStage> stage,
                                                       std::shared_ptr<const DuplicateAndClaimEntitiesData> duplicates,
                                                       bool isShortened)
    : DuplicatedFlights(board, duplicates->spawner, std::move(stage)), m_duplicates(std::move(duplicates)) {
    if (m_duplicator) {
        m_clip = m_duplicator->DuplicationAnimationClip(isShortened);
        m_delayBeforeStart = m_duplicator->DelayBeforeStart(isShortened);
    }
    // Without the component the delay stays 0, and the flight takes up the whole duration.
    m_duration = m_delayBeforeStart + board.settings.claim.duration;
}

void DuplicateAndClaimObjective::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
}

void DuplicateAndClaimObjective::ApplyViewTimings(MappedTimeModel& times) {
    // The cells are held for the component's write time only, not until the copies arrive.
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_duplicator ? m_duplicator->BoardWriteTime() : 0,
                               this);
}

void DuplicateAndClaimObjective::Start() {
    DuplicatedFlights::Start();
    // Only after the base has made the copies from the original.
    m_board.gridView.DestroyGridEntityView(m_duplicates->originalEntity->ID());
}

void DuplicateAndClaimObjective::CreateCopies() {
    for (const auto& duplicate : m_duplicates->duplicatedToObjectiveMapping)
        AddCopy(*m_duplicates->originalEntity, duplicate.objectiveID, duplicate.isMarked);
}

ClaimPermanentCollectableSpawnsObjective::ClaimPermanentCollectableSpawnsObjective(
    PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
    std::shared_ptr<const ClaimedObjectiveData> claim,
    std::shared_ptr<const PermanentCollectableSpawnedEntityData> spawn)
    : DuplicatedFlights(board, claim->entity, std::move(stage)), m_claim(std::move(claim)), m_spawn(std::move(spawn)) {
    if (m_duplicator) m_clip = m_duplicator->DuplicationAnimationClip(false);
    m_delayBeforeStart = LengthOf(m_clip);
    m_duration = m_delayBeforeStart + board.settings.claim.duration;
}

void ClaimPermanentCollectableSpawnsObjective::CalculateViewTimings(const MappedTimeModel& times) {
    // Both the spawn and its damage may be missing; the piece's own cells then set the start.
    const auto* damage = m_spawn ? m_spawn->damageData.get() : nullptr;
    // Together with what is going on where the damage came from.
    m_startTime =
        damage ? times.LastStartTime(damage->sourceIndex) : times.GetSynchronizedTime(m_entity->GridIndices());
}

void ClaimPermanentCollectableSpawnsObjective::ApplyViewTimings(MappedTimeModel& times) {
    const ClaimFlightSettings& claim = m_board.settings.claim;
    // Moves the counter's time on, so that the next claim for it comes later. A start at 2, a
    // counter at 1.5 and a stagger of 0.1 give 2.1.
    times.SetTimeForObjective(m_claim->objectiveID,
                              std::max(m_startTime, times.AtObjective(m_claim->objectiveID)) + claim.staggerTime, this);
    // Holds the cells until the start plus the occupation time, but never moves them back. With a
    // start at 2 and an occupation of 0.5, cells already at 2.3 get 0.2 more, and cells at 3 get
    // 0.
    const float from = std::max(m_startTime, times.GetSynchronizedTime(m_entity->GridIndices()));
    times.SetTimeAtGridIndices(m_entity->GridIndices(), from,
                               std::max(0.0f, m_startTime + claim.cellOccupationTime - from), this);
}

void ClaimPermanentCollectableSpawnsObjective::CreateCopies() {
    for (int i = 0; i < (m_spawn ? m_spawn->spawnCount : 1); ++i) AddCopy(*m_entity, m_claim->objectiveID);
}

}  // namespace Velmora::Grid::GridViewActions
