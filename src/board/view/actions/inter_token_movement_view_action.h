#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/actions/claim_flight.h"
#include "board/view/playback/mapped_time_model.h"

namespace Velmora::Grid::GridViewActions {

// What opens a cover pops off its cell and flies to the cover.
class InterTokenMovementViewAction final : public EntityViewAction<> {
public:
    InterTokenMovementViewAction(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                                 std::shared_ptr<const InterTokenMovementData> movement);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetLastStartTime(m_entity->GridIndices());
    }
    // The target waits for it.
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override { m_flight.Land(); }

private:
    std::shared_ptr<const GridResolutionStage> m_stage;
    std::shared_ptr<const InterTokenMovementData> m_movement;
    engine::Vec2 m_target;
    ClaimFlight m_flight;
};

}  // namespace Velmora::Grid::GridViewActions
