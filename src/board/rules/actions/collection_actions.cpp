/*
 * Turns damage, matches and selectors into records on the current resolution stage: collected,
 * removed, duplicated or spawned entities. The stage is also the memory of these actions. Several
 * of them first search the records already filed there to see whether an entity has had its turn,
 * so a repeated call within a stage does not count twice or go past its limit. Damage and matches
 * must therefore be on the stage before the actions that look for them run.
 */
#include "board/rules/actions/collection_actions.h"

#include <algorithm>

#include "board/rules/damage.h"
#include "board/rules/objective_lookups.h"
#include "board/rules/rule_runner.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityPropertyType;

namespace {

template <class Cells>
bool AnyCovered(const GridEntity& entity, const Cells& cells) {
    return std::any_of(cells.begin(), cells.end(), [&](GridIndex index) { return entity.Covers(index); });
}

// Where the damage took the collectable's piece.
GridIndex FindCollectCell(const GridEntity& self, const GridDamageData& damage) {
    // Direct damage gives its own source cell, without a check that the entity covers it.
    if (damage.damageType == GridDamageType::Direct) return damage.sourceGridIndex;
    // Without ordered rays, the first of the entity's own cells that was damaged is taken. The
    // result is dereferenced unchecked, which relies on the caller having picked a damage that
    // overlaps the entity.
    if (damage.orderedIndices.empty()) {
        const auto own = self.GridIndices();
        return *std::find_first_of(own.begin(), own.end(), damage.damagedIndices.begin(), damage.damagedIndices.end());
    }
    // Rays are tried one after the other, each in its stored order. With rays {A, B, C} and {D},
    // an entity covering C and D is collected at C.
    for (const auto& ray : damage.orderedIndices) {
        const auto found =
            std::find_if(ray.indices.begin(), ray.indices.end(), [&](GridIndex index) { return self.Covers(index); });
        if (found != ray.indices.end()) return *found;
    }
    LogUtils::ErrorLog("Unable to determine source index");
    return GridIndex::Zero;
}

}  // namespace

// Handles one collection of a damaged collectable: it lowers the health, files either a removal or
// a property change, and then files the collection itself in both cases.
void GridActionClaimOrRemoveCollectableHealth::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const auto& collected = stage.CollectableEntities();
    const auto count =
        std::count_if(collected.begin(), collected.end(), [&](const auto& record) { return *record->entity == self; });
    // The limit is per entity and stage. A collectLimit of 0 or less still allows one collection,
    // because it is raised to 1.
    if (count >= std::max(collectLimit, 1)) return;
    const auto& damages = stage.FilteredGridDamage();
    // Searched from the back, so the most recently filed damage that touches the entity is used.
    const auto latest = std::find_if(damages.rbegin(), damages.rend(),
                                     [&](const auto& d) { return AnyCovered(self, d->damagedIndices); });
    if (latest == damages.rend()) return;
    const std::shared_ptr<GridDamageData> damage = *latest;
    const GridIndex collectCell = FindCollectCell(self, *damage);

    // The entity's own damage record may be absent. The entity's origin and the source of the grid
    // damage then stand in for it.
    const auto hit = GridUtils::GetEntityDamageDataForEntity(self, stage.DamagedEntities());
    const GridIndex sourceIndex = hit ? hit->sourceIndex : self.Origin();
    const std::int32_t health =
        resolver.RuleContainer().EntityDamageModel().DecrementEntityHealth(stage.GridEntityModel(), self.ID());
    const GridEntityData afterwards = GridUtils::BuildEntityDataWithProperties(self, {{Health, health}});
    // A remaining health of 1 files a change that carries only the new property, while 0 files the
    // removal.
    if (health < 1) {
        stage.File<EntityRemovedData>(&self, damage->sourceEntityID, sourceIndex);
    } else {
        const auto change = std::make_shared<EntityTransformedData>(
            &self, sourceIndex, afterwards, hit ? hit->sourceEntityID : damage->sourceEntityID,
            EntityTransformedData::TransformType::UpdateProperty);
        change->onlyProperties = true;
        stage.AddResolutionAction(change);
    }
    // The objective is copied into the record, so later progress on the live one does not alter
    // it. With no unmet objective the record holds null.
    const auto* objective = GridRuleUtils::GetUnmetCollectableObjectiveForGridEntity(resolver, self);
    stage.File<CollectableObjectiveData>(
        &self, damage, collectCell, collectCount, afterwards,
        objective ? std::make_shared<const GameObjectiveDefs::CollectableObjective>(*objective) : nullptr);
}

// Files at most one progression record per entity and stage, by looking for an earlier record of
// the same entity.
void GridActionCollectProgressionObjective::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const auto& known = stage.ProgressionObjectives();
    if (std::none_of(known.begin(), known.end(), [&](const auto& record) { return *record->entity == self; })) {
        stage.File<ProgressionObjectiveData>(&self);
    }
}

// Looks through everything on the cell of self. One entity with a template from
// whenNotIntersecting vetoes the whole cell, even if a candidate was found before it. Otherwise
// the last entity with the required rule wins, and it counts only if it was damaged in this stage
// and has not been doubled yet.
const GridEntity* GridActionDuplicateAndClaimEntity::FindEntityToDouble(const GridEntity& self,
                                                                        const GridResolver& resolver) const {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntity* found = nullptr;
    for (const GridEntity* entity : stage.GridEntityModel().EntitiesAt(self.Origin())) {
        const SharedText templateID = entity->GridEntityTemplateID();
        if (std::find(whenNotIntersecting.begin(), whenNotIntersecting.end(), templateID) != whenNotIntersecting.end())
            return nullptr;
        if (resolver.RuleContainer().GridEntityHasRule(*entity, mustHaveRule)) found = entity;
    }
    if (!found || !GridUtils::GetEntityDamageDataForEntity(*found, stage.DamagedEntities())) return nullptr;
    const auto& doubled = stage.DuplicatedAndClaimedEntities();
    const bool isDone = std::any_of(doubled.begin(), doubled.end(),
                                    [&](const auto& record) { return *record->originalEntity == *found; });
    return isDone ? nullptr : found;
}

