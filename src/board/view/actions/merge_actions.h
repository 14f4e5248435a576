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
    struct MergeViewInformation {
        engine::Ref<GridEntityView> view;
        engine::Vec2 startPosition;
        int distanceToSource;  // in cells
    };
    void Move(const MergeViewInformation& merged, float progress) const;
    void Explode();
    void ShowSpecial();

    std::vector<GridEntityPtr> m_merged;
    std::vector<MergeViewInformation> m_views;
    engine::ClipHandle m_playing;
    bool m_hasExploded = false;
    bool m_isSpecialShown = false;
};

// The player swaps one special token onto another: both gather strength, meet, and give way to what they become.
class CombineTokens final : public IGridViewAction {
public:
    CombineTokens(PlaybackContext& board, std::shared_ptr<const EntityCombineData> combine);
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_combine->entities.back()->GridIndices());
    }
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    struct Token {
        engine::Ref<GridEntityView> view;
        const engine::Curve* movement;
        engine::Vec2 startPosition, endPosition;
        engine::ClipHandle playing;
    };
    void AddToken(const GridEntity& entity, const GridEntity& other, const engine::Curve& movement);

    PlaybackContext& m_board;
    std::shared_ptr<const EntityCombineData> m_combine;
    std::vector<Token> m_tokens;
    float m_activationTime;
    bool m_startedMoving = false;
};

}  // namespace Velmora::Grid::GridViewActions
