#pragma once

#include <vector>

#include "board/objectives/game_objectives.h"
#include "board/resolution/grid_resolver.h"

// Which unmet objectives an entity still counts for.
namespace Velmora::Grid::GridRuleUtils {

// One that matches with several entries is listed as often.
std::vector<GameObjectiveDefs::RemoveGridEntitiesObjective*> GetUnmetRemoveObjectiveForGridEntity(
    const GridResolver& resolver, const GridEntity& entity);
// The first of them, or none.
GameObjectiveDefs::CollectableObjective* GetUnmetCollectableObjectiveForGridEntity(const GridResolver& resolver,
                                                                                   const GridEntity& entity);
GameObjectiveDefs::PermanentCollectableObjective* GetUnmetPermanentCollectableObjectiveForGridEntity(
    const GridResolver& resolver, const GridEntity& entity);

// Whether the entity is described exactly, with all its properties, which must be texts.
bool EntityMatchesObjective(const GridEntity& entity, const GridEntityData& objectiveEntity,
                            const GridEntityPropertyModel& propertyModel);
// Whether two lists of descriptions are as long and each of the second has its like in the first.
bool EntitiesAndPropertiesMatch(const std::vector<GridEntityData>& objective,
                                const std::vector<GridEntityData>& objectDefinition);

}  // namespace Velmora::Grid::GridRuleUtils
