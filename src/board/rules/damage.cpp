/*
 * Applies damage to cells or to one entity, and answers questions about the damage, matches and
 * removals that a stage has recorded. An attack first gathers everyone it can reach, then files
 * the records and marks the entities in the shared EntityDamageModel, and only then runs the
 * OnDamage and Damageable rules. Those rules use the query functions below, which read the records
 * of the stage, so the records must be complete before the rules run. The damage model is what
 * stops an entity from being hit again where that is not allowed.
 */
#include "board/rules/damage.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/grid_action_predicates.h"
#include "board/rules/rule_runner.h"
#include "board/rules/swaps.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

using enum GridEntityRuleID;

namespace {

void AddOnce(std::vector<GridIndex>& cells, GridIndex index) {
    if (std::find(cells.begin(), cells.end(), index) == cells.end()) cells.push_back(index);
}
template <class Cells>
void AddEachOnce(std::vector<GridIndex>& cells, const Cells& added) {
    for (const GridIndex index : added) AddOnce(cells, index);
}

// The same damage told as what was meant, or as what it reached.
std::shared_ptr<GridDamageData> CopyDamage(const GridDamageData& damage, std::vector<GridIndex> cells, bool rawData,
                                           bool fromMultiDamage) {
    // Only the cells and the two flags change. Rays, blockers and shadow are carried over as they
    // were, even if fewer cells were reached.
    return std::make_shared<GridDamageData>(
        std::move(cells), damage.sourceGridIndex, damage.sourceEntityID, damage.damageType, damage.orderedIndices,
        damage.aoeBlockers, damage.aoeOccludedIndices, rawData, fromMultiDamage, damage.fromAdjacentDamage);
}

void ProcessDamageAtGridIndices(GridResolver& resolver, const GridDamageData& damage,
                                GridRuleUtils::EntityDamageList reached) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    std::vector<GridIndex> reachedCells;
    // Several entities hit on the same cell give that cell once.
    for (const auto& hit : reached) AddOnce(reachedCells, hit->targetIndex);
    // The first record holds the cells that were aimed at, the second only those where something
    // was hit. Both are filed even when nothing was reached.
    stage.AddResolutionAction(CopyDamage(damage, damage.damagedIndices, true, damage.fromMultiDamage));
    stage.AddResolutionAction(CopyDamage(damage, std::move(reachedCells), false, false));

    // Whoever stands where the damage comes from, such as its source, answers last.
    const auto source = std::find_if(reached.begin(), reached.end(),
                                     [](const auto& hit) { return hit->entity->Covers(hit->sourceIndex); });
    // Moves that one hit to the end and keeps the order of the others: A, S, B, C becomes A, B, C,
    // S. The order then holds for the records as well as for the Damageable rules.
    if (source != reached.end()) std::rotate(source, source + 1, reached.end());

    EntityDamageModel& damageModel = resolver.RuleContainer().EntityDamageModel();
    // Files and marks all hits before the loop further down runs the first Damageable rule, so
    // that each of these rules sees the whole attack and not just the hits before its own. The
    // BlocksAOE rules are the exception and run in between.
    for (const auto& hit : reached) {
        stage.AddResolutionAction(hit);
        GridRuleUtils::TryInvokeActionsForRule(resolver, *hit->entity, BlocksAOE);
        // Damage and multi damage are marked separately, to match the two questions that
        // CanBeDamaged asks.
        if (hit->fromMultiDamage) damageModel.MarkEntityMultiDamaged(hit->entity->ID(), hit->targetIndex);
        else damageModel.MarkEntityDamaged(hit->entity->ID(), hit->targetIndex);
    }
    if (reached.empty()) return;
    // OnDamage goes to all entities of the stage that have it, hit or not, and comes before the
    // hit entities answer for themselves.
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnDamage);
    for (const auto& hit : reached) GridRuleUtils::TryInvokeActionsForRule(resolver, *hit->entity, Damageable);
}

void ApplyDamage(GridResolver& resolver, const GridDamageData& damage, bool multiDamage) {
    GridRuleUtils::EntityDamageList reached;
    for (const GridIndex index : damage.damagedIndices) {
        // All cells are gathered before anything is processed, so no rule can change the board or
        // the damage model halfway through.
        GridRuleUtils::GetEntitiesAffectedByDamageAtGridIndex(resolver, damage, index, multiDamage, reached);
    }
    ProcessDamageAtGridIndices(resolver, damage, std::move(reached));
}

}  // namespace