void GridActionDuplicateAndClaimEntity::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntity* original = FindEntityToDouble(self, resolver);
    if (!original) return;
    const auto objectives = GridRuleUtils::GetUnmetRemoveObjectiveForGridEntity(resolver, *original);
    if (objectives.empty()) return;

    std::vector<DuplicateAndClaimEntitiesData::Duplicate> duplicates;
    for (GameObjectiveDefs::RemoveGridEntitiesObjective* objective : objectives) {
        std::vector<GridEntityPropertyType> wanted;
        // Only the first entry is read, so an objective needs at least one. Property names that
        // match no known type are left out of the copy.
        for (const GridEntityPropertyData& property : objective->Entries().front().Properties()) {
            if (const auto type = PropertyTypeFromName(property.type)) wanted.push_back(*type);
        }
        const bool isMarked = std::find(wanted.begin(), wanted.end(), Marked) != wanted.end();
        const GridEntityData copy =
            GridRuleUtils::CreateGridEntityDataFromGridEntity(*original, wanted, stage.GridEntityModel());
        for (std::int32_t i = 0; i < duplicateAmount; ++i) {
            // Only shown, never on the board. The view reads its properties from this step.
            duplicates.push_back(
                {GridRuleUtils::CreateGridEntity(resolver, stage.GridEntityModel(), copy), objective->ID(), isMarked});
            // Progress stops once the objective is met, but duplicates do not. With a
            // duplicateAmount of 3 and an objective met by the first step, three copies are filed
            // and one is counted.
            if (!objective->IsMet()) objective->IncrementProgress();
        }
    }
    // The flags follow the order seen in GridActionRemoveEntities: removeFromSync and
    // forbidCollection are set, forbidOnRemoveAction is not.
    stage.File<EntityRemovedData>(original, self.ID(), self.Origin(), true, true, false);
    stage.File<DuplicateAndClaimEntitiesData>(&self, original, std::move(duplicates), cascadeAudioSetKey);
}

namespace {

// A match next to the spawner told as damage, or else damage that came from another cell.
std::shared_ptr<const EntityDamageData> FindTrigger(const GridEntity& spawner, const GridResolver& resolver) {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    // Matches come first, so damage to the spawner is considered only if no matched entity has its
    // origin next to it. The result is null if neither is found.
    for (const auto& match : stage.MatchedEntities()) {
        const GridEntity& matched = *match->entity;
        if (!resolver.Layout().IsAdjacentGridIndex(matched.Origin(), spawner.Origin())) continue;
        return std::make_shared<EntityDamageData>(&matched, matched.ID(), matched.Origin(), spawner.Origin(), false,
                                                  false);
    }
    for (const auto& hit : stage.DamagedEntities()) {
        if (*hit->entity == spawner && hit->sourceIndex != hit->targetIndex) return hit;
    }
    return nullptr;
}

}  // namespace

// Files a spawn record for each selected spawner, together with what triggered it, which may be
// null.
void GridActionPermanentCollectableTriggerSpawn::Invoke(const GridEntity& self, GridResolver& resolver) const {
    if (selector.empty()) return;
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    EntitiesWithIndices spawners;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, spawners);
    const auto& spawned = stage.SpawnedCollectionEntities();
    const auto count = std::count_if(spawned.begin(), spawned.end(), [&](const auto& record) {
        return std::any_of(spawners.begin(), spawners.end(),
                           [&](const auto& spawner) { return spawner.Index == record->sourceIndex; });
    });
    // Earlier records from all selected spawners are added up and checked once, before the loop.
    // With a spawnLimit of 1 and three spawners, the first call files three records and the next
    // call files none.
    if (count >= std::max(spawnLimit, 1)) return;
    for (const GridEntityWithIndex& spawner : spawners) {
        stage.File<PermanentCollectableSpawnedEntityData>(spawner.Entity.get(), FindTrigger(*spawner.Entity, resolver),
                                                          spawner.Index, spawnCount);
    }
}

// Files a removal for each selected target, with self as the source. An empty selector removes
// nothing.
void GridActionRemoveEntities::Invoke(const GridEntity& self, GridResolver& resolver) const {
    if (selector.empty()) return;
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    GridEntityWithIndex source;
    // The source is looked up only when syncing is wanted, and once for all targets. If the lookup
    // fails, the removals are still filed, but without the sync.
    const bool hasSource =
        syncWithRemovedEntity && GridRuleUtils::TryGetSourceIndex(sourceSelector, resolver, self, source);
    for (const GridEntityWithIndex& target : targets) {
        const auto removal = std::make_shared<EntityRemovedData>(
            target.Entity.get(), self.ID(), target.Index, removeFromSync, forbidCollection, forbidOnRemoveAction);
        removal->syncWithRemovedEntity = hasSource;
        removal->sourceEntity = source;
        resolver.CurrentResolutionStage().AddResolutionAction(removal);
    }
}

}  // namespace Velmora::MatchThree
