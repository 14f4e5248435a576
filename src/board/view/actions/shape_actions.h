#pragma once

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How shapes over many cells grow and shrink.
namespace Velmora::Grid::GridViewActions {

// Something plays over the cell, and meanwhile the shape takes it, or gives it up.
class ChangeShape : public EntityViewAction<> {
public:
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

protected:
    ChangeShape(PlaybackContext& board, GridEntityPtr entity, GridIndex index, Direction direction, bool isAdding);
    GridIndex m_index;

private:
    void Commit();

    const SpreadInformation* m_look = nullptr;
    Direction m_direction;
    bool m_isAdding;
    bool m_isCommitted = false;
    engine::Ref<engine::Object> m_animation;
};

// What was hit is covered once the blow has come that far.
class SpreadEntity final : public ChangeShape {
public:
    SpreadEntity(PlaybackContext& board, const GridResolutionStage& stage, const EntitySpreadData& spread);
    void CalculateViewTimings(const MappedTimeModel& times) override;

private:
    std::optional<GridIndex> m_sourceOfDamage;
};

class UnspreadEntity final : public ChangeShape {
public:
    UnspreadEntity(PlaybackContext& board, const EntityUnspreadData& unspread);
    void CalculateViewTimings(const MappedTimeModel& times) override { m_startTime = times.LastStartTime(m_index); }
};

}  // namespace Velmora::Grid::GridViewActions