namespace GridRuleUtils {

void ApplyDamageAtGridIndices(GridResolver& resolver, const GridDamageData& damage) {
    ApplyDamage(resolver, damage, false);
}
// The flag decides both which allowance is asked for and which mark is set. Otherwise the path is
// the same as for plain damage.
void ApplyMultiDamageAtGridIndices(GridResolver& resolver, const GridDamageData& damage) {
    ApplyDamage(resolver, damage, true);
}

// Hits this one entity without the tests of GetEntitiesAffectedByDamageAtGridIndex, so a caller
// that needs them has to make them first. The steps follow the same order as for an attack on
// cells, but no GridDamageData is filed, only the hit on the entity.
void ApplyDamageToGridEntity(GridResolver& resolver, const GridEntity& entity, const GridEntity& sourceEntity) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    stage.File<EntityDamageData>(&entity, sourceEntity.ID(), sourceEntity.Origin(), entity.Origin(), false, false);
    TryInvokeActionsForRule(resolver, entity, BlocksAOE);
    resolver.RuleContainer().EntityDamageModel().MarkEntityDamaged(entity.ID(), entity.Origin());
    InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnDamage);
    TryInvokeActionsForRule(resolver, entity, Damageable);
}

// Appends to the list and does not clear it, which lets ApplyDamage collect over many cells. An
// entity that covers two of them can appear twice, once for each cell, if the damage model allows
// both.
void GetEntitiesAffectedByDamageAtGridIndex(GridResolver& resolver, const GridDamageData& damage, GridIndex index,
                                            bool multiDamage, EntityDamageList& affected) {
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(index)) {
        if (!resolver.RuleContainer().GridEntityHasRule(*entity, Damageable)) continue;
        if (!CanBeDamaged(resolver, *entity, index, multiDamage)) continue;
        // New special tokens survive the move that made them.
        if (IsActivatableAndCreatedDuringCurrentResolution(resolver, *entity)) continue;
        affected.push_back(std::make_shared<EntityDamageData>(entity, damage.sourceEntityID, damage.sourceGridIndex,
                                                              index, multiDamage, damage.fromAdjacentDamage));
    }
}

// The allowance depends on the cell as well as on the entity, so an answer for one cell of a large
// entity does not hold for the others.
bool CanBeDamaged(const GridResolver& resolver, const GridEntity& entity, GridIndex index, bool multiDamage) {
    const EntityDamageModel& model = resolver.RuleContainer().EntityDamageModel();
    return multiDamage ? model.IsEntityAllowedToReceiveMultiDamage(entity.ID(), index)
                       : model.IsEntityAllowedToReceiveDamage(entity.ID(), index);
}

// With a cage on the entity's origin the answer depends on the cage alone: can it still take this
// hit? Without one, the entity just must not be on its way out in this stage.
bool NotRemovedOrCageDamaged(const GridResolver& resolver, const GridEntity& entity, bool multiDamage) {
    const GridEntity* cage =
        resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), entity.Origin(), Cage);
    if (cage) return CanBeDamaged(resolver, *cage, cage->Origin(), multiDamage);
    return !WillEntityBeRemoved(entity, resolver.CurrentResolutionStage());
}

bool CanLoseHealth(const GridEntityModel& entityModel, EntityDamageModel& damageModel, const GridEntity& entity) {
    const auto health = damageModel.TryGetEntityHealth(entityModel, entity.ID());
    // An entity for which no health is known counts as able to lose some. With health known, 1
    // gives true and 0 gives false.
    return !health || *health > 0;
}

// Damage that the entity did to itself does not count. The previous stage may be null, as it would
// be for the first one, and is then left out.
bool WasDamagedByOther(const GridResolutionStage& stage, const GridResolutionStage* previousStage,
                       const GridEntity& entity) {
    const auto wasHitIn = [&](const GridResolutionStage& looked) {
        const auto& hits = looked.DamagedEntities();
        return std::any_of(hits.begin(), hits.end(), [&](const auto& hit) {
            return *hit->entity == entity && hit->sourceEntityID != entity.ID();
        });
    };
    return wasHitIn(stage) || (previousStage && wasHitIn(*previousStage));
}

