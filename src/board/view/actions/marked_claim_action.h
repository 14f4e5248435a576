#pragma once

#include "board/view/actions/claim_actions.h"

namespace Velmora::Grid::GridViewActions {

// A piece that carries a mark goes, and an objective counts the mark, the piece, or each of them another one. What
// counts flies to its counter; what doesn't is gone when the other leaves.
class ClaimMarkedTokenRemovedObjective final : public EntityViewAction<> {
public:
    ClaimMarkedTokenRemovedObjective(PlaybackContext& board, std::shared_ptr<const GridResolutionStage> stage,
                                     std::shared_ptr<const ClaimMarkedObjectiveData> claim, ClaimFlyer flyer,
                                     std::optional<SpecialFormation> formation);
    void CalculateViewTimings(const MappedTimeModel& times) override;
    void ApplyViewTimings(MappedTimeModel& times) override;
    void Start() override;
    void Update(float elapsed) override;
    void Finish() override;

private:
    // One flight towards one objective.
    struct ObjectiveCollectionTracker {
        const ClaimedObjectiveData* claim = nullptr;  // none: this part doesn't count
        ClaimFlight flight;
    };
    // What it waits for, and keeps.
    std::span<const GridIndex> Cells() const;
    void Leave();
    void Land(ObjectiveCollectionTracker& tracker);

    std::shared_ptr<const GridResolutionStage> m_stage;
    std::shared_ptr<const ClaimMarkedObjectiveData> m_claim;
    ClaimFlyer m_flyer;
    std::optional<SpecialFormation> m_formation;
    ObjectiveCollectionTracker m_mark;
    ObjectiveCollectionTracker m_token;
    float m_popOffTime = 0;
    bool m_isOfOneCell = false;
    bool m_hasLeft = false;
};

}  // namespace Velmora::Grid::GridViewActions
