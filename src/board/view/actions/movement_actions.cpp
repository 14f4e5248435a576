/*
 * Moves pieces across the board one cell at a time, lets them settle, and brings new ones in. The
 * way is covered under an acceleration model whose exit speed one step can hand to the next, so
 * steps join without a jerk. Constructors fix durations, and for a spawn also create the view, so
 * the actions have to be built in playing order. After that the time model gives the start, Update
 * places views by elapsed time, and Finish clears up clips or drawing order.
 */
#include "board/view/actions/movement_actions.h"

namespace Velmora::Grid::GridViewActions {

using engine::Clamp01;
using engine::Lerp;
using engine::Vec2;

// Looked up again on each call, so a piece or follower whose view is missing is passed over, and
// the list may be empty.
ViewList MovingViews(const PlaybackContext& board, const EntityMovementData& movement) {
    ViewList views;
    if (GridEntityView* view = board.ViewOf(*movement.entity)) views.push_back(view);
    for (const GridEntityPtr& follower : movement.followingEntities) {
        if (GridEntityView* view = board.ViewOf(*follower)) views.push_back(view);
    }
    return views;
}

// --- falling

FallWithGravity::FallWithGravity(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement,
                                 const IAcceleratingGridViewAction* previous)
    : EntityViewAction(board, movement->entity),
      m_movement(std::move(movement)),
      m_acceleration(previous ? previous->ExitSpeed() : board.settings.initialFallSpeed,
                     board.settings.movementAcceleration, board.settings.movementMaxSpeed),
      m_destination(CellsWithOffset(*m_entity, m_movement->offset)) {
    // A distance of 1 is one cell. The step before must already be built, since its exit speed is
    // this one's entry speed; the first step of a fall takes the speed from the settings.
    m_duration = m_acceleration.GetTimeElapsedAtDistance(1);
    m_exitSpeed = m_acceleration.GetSpeedAtTime(m_duration);
}

void FallWithGravity::CalculateViewTimings(const MappedTimeModel& times) {
    // Both the cells it leaves and the cells it enters must be ready: 0.4 for its own and 0.6 for
    // the destination give 0.6.
    m_startTime =
        std::max(times.GetSynchronizedTime(m_entity->GridIndices()), times.GetSynchronizedTime(SpanOf(m_destination)));
}

void FallWithGravity::ApplyViewTimings(MappedTimeModel& times) {
    // The cells left behind are held for the stagger time and the destination for the whole step,
    // so the piece behind can follow before this one is down. For a piece of several cells the two
    // lists can overlap, and the destination is written last.
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_board.settings.staggerTimeAfterMove, this);
    times.SetTimeAtGridIndices(SpanOf(m_destination), m_startTime, m_duration, this);
}

void FallWithGravity::Start() {
    m_startPosition = m_board.gridView.CalculatePositionForEntity(*m_entity);
    m_endPosition = m_board.gridView.CalculatePositionForEntity(*m_entity, m_movement->offset);
    // The piece takes the first order and its followers the next ones, so from 20 on they get 20,
    // 21 and 22 and stay above what carries them.
    int order = m_board.settings.zMoveSortingOrder;
    // Taken at the cell it falls into. Without layering the height is 0, and so is the depth.
    const float height =
        m_board.layering ? m_board.layering->GetRelativeHeightAtIndex(m_entity->Origin() + m_movement->offset) : 0;
    for (GridEntityView* view : MovingViews(m_board, *m_movement)) {
        view->SetSortingOrder(order++);
        view->SetDepth(-height * m_board.settings.zMaxSortingOffsetDuringMove);
    }
}

void FallWithGravity::Update(float elapsed) {
    // The clamp stops a long frame from carrying the piece past its cell.
    const Vec2 position =
        Lerp(m_startPosition, m_endPosition, Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed)));
    for (GridEntityView* view : MovingViews(m_board, *m_movement)) view->SetPosition(position);
}

void FallWithGravity::Finish() {
    for (GridEntityView* view : MovingViews(m_board, *m_movement)) {
        // The last Update may have stopped short, say at 0.97 of the way. Depth and order undo
        // what Start set; a following step sets them again.
        view->SetPosition(m_endPosition);
        view->SetDepth(0);
        view->ResetSortingOrder();
    }
}

// --- landing

