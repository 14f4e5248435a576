#pragma once

#include <optional>

#include "board/resolution/grid_resolution_stage.h"
#include "board/view/actions/claim_flight.h"
#include "board/view/playback/mapped_time_model.h"

// How pieces count for the level's objectives.
namespace Velmora::Grid::GridViewActions {

// The special token that a claimed piece was merged into, with how many others.
struct SpecialFormation {
    GridIndex specialIndex;
    int count;
};
// The more pieces leave from one place, the further apart they fly.
inline float SpreadOf(const std::optional<SpecialFormation>& formation, const ClaimFlightSettings& claim) {
    return formation ? 1 + claim.specialRangeFactor * static_cast<float>(formation->count) : 1;
}

// A piece pops off the board and flies to the counter of its objective, which changes as it arrives. Pieces that were
// merged into a special token leave from there, one after the other.
class ClaimTokenRemovedObjective final : public EntityViewAction<> {
public:
    ClaimTokenRemovedObjective(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                               std::shared_ptr<const ClaimedObjectiveData> claim, ClaimFlyer flyer,
                               std::optional<SpecialFormation> formation);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    bool IsSynchronized() const { return m_claim->removeData && m_claim->removeData->syncWithRemovedEntity; }
    float Arrival(const MappedTimeModel& times) const;
    void JoinWave();

    std::shared_ptr<const GridResolutionStage> m_stage;
    std::shared_ptr<const ClaimedObjectiveData> m_claim;
    ClaimFlyer m_flyer;
    std::optional<SpecialFormation> m_formation;
    float m_popOffTime = 0;
    float m_waveDelay = 0;
    bool m_isInWaveOfSource = false;
    float m_travelDelay = 0;  // until the counter is free
    ClaimFlight m_flight;
};

// A piece that holds others gives one away: it flies to its counter, or vanishes on the spot when nobody counts it.
class ClaimOrRemoveCollectableProperty final : public EntityViewAction<> {
public:
    ClaimOrRemoveCollectableProperty(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                                     std::shared_ptr<const CollectableObjectiveData> collectable);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    void ShowWhatIsLeft();

    std::shared_ptr<const GridResolutionStage> m_stage;
    std::shared_ptr<const CollectableObjectiveData> m_collectable;
    std::optional<engine::Vec2> m_target;
    float m_travelDelay = 0;
    ClaimFlight m_flight;
};

// The counter changes, and nothing flies.
class UpdateGameObjective final : public EntityViewAction<> {
public:
    UpdateGameObjective(PlaybackContext& board, GridEntityPtr entity, NumericID objectiveID, bool isAdding)
        : EntityViewAction(board, std::move(entity)), m_objectiveID(objectiveID), m_isAdding(isAdding) {}
    void CalculateViewTimings(const MappedTimeModel& times) override {
        m_startTime = std::max(times.GetSynchronizedTime(m_entity->GridIndices()), times.AtObjective(m_objectiveID));
    }
    void Start() override;

private:
    NumericID m_objectiveID;
    bool m_isAdding;
};

}  // namespace Velmora::Grid::GridViewActions
