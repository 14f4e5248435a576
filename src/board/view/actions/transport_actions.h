#pragma once

#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_model.h"
#include "board/view/actions/movement_actions.h"

// How tunnels and conveyors carry pieces.
namespace Velmora::Grid::GridViewActions {

// A piece vanishes in one place while it comes out in another: for the time being there are two of it.
class Passage {
public:
    // Places on the board. The view itself comes out; a copy of it vanishes.
    struct Way {
        engine::Vec2 start, entrance, exit, end;
    };
    Passage(PlaybackContext& board, GridEntityView& view, const TransportInformation& look, const Way& way);
    // How much of the way is behind it, and how much of the time.
    void MoveTo(float distance, float progress);
    void Finish();

private:
    engine::Ref<GridEntityView> m_arriving;
    engine::Ref<GridEntityView> m_leaving;
    Way m_way;
    ClipRef m_enterClip, m_exitClip;
    engine::ClipHandle m_entering, m_exiting;
};

// One cell of a fall that leads through a tunnel.
class MoveByTunnel final : public FallWithGravity {
public:
    using FallWithGravity::FallWithGravity;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    std::vector<Passage> m_passages;
};

// One step of a conveyor: on to the next cell, or from the end of the belt to its beginning.
class MoveByConveyor final : public EntityViewAction<> {
public:
    MoveByConveyor(PlaybackContext& board, std::shared_ptr<const EntityMovementData> movement);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    std::shared_ptr<const EntityMovementData> m_movement;
    engine::Vec2 m_startPosition, m_endPosition;
    struct Rider {
        engine::Ref<GridEntityView> view;
        engine::ClipHandle riding;
    };
    ClipRef m_rideClip;
    std::vector<Rider> m_riders;      // to the next cell
    std::vector<Passage> m_passages;  // or these
};

}  // namespace Velmora::Grid::GridViewActions