MovementLanding::MovementLanding(PlaybackContext& board, GridEntityPtr entity, CoordinateOffset offset,
                                 Direction direction)
    : EntityViewAction(board, std::move(entity)), m_cells(CellsWithOffset(*m_entity, offset)) {
    // The view has to exist when this is built. For a new piece the constructor of SpawnEntity
    // sees to that.
    if (const GridEntityView* view = View()) m_clip = ClipFor(view->Playback().moveLandingAnimations, direction);
    m_duration = LengthOf(m_clip);
}

void MovementLanding::CalculateViewTimings(const MappedTimeModel& times) {
    // Waits on the cells where the piece comes to rest, not those it has in the model now.
    m_startTime = times.GetSynchronizedTime(SpanOf(m_cells));
}

void MovementLanding::Start() {
    GridEntityView* view = View();
    // Without a clip there is no sound either.
    if (!view || !m_clip) return;
    m_board.PlaySound("token_drop");
    m_playing = view->PlayPausedAnimationClip(m_clip);
}

void MovementLanding::Finish() {
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
}

// --- arriving

SpawnEntity::SpawnEntity(PlaybackContext& board, std::shared_ptr<const EntitySpawnData> spawn,
                         const GridEntityModel& model, bool shouldPlayAnimation)
    : EntityViewAction(board, spawn->entity),
      m_spawn(std::move(spawn)),
      m_shouldPlayAnimation(shouldPlayAnimation),
      m_acceleration(board.settings.initialSpawnSpeed, board.settings.movementAcceleration,
                     board.settings.movementMaxSpeed) {
    // Created here rather than in Start, so that actions built later can find the view. It stays
    // hidden until Start, or until another action shows it.
    if (GridEntityView* view = board.gridView.CreateEntityView(*m_entity, model)) {
        view->SetVisible(false);
        if (shouldPlayAnimation) m_clip = view->Playback().spawnAnimation;
    }
    // Without a direction the move time stays 0, and the piece counts as arrived on its first
    // update.
    if (m_spawn->hasDirection) {
        m_moveDuration = m_acceleration.GetTimeElapsedAtDistance(1);
        m_exitSpeed = m_acceleration.GetSpeedAtTime(m_moveDuration);
    }
    // The longer of the two counts: a move of 0.2 with a clip of 0.5 lasts 0.5.
    m_duration = std::max(m_moveDuration, LengthOf(m_clip));
}

void SpawnEntity::CalculateViewTimings(const MappedTimeModel& times) {
    // Starts along with whatever last started on these cells, without waiting for its end and
    // without the spawn delay.
    if (m_spawn->copyTime) {
        m_startTime = times.GetLastStartTime(m_entity->GridIndices());
        return;
    }
    m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    if (m_spawn->hasDirection) m_startTime += m_board.settings.incomingTokenSpawnDelay;
}

void SpawnEntity::ApplyViewTimings(MappedTimeModel& times) {
    // A piece that just appears, or copies its time, holds no cells. One that moves in holds them
    // for the move, not for a longer clip.
    if (m_spawn->copyTime || !m_spawn->hasDirection) return;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_moveDuration, this);
}

void SpawnEntity::Start() {
    // The start is the end unless a side is given. An end at (2, 5) with a side offset of (0, 1)
    // starts at (2, 6).
    m_endPosition = m_startPosition = m_board.gridView.CalculatePositionForEntity(*m_entity);
    if (m_spawn->hasDirection)
        m_startPosition += m_board.Layout().GetCoordinateOffsetFromDirection(m_spawn->spawnDirection).ToVector2();
    GridEntityView* view = View();
    if (!view || !m_shouldPlayAnimation) return;
    view->SetPosition(m_startPosition);
    view->SetVisible(true);
    m_playing = view->PlayPausedAnimationClip(m_clip);
    m_board.PlaySound(view->Playback().spawnAudioEvent);
}

void SpawnEntity::Update(float elapsed) {
    m_playing.SetTime(elapsed);
    GridEntityView* view = View();
    // Once it has arrived, others may move it on.
    if (!view || m_hasArrived) return;
    // With a move of 0.2 and a clip of 0.5, the first update at or past 0.2 sets the exact end.
    // Later ones advance the clip alone, so a fall that has begun meanwhile isn't pulled back.
    m_hasArrived = elapsed >= m_moveDuration;
    if (m_hasArrived) return view->SetPosition(m_endPosition);
    view->SetPosition(
        Lerp(m_startPosition, m_endPosition, Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed))));
}

void SpawnEntity::Finish() {
    GridEntityView* view = View();
    // The position is left as it is, since another action may already own it.
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
}

}  // namespace Velmora::Grid::GridViewActions