// True only if the entity has a custom type and no other entity of that type was hit in any stage,
// the current one included. Hits on the entity itself are ignored.
bool NoPreviousResolverDamageForTypeExceptEntity(const GridResolver& resolver, const GridEntity& entity) {
    const auto typeIn = [](const GridResolutionStage& stage, const GridEntity& asked) {
        return stage.GridEntityModel().TryGetProperty<SharedText>(GridEntityPropertyType::CustomType, asked.ID());
    };
    const auto type = typeIn(resolver.CurrentResolutionStage(), entity);
    if (!type) return false;
    const auto& stages = resolver.AllResolutionStages();
    return std::none_of(stages.begin(), stages.end(), [&](const auto& stage) {
        const auto& hits = stage->DamagedEntities();
        return std::any_of(hits.begin(), hits.end(), [&](const auto& hit) {
            // The type of a hit entity is read from the model of the stage in which it was hit,
            // since a later model may no longer hold that entity.
            return *hit->entity != entity && typeIn(*stage, *hit->entity) == type;
        });
    });
}

bool MatchesRequiredTemplateIDs(const GridResolver& resolver, NumericID sourceEntityID,
                                const RequiredTemplateIDs& required) {
    // Unset and empty differ: without a list every source passes, even an unknown one, while an
    // empty list lets none through.
    if (!required) return true;
    const GridEntity* source = resolver.CurrentModel().Get(sourceEntityID);
    // A source that is not in the current model fails, so damage without a valid source ID cannot
    // meet a list.
    return source && std::find(required->begin(), required->end(), source->GridEntityTemplateID()) != required->end();
}

// Goes by damaged cells, not by hit entities, so it also finds cells where the damage struck
// something else that shares a cell with self.
std::vector<GridIndex> FindDamagedCellsIntersectingWithSelf(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& damage : resolver.CurrentResolutionStage().FilteredGridDamage()) {
        for (const GridIndex index : damage->damagedIndices) {
            if (self.Covers(index)) AddOnce(cells, index);
        }
    }
    return cells;
}

// Removals of self are not left out: if self is being removed, all its cells are returned.
std::vector<GridIndex> FindRemovedEntitiesIntersectingWithSelf(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& removal : resolver.CurrentResolutionStage().RemovedEntities()) {
        for (const GridIndex index : removal->entity->GridIndices()) {
            if (self.Covers(index)) AddOnce(cells, index);
        }
    }
    return cells;
}

// Returns the cells of the matched neighbours, not those of self. A neighbour that covers two
// cells adds both, even if only one touches self.
std::vector<GridIndex> FindAdjacentMatchedCells(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& match : resolver.CurrentResolutionStage().MatchedEntities()) {
        if (IsAdjacent(*match->entity, self, resolver.Layout())) AddEachOnce(cells, match->entity->GridIndices());
    }
    return cells;
}

std::vector<GridIndex> FindAdjacentDamagedCells(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& hit : resolver.CurrentResolutionStage().DamagedEntities()) {
        // Self is left out, so its own hit never counts as damage next to it.
        if (*hit->entity == self || !IsAdjacent(*hit->entity, self, resolver.Layout())) continue;
        AddEachOnce(cells, hit->entity->GridIndices());
    }
    return cells;
}

// Unlike FindAdjacentDamagedCells, this does not take the whole footprint of the hit entity but
// what GetAdjacentIndices gives for the pair.
std::vector<GridIndex> IntersectingAdjacentToDamage(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& hit : resolver.CurrentResolutionStage().DamagedEntities()) {
        if (*hit->entity != self) AddEachOnce(cells, GetAdjacentIndices(self, *hit->entity, resolver.Layout()));
    }
    return cells;
}

std::vector<GridIndex> IntersectingAdjacentToMatch(const GridResolver& resolver, const GridEntity& self) {
    std::vector<GridIndex> cells;
    for (const auto& match : resolver.CurrentResolutionStage().MatchedEntities()) {
        // A matched entity whose effect on neighbours is blocked adds nothing, even if it stands
        // right next to self.
        if (MatchThree::GridActionPredicates::IsAdjacentRuleBlocked(*match->entity, resolver)) continue;
        AddEachOnce(cells, GetAdjacentIndices(self, *match->entity, resolver.Layout()));
    }
    return cells;
}

