#pragma once

#include <memory>
#include <vector>

#include "board/creation/distribution_set.h"
#include "board/resolution/grid_resolution_stage.h"

namespace Velmora::Grid {

// Produces what a board's spawners let in, out of the distribution sets that they name.
class SpawnerConfigurationSetController {
public:
    SpawnerConfigurationSetController(
        Grid::SpawnerConfigurationSetModel model,
        std::shared_ptr<const Grid::GridEntityDistributionSetControllers> distributionSets)
        : m_model(std::move(model)), m_distributionSets(std::move(distributionSets)) {}

    const Grid::SpawnerConfigurationSetModel& SpawnerConfigurationSetModel() const { return m_model; }
    const Grid::GridEntityDistributionSetControllers& GridEntityDistributionSetControllers() const {
        return *m_distributionSets;
    }

    // Files what the spawner produces into this cell. Nothing when its set is unknown or has no more to give.
    void Spawn(GridResolutionStage& stage, RandomNumberProvider& randomNumberProvider, GridIndex index,
               const GridEntity& spawner) const;
    // Everything that may come. Throws when the level names a distribution set that it doesn't have.
    std::vector<GridEntityData> GetAllItems() const;
    void StartNewResolution() const;
    void StartNewStage() const;

private:
    Grid::SpawnerConfigurationSetModel m_model;
    std::shared_ptr<const Grid::GridEntityDistributionSetControllers> m_distributionSets;
};

}  // namespace Velmora::Grid
