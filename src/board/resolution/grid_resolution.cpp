/*
 * Holds the stages of one resolution in order, starting with one and growing by copies of the
 * last.
 */
#include "board/resolution/grid_resolution.h"

#include <algorithm>

namespace Velmora::Grid {

GridResolution::GridResolution(const GameObjectiveModel& objectives, const GameObjectiveModel& transitionObjectives,
                               const GridEntityModel& entityModel, std::shared_ptr<RandomNumberProvider> rng)
    : m_stages{std::make_shared<GridResolutionStage>(objectives, transitionObjectives, entityModel, std::move(rng))} {}

// Stages are held by pointer, so references to earlier ones survive the growth, but they no longer
// mean the current stage.
GridResolutionStage& GridResolution::AddStage() {
    m_stages.push_back(std::make_shared<GridResolutionStage>(CurrentResolutionStage()));
    return CurrentResolutionStage();
}

bool GridResolution::AnyEntitiesChanged() const {
    return std::any_of(m_stages.begin(), m_stages.end(), [](const auto& stage) { return stage->AnyEntitiesChanged(); });
}

}  // namespace Velmora::Grid
