/*
 * Carries the records of one resolution stage over into the model of the next, and runs the rules
 * that entities have for such events. AdvanceStage adds a stage and then applies what the stage
 * before it filed, kind by kind in a fixed order. Rules run through TryInvokeActionsForRule, which
 * checks the predicate of each matching rule before its actions. The rest answers questions about
 * stages and builds the descriptions that transforms work with, passing from raw data, where
 * values may still be placeholders, to finished entity data.
 */
#include "board/rules/rule_runner.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "board/rules/actions/grid_action.h"
#include "board/rules/damage.h"
#include "board/rules/grid_action_predicates.h"

namespace Velmora::Grid::GridRuleUtils {

using enum GridEntityRuleID;
using GridLoader::RawEntityPropertyData;
using GridLoader::RawGridEntityData;

namespace {

// Stands as the value of a property in raw data and is replaced by what self has for that
// property; the comparison is exact.
constexpr const char* k_copyFromSelf = "copyFromSelf";

void HandleMovedEntities(GridResolver& resolver) {
    const auto& movements = resolver.PreviousResolutionStage()->MovedEntities();
    // Without movements neither of the two move rules is run.
    if (movements.empty()) return;
    GridEntityModel& model = resolver.CurrentModel();
    // Runs while the model still has the old positions; OnMove below runs only when all entities
    // and their followers have been moved.
    InvokeRuleOfAllEntities(resolver, model, OnBeforeMove);
    for (const auto& movement : movements) {
        model.MoveEntity(movement->entity->ID(), movement->offset);
        for (const GridEntityPtr& follower : movement->followingEntities)
            model.MoveEntity(follower->ID(), movement->offset);
    }
    InvokeRuleOfAllEntities(resolver, model, OnMove);
}

void HandleSpawnedEntities(GridResolver& resolver) {
    const GridResolutionStage& previous = *resolver.PreviousResolutionStage();
    GridEntityModel& model = resolver.CurrentModel();
    for (const auto& spawn : previous.SpawnedEntities()) {
        // Writes the properties of the new entity into the model too, so they are in place before
        // the entity itself is added.
        const auto entity = CreateGridEntity(resolver, model, spawn->entityData);
        model.AddEntity(entity);
        if (EntityBoostActionData* boost = previous.EntityBoostAction()) boost->entity = entity;
        // The record was filed with a mere description. CreatedDuringCurrentResolution later
        // compares the entities of these records.
        spawn->entity = entity;
    }
}

void HandleSpreadEntities(GridResolver& resolver) {
    for (const auto& spread : resolver.PreviousResolutionStage()->SpreadEntities()) {
        resolver.CurrentModel().SpreadEntity(spread->entity->ID(), spread->destinationIndex);
    }
}

void HandleTransformedEntities(GridResolver& resolver) {
    const GridResolutionStage& previous = *resolver.PreviousResolutionStage();
    GridEntityModel& model = resolver.CurrentModel();
    // Updating in place needs both an update kind and an unchanged template. An UpdateProperty
    // record whose data names another template still goes to TransformEntity.
    const auto apply = [&model](const EntityTransformedData& transform) {
        using enum EntityTransformedData::TransformType;
        const bool isUpdate =
            transform.transformType == UpdateProperty || transform.transformType == SyncedUpdateProperty;
        // A piece that loses a health keeps its colour, its group and all else that it is known by.
        if (isUpdate && transform.transformData.TemplateID() == transform.entity->GridEntityTemplateID())
            model.UpdateProperties(transform.entity->ID(), transform.transformData);
        else model.TransformEntity(transform.entity->ID(), transform.transformData);
    };
    for (const auto& transform : previous.TransformedEntities()) apply(*transform);
    // Grouped transforms come after the single ones, so for an entity that is in both, the grouped
    // one is applied to the result of the other.
    for (const auto& collection : previous.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) apply(*transform);
    }
}

void HandleUnspreadEntities(GridResolver& resolver) {
    GridEntityModel& model = resolver.CurrentModel();
    for (const auto& unspread : resolver.PreviousResolutionStage()->UnspreadEntities()) {
        const NumericID id = unspread->entity->ID();
        model.UnspreadEntity(id, unspread->destinationIndex);
        // Looked up again after the change: an entity over two cells that gives up one stays, and
        // giving up the second leaves it without cells, so it is removed.
        const GridEntity* entity = model.Get(id);
        if (entity && entity->GridIndices().empty()) model.RemoveEntity(id);
    }
}

// Copies that were only shown leave their properties behind.
void ForgetDuplicates(GridResolver& resolver) {
    for (const auto& record : resolver.PreviousResolutionStage()->DuplicatedAndClaimedEntities()) {
        for (const auto& duplicate : record->duplicatedToObjectiveMapping) {
            // Clears only the properties kept under the id; no entity is taken out of the model
            // here.
            resolver.CurrentModel().PropertyModel().UnsetAll(duplicate.entity->ID());
        }
    }
}

void HandleRemovedEntities(GridResolver& resolver) {
    for (const auto& removal : resolver.PreviousResolutionStage()->RemovedEntities()) {
        resolver.CurrentModel().RemoveEntity(removal->entity->ID());
    }
}

}  // namespace

