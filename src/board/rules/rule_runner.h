#pragma once

#include <optional>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"
#include "board/rules/transform_behavior.h"

// Runs entities' rules, and makes the next step of a board out of the records of the one before.
namespace Velmora::Grid::GridRuleUtils {

// Runs the entity's rules of this id, each when its predicate holds. Nothing happens when the entity doesn't carry
// them.
void TryInvokeActionsForRule(GridResolver& resolver, const GridEntity& entity, GridEntityRuleID ruleID);
// The same for every entity of the board that carries the rule, in the board's order.
void InvokeRuleOfAllEntities(GridResolver& resolver, const GridEntityModel& entityModel, GridEntityRuleID ruleID);

// Appends the next step and applies the records of the current one to it.
void AdvanceStage(GridRuleContainer& ruleContainer, GridResolver& resolver);

// A new entity with its properties; the caller adds it to the model.
boost::intrusive_ptr<GridEntity> CreateGridEntity(GridResolver& resolver, GridEntityModel& entityModel,
                                                  const GridEntityData& entityData);

// What happens to everyone after transforms, after removals, and when something was uncovered.
void TryInvokeOnTransformRule(GridResolver& resolver);
void TryInvokeOnRemoveRule(GridResolver& resolver);
void TryInvokeOnUncoveredRule(GridResolver& resolver);
void InvokeEntityRulesForAddingLogicalEntities(GridResolver& resolver, const GridEntityModel& entityModel);

bool WillEntityBeRemoved(const GridEntity& entity, const GridResolutionStage& stage);
bool CoveringEntityRemoved(const GridResolver& resolver);
// False for entities that this very step spawns.
bool CreatedDuringCurrentResolution(const GridResolver& resolver, const GridEntity& entity);
bool IsActivatableAndCreatedDuringCurrentResolution(const GridResolver& resolver, const GridEntity& entity);
bool IsEntityHiddenInStage(const GridResolutionStage& stage, NumericID entityID);
bool IsEntityHiddenOrBeingUnHiddenInStage(const GridResolutionStage& stage, NumericID entityID);

// What a transform makes of the target; none when there is nothing to take it from.
struct TransformRequest {
    const std::vector<TransformRandomOption>& options;
    const GridLoader::RawGridEntityData& targetEntityData;
    TransformBehaviorType transformBehavior;
    const GridLoader::RawGridEntityData* propertyMaskEntityData = nullptr;
};
std::optional<GridEntityData> GetNextTransformData(const TransformRequest& request, GridResolver& resolver,
                                                   const GridEntity& targetEntity, const GridEntity& self);

// Fills in the properties whose value reads "copyFromSelf"; those that self doesn't have are left out.
GridLoader::RawGridEntityData TryCopyEntityDataFromSelf(const GridResolver& resolver,
                                                        const GridLoader::RawGridEntityData& rawData,
                                                        const GridEntity& self);
// The target's own properties, with self's values where self has them, too.
GridLoader::RawGridEntityData TryUpdateTargetEntityDataFromSelf(const GridResolver& resolver, const GridEntity& self,
                                                                const GridEntity& target);
// All properties of an entity, or those that the mask names; without cells.
GridLoader::RawGridEntityData GetEntityRawGridEntityData(
    const GridEntity& entity, const GridEntityPropertyModel& propertyModel,
    const GridLoader::RawGridEntityData* propertyMaskEntityData = nullptr);
// The entity's template and cells with those of the listed properties that are texts.
GridEntityData CreateGridEntityDataFromGridEntity(const GridEntity& entity,
                                                  const std::vector<GridEntityPropertyType>& propertiesToCopy,
                                                  const GridEntityModel& entityModel);
GridLoader::RawGridEntityData ToRawGridEntityData(const TransformRandomOption& option);
GridLoader::RawGridEntityData ToRawGridEntityData(const GridEntity& entity, SharedText matchCategory);

}  // namespace Velmora::Grid::GridRuleUtils