std::optional<GridLoader::RawGridEntityData> GetRawGridEntityDataForAdjacentMatch(
    const GridEntity& self, const GridResolver& resolver, const GridLoader::RawGridEntityData* propertyMaskData) {
    // Colours that a level goal still needs come first.
    std::vector<SharedText> wanted;
    for (const auto& objective : resolver.ObjectiveModel()->Objectives()) {
        const auto* removal = dynamic_cast<const GameObjectiveDefs::RemoveGridEntitiesObjective*>(objective.get());
        if (!removal || removal->IsMet()) continue;
        for (const GridEntityData& entry : removal->Entries()) {
            // The first property of an entry is taken as the colour, and entries without
            // properties name none.
            if (!entry.Properties().empty()) wanted.push_back(entry.Properties().front().stringValue);
        }
    }
    const EntityMatchData* source = nullptr;
    for (const auto& match : resolver.CurrentResolutionStage().MatchedEntities()) {
        if (!resolver.Layout().IsAdjacentGridIndex(match->entity->Origin(), self.Origin())) continue;
        const bool isWanted = std::find(wanted.begin(), wanted.end(), match->category) != wanted.end();
        // The first adjacent match is kept as a fallback, and the first wanted one replaces it and
        // ends the search. With red, blue and green matched next to self and blue wanted, red is
        // taken first, then blue, and green is not looked at.
        if (!source || isWanted) source = match.get();
        if (isWanted) break;
    }
    if (!source) return std::nullopt;
    // A missing category is only logged. The copy is made all the same, limited by the mask if
    // there is one.
    if (!TryGetMatchCategoryForEntity(source->Entity(), resolver)) {
        LogUtils::ErrorLog(fmt::format("cannot get match category for {}", source->entity->ToString()));
    }
    return GetEntityRawGridEntityData(*source->entity, resolver.CurrentModel().PropertyModel(), propertyMaskData);
}

std::optional<GridLoader::RawGridEntityData> GetRawGridEntityDataForAdjacentDamage(const GridEntity& self,
                                                                                   const GridResolver& resolver) {
    const auto& hits = resolver.CurrentResolutionStage().DamagedEntities();
    // Only of something that can be matched: a copy of a coloured blocker would lack half of what it needs.
    const auto hit = std::find_if(hits.begin(), hits.end(), [&](const auto& record) {
        return resolver.Layout().IsAdjacentGridIndex(record->entity->Origin(), self.Origin()) &&
               resolver.RuleContainer().GridEntityHasRule(*record->entity, GridEntityRuleID::Matchable);
    });
    // Only the first fitting hit is tried. If its category cannot be found there is no result,
    // even if another neighbour had one.
    if (hit == hits.end()) return std::nullopt;
    const auto category = TryGetMatchCategoryForEntity((*hit)->Entity(), resolver);
    if (!category) return std::nullopt;
    return TryCopyEntityDataFromSelf(resolver, ToRawGridEntityData(*(*hit)->entity, *category), *(*hit)->entity);
}

}  // namespace GridRuleUtils

namespace GridUtils {

// An entity hit on several cells has several records, of which this gives the first. Null means
// that it was not hit.
std::shared_ptr<EntityDamageData> GetEntityDamageDataForEntity(const GridEntity& entity, const DamageRecords& records) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const auto& record) { return *record->entity == entity; });
    return found == records.end() ? nullptr : *found;
}

// Compares with the origin of the entity that was hit, not with the sourceGridIndex of the record.
std::shared_ptr<EntityDamageData> GetEntityDamageForSourceGridIndex(GridIndex index, const DamageRecords& records) {
    const auto found = std::find_if(records.begin(), records.end(),
                                    [&](const auto& record) { return record->entity->Origin() == index; });
    return found == records.end() ? nullptr : *found;
}

// A hit on the entity itself goes before any match beside it. The result is null if there is
// neither.
std::shared_ptr<EntityDamageData> FindSourceDamageFromDamageOrMatch(const GridEntity& entity,
                                                                    const GridResolutionStage& stage,
                                                                    const GridResolver& resolver) {
    if (auto own = GetEntityDamageDataForEntity(entity, stage.DamagedEntities())) return own;
    for (const auto& match : stage.MatchedEntities()) {
        const GridEntity& matched = *match->entity;
        if (!resolver.Layout().IsAdjacentGridIndex(matched.Origin(), entity.Origin())) continue;
        // Made up for the caller and not filed on the stage. It names the matched neighbour both
        // as the entity and as the source, aims at this entity's origin, and is flagged as
        // adjacent damage.
        return std::make_shared<EntityDamageData>(&matched, matched.ID(), matched.Origin(), entity.Origin(), false,
                                                  true);
    }
    return nullptr;
}

// Returns every hit on the entity in filing order. Unlike the function above it does not fall back
// on matches, so the list is empty for an entity that was not hit.
DamageRecords FindSourcesDamageFromDamageOrMatch(const GridEntity& entity, const GridResolutionStage& stage) {
    DamageRecords own;
    for (const auto& record : stage.DamagedEntities()) {
        if (*record->entity == entity) own.push_back(record);
    }
    return own;
}

}  // namespace GridUtils

}  // namespace Velmora::Grid
