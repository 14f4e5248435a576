#pragma once

#include <optional>

#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/playback_context.h"

// How pieces count for the level's objectives.
namespace Velmora::Grid::GridViewActions {

// A piece pops off the board and flies to the counter of its objective, which changes as it arrives.
class ClaimTokenRemovedObjective final : public EntityViewAction<> {
public:
    // What flies: the piece's own view, when this is how it leaves the board, or a copy of it.
    enum class Flyer { OwnView, Copy };

    ClaimTokenRemovedObjective(PlaybackContext& board, GridEntityPtr entity, NumericID objectiveID, Flyer flyer,
                               bool isMerged = false, const EntityRemovedData* removal = nullptr);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    engine::Vec2 PositionInFlight(float progress) const;

    NumericID m_objectiveID;
    Flyer m_flyer;
    bool m_isMerged;                       // into a special token
    std::optional<GridIndex> m_syncIndex;  // it goes together with what happens there
    engine::Ref<GridEntityView> m_flying;
    // In the world.
    engine::Vec2 m_startPosition;
    engine::Vec2 m_endPosition;
    engine::Vec2 m_firstPull, m_secondPull;
    float m_startScale = 1;
};

// The counter changes, and nothing flies.
class UpdateGameObjective final : public EntityViewAction<> {
public:
    UpdateGameObjective(PlaybackContext& board, GridEntityPtr entity, NumericID objectiveID, bool isAdding)
        : EntityViewAction(board, std::move(entity)), m_objectiveID(objectiveID), m_isAdding(isAdding) {}
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = times.GetSynchronizedTime(m_entity->GridIndices());
    }
    void Start() override;

private:
    NumericID m_objectiveID;
    bool m_isAdding;
};

}  // namespace Velmora::Grid::GridViewActions