void TryInvokeActionsForRule(GridResolver& resolver, const GridEntity& entity, GridEntityRuleID ruleID) {
    const GridRuleContainer& container = resolver.RuleContainer();
    if (!container.GridEntityHasRule(entity, ruleID)) return;
    const auto* definition = container.GridEntityLibrary().GetGridEntityDefinition(entity.GridEntityTemplateID());
    if (!definition) return;
    // An action may let go of the record that holds the entity.
    const GridEntityPtr keptAlive(&entity);
    // A definition may have several rules with the same id, and each is tried in the order of the
    // definition. A predicate is asked only after the actions of the rules before it, so it sees
    // what they changed.
    for (const GridEntityRule& rule : definition->Rules()) {
        if (rule.id != ruleID || !rule.predicate(entity, resolver, rule.predicateParams.get())) continue;
        for (const auto& action : rule.actions) action->Invoke(entity, resolver);
    }
}

void InvokeRuleOfAllEntities(GridResolver& resolver, const GridEntityModel& entityModel, GridEntityRuleID ruleID) {
    // The given model only decides which entities are asked. The actions get the resolver and work
    // on what that holds.
    for (const GridEntity* entity : resolver.RuleContainer().GetEntitiesWithRule(ruleID, entityModel)) {
        TryInvokeActionsForRule(resolver, *entity, ruleID);
    }
}

void AdvanceStage(GridRuleContainer& ruleContainer, GridResolver& resolver) {
    // Must come first: it makes the finished stage the previous one, which all the steps below
    // read, while they write to the model of the new stage.
    resolver.AddStage();
    ForgetDuplicates(resolver);
    // Moves come before spawns, so the move rules run before the new entities are in the model.
    HandleMovedEntities(resolver);
    HandleSpawnedEntities(resolver);
    HandleSpreadEntities(resolver);
    HandleTransformedEntities(resolver);
    HandleUnspreadEntities(resolver);
    // Removal comes last, so an entity that is also moved or transformed in the same stage is
    // still there when those records are applied.
    HandleRemovedEntities(resolver);
    // Called when all records are applied, so the container meets the new stage with its board
    // complete.
    ruleContainer.OnStageAdvance(resolver);
}

boost::intrusive_ptr<GridEntity> CreateGridEntity(GridResolver& resolver, GridEntityModel& entityModel,
                                                  const GridEntityData& entityData) {
    // Only the properties enter the model here, under the id of the new entity. The caller has to
    // add the entity itself, as HandleSpawnedEntities does.
    auto entity = resolver.GridEntityFactory().CreateGridEntity(entityData);
    for (const GridEntityPropertyData& property : entityData.Properties()) {
        entityModel.PropertyModel().RawSet(property.type, entity->ID(), property.stringValue);
    }
    return entity;
}

void TryInvokeOnTransformRule(GridResolver& resolver) {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    if (!stage.TransformedEntities().empty()) InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnTransform);
    // Tested separately and after the first run, so a stage with both kinds of record runs
    // OnTransform twice for its carriers.
    if (!stage.TransformedCollectionEntities().empty())
        InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnTransform);
}

void TryInvokeOnRemoveRule(GridResolver& resolver) {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    if (stage.RemovedEntities().empty()) return;
    // OnRemove goes to the entities in the model that carry it, as a reaction to any removal;
    // Removed, below, goes to the removed entities themselves.
    InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnRemove);
    // Taken after OnRemove has run, so removals filed by those rules are included, while removals
    // filed by the Removed rules are not followed up in this loop.
    const auto removals = stage.RemovedEntities();  // a copy, since the rules may file more
    for (const auto& removal : removals) TryInvokeActionsForRule(resolver, *removal->entity, Removed);
}

