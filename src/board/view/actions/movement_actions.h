#pragma once

#include "board/view/playback/grid_view_acceleration_model.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces fall, land and arrive.
namespace Velmora::Grid::GridViewActions {

// The piece that moves, and then all that hangs on it.
using ViewList = boost::container::small_vector<GridEntityView*, 4>;
ViewList MovingViews(const PlaybackContext& board, const EntityMovementData& movement);

// One cell of a fall. A fall through several cells is a chain of these, each as fast at its start as the last one was
// at its end. What hangs on the piece comes along.
class FallWithGravity : public EntityViewAction<IAcceleratingGridViewAction> {
public:
    FallWithGravity(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement,
                    const IAcceleratingGridViewAction* previous);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

protected:
    std::shared_ptr<const EntityMovementData> m_movement;
    GridViewAccelerationModel m_acceleration;
    GridIndexList m_destination;
    engine::Vec2 m_startPosition;
    engine::Vec2 m_endPosition;
};

// A piece that stops shows its weight. Nobody waits for it.
class MovementLanding final : public EntityViewAction<> {
public:
    MovementLanding(PlaybackContext& board, GridEntityPtr entity, CoordinateOffset offset, Direction direction);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override { m_playing.SetTime(elapsed); }
    void Finish() override;

private:
    GridIndexList m_cells;
    ClipRef m_clip;
    engine::ClipHandle m_playing;
};

// A new piece comes in from its side, or appears. Its view exists, unseen, from the building of the playback on.
class SpawnEntity final : public EntityViewAction<IAcceleratingGridViewAction> {
public:
    // What appears by a merge, or in a container, stays unseen until that shows it.
    SpawnEntity(PlaybackContext& board, std::shared_ptr<const EntitySpawnData> spawn, const GridEntityModel& model,
                bool shouldPlayAnimation);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    std::shared_ptr<const EntitySpawnData> m_spawn;
    bool m_shouldPlayAnimation;
    GridViewAccelerationModel m_acceleration;
    float m_moveDuration = 0;
    bool m_hasArrived = false;
    ClipRef m_clip;
    engine::ClipHandle m_playing;
    engine::Vec2 m_startPosition;
    engine::Vec2 m_endPosition;
};

}  // namespace Velmora::Grid::GridViewActions
