#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// What the player's boosts do on the board.
namespace Velmora::Grid::GridViewActions {

// A boost that was chosen before the level arrives: a special token bursts out of an ordinary one.
class BringPreGameBoost final : public EntityViewAction<> {
public:
    BringPreGameBoost(PlaybackContext& board, std::shared_ptr<const PregameBoostsTransformActionData> boost,
                      const GridEntityModel& nextModel);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void ApplyViewTimings(MappedTimeModel& times) override {
        times.SetTimeAtGridIndices(m_entity->GridIndices(), m_startTime, m_duration, this);
    }
    void Update(float elapsed) override;
    void Finish() override;

private:
    void Appear();

    std::shared_ptr<const PregameBoostsTransformActionData> m_boost;
    float m_delay;  // they come one after another
    engine::ClipHandle m_playing;
    bool m_hasAppeared = false;
};

}  // namespace Velmora::Grid::GridViewActions
