#pragma once

#include <memory>
#include <vector>

#include "board/resolution/grid_resolution_stage.h"

namespace Velmora::Grid {

// The steps that a board goes through after one move, from the board as the move found it to the board at rest.
// There is always at least one.
class GridResolution {
public:
    using Stages = std::vector<std::shared_ptr<GridResolutionStage>>;

    GridResolution(const GameObjectiveModel& objectives, const GameObjectiveModel& transitionObjectives,
                   const GridEntityModel& entityModel, std::shared_ptr<RandomNumberProvider> rng);
    // Goes on from this very step.
    explicit GridResolution(std::shared_ptr<GridResolutionStage> initialStage) : m_stages{std::move(initialStage)} {}

    const Stages& AllResolutionStages() const { return m_stages; }
    GridResolutionStage& FirstResolutionStage() const { return *m_stages.front(); }
    GridResolutionStage& CurrentResolutionStage() const { return *m_stages.back(); }
    // None in the first step.
    GridResolutionStage* PreviousResolutionStage() const {
        return m_stages.size() < 2 ? nullptr : m_stages[m_stages.size() - 2].get();
    }
    // Appends a copy of the current step.
    GridResolutionStage& AddStage();
    bool AnyEntitiesChanged() const;

private:
    Stages m_stages;
};

}  // namespace Velmora::Grid
