#include "board/view/actions/movement_actions.h"

namespace Velmora::Grid::GridViewActions {

using engine::Clamp01;
using engine::Lerp;
using engine::Vec2;

// --- falling

FallWithGravity::FallWithGravity(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement,
                                 const IAcceleratingGridViewAction* previous)
    : EntityViewAction(board, movement->entity),
      m_movement(std::move(movement)),
      m_acceleration(previous ? previous->ExitSpeed() : board.settings.initialFallSpeed,
                     board.settings.movementAcceleration, board.settings.movementMaxSpeed),
      m_destination(CellsWithOffset(*m_entity, m_movement->offset)) {
    m_duration = m_acceleration.GetTimeElapsedAtDistance(1);
    m_exitSpeed = m_acceleration.GetSpeedAtTime(m_duration);
}

void FallWithGravity::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime =
        std::max(times.GetSynchronizedTime(m_entity->GridIndices()), times.GetSynchronizedTime(SpanOf(m_destination)));
}

void FallWithGravity::ApplyViewTimings(MappedTimeModel& times) {
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_board.settings.staggerTimeAfterMove, this);
    times.SetTimeAtGridIndices(SpanOf(m_destination), m_startTime, m_duration, this);
}

template <class Visit>
void FallWithGravity::ForEachView(Visit visit) const {
    if (GridEntityView* view = View()) visit(*view, 0);
    int number = 0;
    for (const GridEntityPtr& follower : m_movement->followingEntities) {
        ++number;
        if (GridEntityView* view = m_board.ViewOf(*follower)) visit(*view, number);
    }
}

void FallWithGravity::Start() {
    m_startPosition = m_board.gridView.CalculatePositionForEntity(*m_entity);
    m_endPosition = m_board.gridView.CalculatePositionForEntity(*m_entity, m_movement->offset);
    ForEachView([this](GridEntityView& view, int number) {
        view.SetSortingOrder(m_board.settings.zMoveSortingOrder + number);
    });
}

void FallWithGravity::Update(float elapsed) {
    const Vec2 position =
        Lerp(m_startPosition, m_endPosition, Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed)));
    ForEachView([position](GridEntityView& view, int) { view.SetPosition(position); });
}

void FallWithGravity::Finish() {
    ForEachView([this](GridEntityView& view, int) {
        view.SetPosition(m_endPosition);
        view.ResetSortingOrder();
    });
}

// --- tunnels

void MoveByTunnel::Start() {
    FallWithGravity::Start();
    const IGridLayout& layout = m_board.Layout();
    m_entrance = m_startPosition +
                 layout.GetCoordinateOffsetFromDirection(m_movement->tunnelData->DirectionBegin()).ToVector2() / 2;
    m_exit =
        m_endPosition - layout.GetCoordinateOffsetFromDirection(m_movement->tunnelData->DirectionEnd()).ToVector2() / 2;
}

void MoveByTunnel::Update(float elapsed) {
    const float way = Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed));
    const bool isInside = way < 0.5f;
    const Vec2 position =
        isInside ? Lerp(m_startPosition, m_entrance, way * 2) : Lerp(m_exit, m_endPosition, way * 2 - 1);
    const float size = std::abs(way * 2 - 1);
    ForEachView([=](GridEntityView& view, int) {
        view.SetPosition(position);
        view.GetObject().SetScale(size);
    });
}

void MoveByTunnel::Finish() {
    FallWithGravity::Finish();
    ForEachView([](GridEntityView& view, int) { view.GetObject().SetScale(1); });
}

// --- conveyors

MoveByConveyor::MoveByConveyor(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement)
    : EntityViewAction(board, movement->entity), m_movement(std::move(movement)) {
    m_duration = board.settings.conveyorMovementTime;
}

void MoveByConveyor::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.AtGridIndex(m_entity->Origin());
}

void MoveByConveyor::Start() {
    m_startPosition = m_board.gridView.CalculatePositionForEntity(*m_entity);
    m_endPosition = m_board.gridView.CalculatePositionForEntity(*m_entity, m_movement->offset);
}

void MoveByConveyor::Update(float elapsed) {
    const float progress = Clamp01(elapsed / m_duration);
    const bool slides = !m_movement->ConveyorMoveData || m_movement->ConveyorMoveData->DestConnected();
    if (slides) return Place(Lerp(m_startPosition, m_endPosition, m_board.settings.conveyorMotion.At(progress)), 1);
    Place(progress < 0.5f ? m_startPosition : m_endPosition, std::abs(progress * 2 - 1));
}

void MoveByConveyor::Finish() { Place(m_endPosition, 1); }

void MoveByConveyor::Place(Vec2 position, float scale) const {
    const auto place = [=](GridEntityView* view) {
        if (!view) return;
        view->SetPosition(position);
        view->GetObject().SetScale(scale);
    };
    place(View());
    for (const GridEntityPtr& follower : m_movement->followingEntities) place(m_board.ViewOf(*follower));
}

// --- landing

MovementLanding::MovementLanding(PlaybackContext& board, GridEntityPtr entity, CoordinateOffset offset,
                                 Direction direction)
    : EntityViewAction(board, std::move(entity)), m_cells(CellsWithOffset(*m_entity, offset)) {
    if (const GridEntityView* view = View()) m_clip = ClipFor(view->Playback().moveLandingAnimations, direction);
    m_duration = LengthOf(m_clip);
}

void MovementLanding::CalculateViewTimings(const MappedTimeModel& times) {
    m_startTime = times.GetSynchronizedTime(SpanOf(m_cells));
}

void MovementLanding::Start() {
    GridEntityView* view = View();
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
    if (GridEntityView* view = board.gridView.CreateEntityView(*m_entity, model)) {
        view->SetVisible(false);
        if (shouldPlayAnimation) m_clip = view->Playback().spawnAnimation;
    }
    if (m_spawn->hasDirection) {
        m_moveDuration = m_acceleration.GetTimeElapsedAtDistance(1);
        m_exitSpeed = m_acceleration.GetSpeedAtTime(m_moveDuration);
    }
    m_duration = std::max(m_moveDuration, LengthOf(m_clip));
}

void SpawnEntity::CalculateViewTimings(const MappedTimeModel& times) {
    if (m_spawn->copyTime) {
        m_startTime = times.GetLastStartTime(m_entity->GridIndices());
        return;
    }
    m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    if (m_spawn->hasDirection) m_startTime += m_board.settings.incomingTokenSpawnDelay;
}

void SpawnEntity::ApplyViewTimings(MappedTimeModel& times) {
    if (m_spawn->copyTime || !m_spawn->hasDirection) return;
    times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_moveDuration, this);
}

void SpawnEntity::Start() {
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
    m_hasArrived = elapsed >= m_moveDuration;
    if (m_hasArrived) return view->SetPosition(m_endPosition);
    view->SetPosition(
        Lerp(m_startPosition, m_endPosition, Clamp01(m_acceleration.GetDistanceTravelledAtTime(elapsed))));
}

void SpawnEntity::Finish() {
    GridEntityView* view = View();
    if (view && m_playing) view->RemoveAnimationClip(m_clip);
}

}  // namespace Velmora::Grid::GridViewActions