void TryInvokeOnUncoveredRule(GridResolver& resolver) {
    if (CoveringEntityRemoved(resolver)) InvokeRuleOfAllEntities(resolver, resolver.CurrentModel(), OnUncovered);
}

void InvokeEntityRulesForAddingLogicalEntities(GridResolver& resolver, const GridEntityModel& entityModel) {
    InvokeRuleOfAllEntities(resolver, entityModel, AppliesLogicalEntity);
}

bool WillEntityBeRemoved(const GridEntity& entity, const GridResolutionStage& stage) {
    const auto& removals = stage.RemovedEntities();
    // Looks at what is filed, not at the model: the entity stays on the board until AdvanceStage
    // applies the removal.
    return std::any_of(removals.begin(), removals.end(),
                       [&](const auto& removal) { return *removal->entity == entity; });
}

bool CoveringEntityRemoved(const GridResolver& resolver) {
    const auto& removals = resolver.CurrentResolutionStage().RemovedEntities();
    return std::any_of(removals.begin(), removals.end(), [&](const auto& removal) {
        // Asks the entity in the record, so the answer does not depend on whether the model still
        // holds it.
        return resolver.RuleContainer().GridEntityHasRule(*removal->entity, Covering);
    });
}

bool CreatedDuringCurrentResolution(const GridResolver& resolver, const GridEntity& entity) {
    // Searches every stage, since the spawn record of an entity now on the board belongs to an
    // earlier stage than the one that AdvanceStage added it to.
    const auto& stages = resolver.AllResolutionStages();
    return std::any_of(stages.begin(), stages.end(), [&](const auto& stage) {
        const auto& spawns = stage->SpawnedEntities();
        return std::any_of(spawns.begin(), spawns.end(),
                           [&](const auto& spawn) { return AreSameEntity(spawn->Entity(), &entity); });
    });
}

bool IsActivatableAndCreatedDuringCurrentResolution(const GridResolver& resolver, const GridEntity& entity) {
    return resolver.RuleContainer().GridEntityHasRule(entity, Activatable) &&
           CreatedDuringCurrentResolution(resolver, entity);
}

bool IsEntityHiddenInStage(const GridResolutionStage& stage, NumericID entityID) {
    return stage.GridEntityModel().GetProperty<bool>(GridEntityPropertyType::HideEntityView, entityID);
}

bool IsEntityHiddenOrBeingUnHiddenInStage(const GridResolutionStage& stage, NumericID entityID) {
    const auto& changes = stage.VisibilityChangedEntities();
    // An entity about to be shown still counts as hidden. A change that hides one does not count
    // by itself; then the property in the model decides.
    return std::any_of(changes.begin(), changes.end(),
                       [&](const auto& change) { return change->isVisible && change->entity->ID() == entityID; }) ||
           IsEntityHiddenInStage(stage, entityID);
}

std::optional<GridEntityData> GetNextTransformData(const TransformRequest& request, GridResolver& resolver,
                                                   const GridEntity& targetEntity, const GridEntity& self) {
    // Turns raw data into entity data and passes on an absent result, so that no data means no
    // transform.
    const auto described = [](const std::optional<RawGridEntityData>& raw) {
        return raw ? std::optional(GridLoader::CreateEntityDataFromRawData(*raw)) : std::nullopt;
    };
    switch (request.transformBehavior) {
        case TransformBehaviorType::Fixed:
            // The target plays no part here; values marked as copies are taken from self.
            return described(TryCopyEntityDataFromSelf(resolver, request.targetEntityData, self));
        case TransformBehaviorType::AdjacentMatch:
            return described(GetRawGridEntityDataForAdjacentMatch(self, resolver, request.propertyMaskEntityData));
        case TransformBehaviorType::AdjacentToDamage:
            return described(GetRawGridEntityDataForAdjacentDamage(self, resolver));
        case TransformBehaviorType::SelectRandom: {
            std::vector<const TransformRandomOption*> valid;
            for (const TransformRandomOption& option : request.options) {
                // Options are judged for the target, while the values copied into the chosen one
                // come from self.
                if (MatchThree::GridActionPredicates::IsValidOption(option, resolver, targetEntity))
                    valid.push_back(&option);
            }
            if (valid.empty()) return std::nullopt;
            // Draws also when there is no choice, so that what follows does not depend on it.
            const int drawn = resolver.CurrentResolutionStage().Random().Next(static_cast<std::int32_t>(valid.size()));
            return described(TryCopyEntityDataFromSelf(
                resolver, ToRawGridEntityData(*valid[static_cast<std::size_t>(drawn)]), self));
        }
        case TransformBehaviorType::UpdateTargetFromSelf:
            return described(TryUpdateTargetEntityDataFromSelf(resolver, self, targetEntity));
    }
    // Reached only by a value that is none of the cases above, such as a number cast to the enum.
    throw std::out_of_range(
        fmt::format("there is no transform behaviour {}", static_cast<int>(request.transformBehavior)));
}

