#pragma once

#include <vector>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How several pieces become one.
namespace Velmora::Grid::GridViewActions {

// Matched pieces slide into the cell of the special token that they earned, and it pops out of them.
class PlayOnSpawnByMergeAction final : public EntityViewAction<> {
public:
    PlayOnSpawnByMergeAction(PlaybackContext& board, GridEntityPtr special, std::vector<GridEntityPtr> merged);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    void ShowSpecial();

    std::vector<GridEntityPtr> m_merged;
    std::vector<engine::Vec2> m_startPositions;
    engine::ClipHandle m_playing;
    bool m_isSpecialShown = false;
};

// The player swaps one special token onto another: it slides over it, and both give way to what they become.
class CombineTokens final : public IGridViewAction {
public:
    CombineTokens(PlaybackContext& board, std::shared_ptr<const EntityCombineData> combine);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(Passive().GridIndices());
    }
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    const GridEntity& Active() const { return *m_combine->entities.front(); }
    const GridEntity& Passive() const { return *m_combine->entities.back(); }

    PlaybackContext& m_board;
    std::shared_ptr<const EntityCombineData> m_combine;
};

}  // namespace Velmora::Grid::GridViewActions
