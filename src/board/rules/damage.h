#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/resolution/damage_data.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

// Damage is how everything on the board harms everything else: a match, a blast, a boost. It is written down, marked so
// that nobody is hurt twice by one hit, and answered by the rules of those it reached.
namespace GridRuleUtils {

using EntityDamageList = std::vector<std::shared_ptr<EntityDamageData>>;

void ApplyDamageAtGridIndices(GridResolver& resolver, const GridDamageData& damage);
// Hits everyone once more, whatever ordinary damage they took.
void ApplyMultiDamageAtGridIndices(GridResolver& resolver, const GridDamageData& damage);
// Hits one entity, whether or not it was hurt already.
void ApplyDamageToGridEntity(GridResolver& resolver, const GridEntity& entity, const GridEntity& sourceEntity);
// Whom the damage would reach at this cell, appended to the list.
void GetEntitiesAffectedByDamageAtGridIndex(GridResolver& resolver, const GridDamageData& damage, GridIndex index,
                                            bool multiDamage, EntityDamageList& affected);

bool CanBeDamaged(const GridResolver& resolver, const GridEntity& entity, GridIndex index, bool multiDamage);
// A caged entity is asked about its cage.
bool NotRemovedOrCageDamaged(const GridResolver& resolver, const GridEntity& entity, bool multiDamage);
bool CanLoseHealth(const GridEntityModel& entityModel, EntityDamageModel& damageModel, const GridEntity& entity);
bool WasDamagedByOther(const GridResolutionStage& stage, const GridResolutionStage* previousStage,
                       const GridEntity& entity);
// Whether no other entity of the same CustomType was hurt since the player's move.
bool NoPreviousResolverDamageForTypeExceptEntity(const GridResolver& resolver, const GridEntity& entity);
// Whether damage from this source counts; without a list any does, but a source that is gone never.
using RequiredTemplateIDs = std::optional<std::vector<SharedText>>;
bool MatchesRequiredTemplateIDs(const GridResolver& resolver, NumericID sourceEntityID,
                                const RequiredTemplateIDs& required);

// Cells of and around self where something happened in this step, each once.
std::vector<GridIndex> FindDamagedCellsIntersectingWithSelf(const GridResolver& resolver, const GridEntity& self);
std::vector<GridIndex> FindRemovedEntitiesIntersectingWithSelf(const GridResolver& resolver, const GridEntity& self);
std::vector<GridIndex> FindAdjacentMatchedCells(const GridResolver& resolver, const GridEntity& self);
std::vector<GridIndex> FindAdjacentDamagedCells(const GridResolver& resolver, const GridEntity& self);
std::vector<GridIndex> IntersectingAdjacentToDamage(const GridResolver& resolver, const GridEntity& self);
std::vector<GridIndex> IntersectingAdjacentToMatch(const GridResolver& resolver, const GridEntity& self);

// What an entity next to a match, or next to damage, takes over from its neighbour; none when there is no such
// neighbour.
std::optional<GridLoader::RawGridEntityData> GetRawGridEntityDataForAdjacentMatch(
    const GridEntity& self, const GridResolver& resolver, const GridLoader::RawGridEntityData* propertyMaskData);
std::optional<GridLoader::RawGridEntityData> GetRawGridEntityDataForAdjacentDamage(const GridEntity& self,
                                                                                   const GridResolver& resolver);

}  // namespace GridRuleUtils

namespace GridUtils {

using DamageRecords = GridResolutionStage::Records<EntityDamageData>;

// Each gives the first that fits, or none.
std::shared_ptr<EntityDamageData> GetEntityDamageDataForEntity(const GridEntity& entity, const DamageRecords& records);
std::shared_ptr<EntityDamageData> GetEntityDamageForSourceGridIndex(GridIndex index, const DamageRecords& records);
// The entity's damage, or else a match next to it told as damage.
std::shared_ptr<EntityDamageData> FindSourceDamageFromDamageOrMatch(const GridEntity& entity,
                                                                    const GridResolutionStage& stage,
                                                                    const GridResolver& resolver);
DamageRecords FindSourcesDamageFromDamageOrMatch(const GridEntity& entity, const GridResolutionStage& stage);

}  // namespace GridUtils

}  // namespace Velmora::Grid