RawGridEntityData TryCopyEntityDataFromSelf(const GridResolver& resolver, const RawGridEntityData& rawData,
                                            const GridEntity& self) {
    RawGridEntityData copy = rawData;
    for (RawEntityPropertyData& property : copy.properties) {
        if (property.value != PropertyValue(k_copyFromSelf)) continue;
        const auto type = PropertyTypeFromName(property.name);
        // For a template with a copied colour and Charge 3, a red self gives "Red" and 3. If self
        // has no colour, or the name is no known property, no value is left and the entry is
        // dropped below.
        property.value = type ? resolver.CurrentModel().PropertyModel().RawGet(*type, self.ID()) : PropertyValue();
    }
    std::erase_if(copy.properties, [](const RawEntityPropertyData& property) { return !property.value.IsPresent(); });
    return copy;
}

RawGridEntityData TryUpdateTargetEntityDataFromSelf(const GridResolver& resolver, const GridEntity& self,
                                                    const GridEntity& target) {
    const GridEntityPropertyModel& properties = resolver.CurrentModel().PropertyModel();
    RawGridEntityData data = GetEntityRawGridEntityData(target, properties);
    for (RawEntityPropertyData& property : data.properties) {
        // The names come from registered types through PropertyName, so they are expected to
        // translate back to a type.
        const PropertyValue own = properties.RawGet(*PropertyTypeFromName(property.name), self.ID());
        // Only properties that the target already has can change. A blue target with Charge 2 and
        // a red self without a charge give "Red" and Charge 2; a property that only self has is
        // not added.
        if (own.IsPresent()) property.value = own;
    }
    return data;
}

RawGridEntityData GetEntityRawGridEntityData(const GridEntity& entity, const GridEntityPropertyModel& propertyModel,
                                             const RawGridEntityData* propertyMaskEntityData) {
    // The mask names the properties to keep, and its values are ignored. An entity with "Red" and
    // Charge 3 under a mask that lists only the colour gives "Red", whatever colour the mask
    // holds. No mask keeps everything; a mask without properties keeps none.
    const auto isMasked = [propertyMaskEntityData](SharedText name) {
        if (!propertyMaskEntityData) return false;
        const auto& wanted = propertyMaskEntityData->properties;
        return std::none_of(wanted.begin(), wanted.end(),
                            [name](const auto& property) { return property.name == name; });
    };
    RawGridEntityData data;
    // A mask with an id also replaces the template; with an empty id the entity keeps its own.
    data.id = propertyMaskEntityData && !propertyMaskEntityData->id.empty() ? propertyMaskEntityData->id
                                                                            : entity.GridEntityTemplateID();
    for (const GridEntityPropertyType type : propertyModel.RegisteredTypes()) {
        const PropertyValue value = propertyModel.RawGet(type, entity.ID());
        if (value.IsPresent() && !isMasked(PropertyName(type))) data.properties.push_back({PropertyName(type), value});
    }
    return data;
}

GridEntityData CreateGridEntityDataFromGridEntity(const GridEntity& entity,
                                                  const std::vector<GridEntityPropertyType>& propertiesToCopy,
                                                  const GridEntityModel& entityModel) {
    std::vector<GridEntityPropertyData> properties;
    for (const GridEntityPropertyType type : propertiesToCopy) {
        // A type for which the entity has no text is left out instead of being copied as an empty
        // one.
        if (const auto text = entityModel.TryGetProperty<SharedText>(type, entity.ID()))
            properties.emplace_back(type, *text);
    }
    return GridUtils::BuildEntityDataWithProperties(entity, std::move(properties));
}

RawGridEntityData ToRawGridEntityData(const TransformRandomOption& option) {
    return {option.gridIndices, option.id, option.properties};
}

RawGridEntityData ToRawGridEntityData(const GridEntity& entity, SharedText matchCategory) {
    // Takes the template from the entity but the colour from the argument; cells and other
    // properties are not carried over.
    return {{}, entity.GridEntityTemplateID(), {{PropertyName(GridEntityPropertyType::MatchCategory), matchCategory}}};
}

}  // namespace Velmora::Grid::GridRuleUtils
