#pragma once

#include <vector>

#include "board/objectives/game_objectives.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

// Turns what happened in a step into progress of the objectives, and tells effects that look for a worthy target what
// would bring an objective forward.
namespace Velmora::Grid::ObjectiveResolver {

// The level's objectives. Everything that counts is claimed, so that the view can show it.
void EvaluateObjectives(GridRuleContainer& ruleContainer, GameObjectiveModel& objectiveModel, GridResolver& resolver,
                        GridResolutionStage& stage);
// The objectives that lead on to the next board. They count silently.
void EvaluateObjectivesModel(GridRuleContainer& ruleContainer, GameObjectiveModel& objectiveModel,
                             const GridResolutionStage& stage);

using Targets = std::vector<GridEntityWithIndex>;

// Self is the entity that asks; it may be none.
Targets FindEntitiesToDamageForObjectives(GridRuleContainer& ruleContainer, const GameObjectiveModel& objectiveModel,
                                          GridResolutionStage& stage, const IGridLayout& layout,
                                          const GridEntity* self);
// What to hit when the above leads nowhere.
Targets FindSecondaryEntitiesToDamageForObjectives(GridRuleContainer& ruleContainer,
                                                   const GameObjectiveModel& objectiveModel, GridResolutionStage& stage,
                                                   const IGridLayout& layout, const GridEntity* self);

}  // namespace Velmora::Grid::ObjectiveResolver
