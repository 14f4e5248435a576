/*
 * Turns damage and matches recorded on the current resolution stage into lost health or gained
 * charge for self, and files the outcome on the same stage as removals, property updates or an
 * animation. The numbers come from the damage and charge models in the rule container, and the
 * filed data carries the new value along. Each action first decides whether the hit counts and
 * only then lets a model change its number. Where entities belong together, they either share one
 * number, guarded by a processed mark in the container, or keep their own and are removed together
 * once all have run out.
 */
#include "board/rules/actions/damage_receiving_actions.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"
#include "board/rules/swaps.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityPropertyType;
using enum EntityTransformedData::TransformType;
using enum EntityTransformedData::ReplaceEntityAnimation;

namespace {

GridEntityData WithHealth(const GridEntity& entity, std::int32_t health) {
    return GridUtils::BuildEntityDataWithProperties(entity, {{Health, health}});
}

// Adds the property when the entity has it.
template <class T>
void AddIfPresent(std::vector<GridEntityPropertyData>& properties, GridEntityPropertyType type,
                  const GridEntity& entity, const GridEntityModel& model) {
    // A missing property is left out of the list instead of being filed with a default value.
    if (const auto value = model.TryGetProperty<T>(type, entity.ID())) properties.emplace_back(type, *value);
}

}  // namespace

void GridActionReceiveDamage::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    auto hit = GridUtils::GetEntityDamageDataForEntity(self, stage.DamagedEntities());
    // When no damage is found for self as an entity, damage found through its origin cell is used.
    if (!hit) hit = GridUtils::GetEntityDamageForSourceGridIndex(self.Origin(), stage.DamagedEntities());
    // With required templates a hit must be known, because its source is what gets compared.
    // Without them self loses health even if no hit was found, and then counts as its own source.
    if (requiredTemplateIDs &&
        (!hit || !GridRuleUtils::MatchesRequiredTemplateIDs(resolver, hit->sourceEntityID, requiredTemplateIDs)))
        return;

    const std::int32_t health =
        resolver.RuleContainer().EntityDamageModel().DecrementEntityHealth(stage.GridEntityModel(), self.ID());
    const NumericID source = hit ? hit->sourceEntityID : self.ID();
    const GridIndex sourceIndex = hit ? hit->sourceIndex : self.Origin();
    // A result of 1 files an update and 0 a removal, or an update when removeOnZeroHealth is off.
    // At -1 nothing is filed, so an entity kept at zero isn't reported again.
    if (health < 0) return;
    if (health == 0 && removeOnZeroHealth) {
        stage.File<EntityRemovedData>(&self, source, sourceIndex, false, forbidCollection, forbidOnRemoveAction);
    } else {
        stage.File<EntityTransformedData>(&self, sourceIndex, WithHealth(self, health), source, UpdateProperty);
    }
}

void GridActionReceiveSharedDamage::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntityModel& model = stage.GridEntityModel();
    GridRuleContainer& container = resolver.RuleContainer();
    const auto type = model.TryGetProperty<SharedText>(CustomType, self.ID());
    const auto hit = GridUtils::FindSourceDamageFromDamageOrMatch(self, stage, resolver);
    // The mark is kept per CustomType: the first member to get here takes the hit for all, and the
    // others return. Multi damage passes regardless of the mark, so it can cost the shared health
    // more than once.
    if (!hit || (!hit->fromMultiDamage && container.IsSharedStateProcessed(type.value_or(SharedText())))) return;

    // Stays empty when self has no CustomType; self then takes the damage alone.
    GridEntityList others;
    if (type)
        others = GridRuleUtils::GetAllEntitiesWithProperty(
            model, model.PropertyModel().GetTracker<SharedText>(CustomType), *type);
    // The property lookup doesn't look at templates, so entities that merely have the same
    // CustomType are dropped here. Self goes too, since it is handled apart from the others.
    std::erase_if(others, [&](const GridEntity* other) {
        return *other == self || other->GridEntityTemplateID() != self.GridEntityTemplateID();
    });
    container.SetSharedStateProcessed(type.value_or(SharedText()));
    EntityDamageModel& damageModel = container.EntityDamageModel();
    if (hit->fromMultiDamage) damageModel.MarkEntitiesMultiDamaged(others);
    else damageModel.MarkEntitiesDamaged(others);
    // Only self is decremented, and the result is then written over the others. If three members
    // stand at 3 and self comes back with 2, all three stand at 2. Decrementing each in turn would
    // leave their equality to chance.
    const std::int32_t health = damageModel.DecrementEntityHealth(model, self.ID());
    damageModel.OverrideEntityHealths(others, health);

    // Self is heard and seen first; the others follow it.
    GridEntityList all{&self};
    all.insert(all.end(), others.begin(), others.end());
    for (const GridEntity* entity : all) {
        // Comparing addresses is enough, as self was put in by its own address and erased from the
        // others.
        const bool isSelf = entity == &self;
        if (health < 1) {
            const auto removal = std::make_shared<EntityRemovedData>(entity, hit->sourceEntityID, hit->targetIndex);
            removal->sourceEntity = {entity, entity->Origin()};
            // Self's removal leads; those of the others are tied to a removal and silent, so the
            // sound isn't repeated for each member.
            removal->syncWithRemovedEntity = removal->muteAudio = !isSelf;
            stage.AddResolutionAction(removal);
            continue;
        }
        std::vector<GridEntityPropertyData> changed{{Health, health}};
        if (type) changed.emplace_back(CustomType, *type);
        // Self's update starts from the cell the hit came from, those of the others from the cell
        // that was hit.
        stage.File<EntityTransformedData>(entity, isSelf ? hit->sourceIndex : hit->targetIndex,
                                          GridUtils::BuildEntityDataWithProperties(*entity, std::move(changed)),
                                          hit->sourceEntityID, isSelf ? UpdateProperty : SyncedUpdateProperty);
    }
}

void GridActionReceiveDamageCommonCollect::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntityModel& model = stage.GridEntityModel();
    // Once a removal is filed for self, further hits must not lower its health or start the
    // group's removal again.
    if (GridRuleUtils::WillEntityBeRemoved(self, stage)) return;
    const auto hits = GridUtils::FindSourcesDamageFromDamageOrMatch(self, stage);
    // Several hits may have reached self; the first with a fitting source is used, and the action
    // costs health once however many fit.
    const auto source = std::find_if(hits.begin(), hits.end(), [&](const auto& hit) {
        return GridRuleUtils::MatchesRequiredTemplateIDs(resolver, hit->sourceEntityID, requiredTemplateIDs);
    });
    if (source == hits.end()) return;

    EntityDamageModel& damageModel = resolver.RuleContainer().EntityDamageModel();
    const std::int32_t health = damageModel.DecrementEntityHealth(model, self.ID());
    // Self had already run out and is waiting for its group. The hit only plays the animation: no
    // update is filed and the group isn't tested again.
    if (health < 0) {
        stage.File<PlayAnimationData>(HoldEntities({&self}), "", animationTriggerOnNoHealth, true);
        return;
    }
    // Besides the health, the update carries the properties by which FindGroup tells and orders
    // the members, each only if self has it.
    std::vector<GridEntityPropertyData> changed{{Health, health}};
    AddIfPresent<std::int32_t>(changed, GroupID, self, model);
    AddIfPresent<std::int32_t>(changed, GroupOrder, self, model);
    AddIfPresent<SharedText>(changed, CustomType, self, model);
    stage.File<EntityTransformedData>(&self, (*source)->sourceIndex,
                                      GridUtils::BuildEntityDataWithProperties(self, std::move(changed)),
                                      (*source)->sourceEntityID, UpdateProperty, DestroyAndSpawn, true);
    // Only the hit that brings self to exactly zero can complete the group: above zero self isn't
    // done, and below zero the method has already returned.
    if (health != 0) return;
    const GridEntityList others = FindGroup(self, model);
    // Self is known to be at zero, so only the others are asked. With others at 0 and 1 the group
    // waits; with no others the test holds and self goes alone.
    const bool isGroupDone = std::all_of(others.begin(), others.end(), [&](const GridEntity* other) {
        return damageModel.GetEntityHealth(model, other->ID()) <= 0;
    });
    if (isGroupDone) RemoveGroup(self, others, **source, stage);
}

// GroupID decides who belongs together; CustomType counts only when self has no GroupID, and with
// neither, all entities of the same template form the group. Self is left out of the result.
GridEntityList GridActionReceiveDamageCommonCollect::FindGroup(const GridEntity& self,
                                                               const GridEntityModel& model) const {
    GridEntityList others = GridUtils::FindAllEntitiesWithTemplateID(self.GridEntityTemplateID(), model);
    const auto group = model.TryGetProperty<std::int32_t>(GroupID, self.ID());
    const auto type = model.TryGetProperty<SharedText>(CustomType, self.ID());
    std::erase_if(others, [&](const GridEntity* other) {
        if (*other == self) return true;
        // Compares optionals, so an entity without a GroupID differs from self's and is dropped.
        if (group) return model.TryGetProperty<std::int32_t>(GroupID, other->ID()) != group;
        return type && model.TryGetProperty<SharedText>(CustomType, other->ID()) != type;
    });
    if (group) {
        // Read without a test for presence, so members with a GroupID are expected to have a
        // GroupOrder as well.
        const auto order = [&](const GridEntity* entity) {
            return model.GetProperty<std::int32_t>(GroupOrder, entity->ID());
        };
        // Highest order first: 1, 3, 2 becomes 3, 2, 1. Members with equal order stay as they were
        // found.
        std::stable_sort(others.begin(), others.end(),
                         [&](const auto* a, const auto* b) { return order(a) > order(b); });
    }
    return others;
}

void GridActionReceiveDamageCommonCollect::RemoveGroup(const GridEntity& self, const GridEntityList& others,
                                                       const EntityDamageData& source,
                                                       GridResolutionStage& stage) const {
    const bool atSameTime = syncType == "SyncAllRemoveToSameTime";
    // An unknown syncType is logged and nothing is filed, so no member is removed by this call.
    if (!atSameTime && syncType != "RemoveWithLastDamageSource") {
        LogUtils::ErrorLog(fmt::format("Unable to determine sync Type {}", syncType));
        return;
    }
    GridEntityList all{&self};
    all.insert(all.end(), others.begin(), others.end());
    // One list shared by all the removals, so it is filled completely before the first of them is
    // filed. A later change to it would show in each.
    const auto origins = std::make_shared<std::vector<GridIndex>>();
    for (const GridEntity* entity : all) origins->push_back(entity->Origin());
    for (const GridEntity* entity : all) {
        const auto removal =
            std::make_shared<EntityRemovedData>(entity, source.sourceEntityID, source.targetIndex, true);
        if (atSameTime) {
            removal->syncWithIndices = true;
            removal->synchronisedIndices = origins;
        } else {
            // Self took the hit that finished the group, so the others are tied to its removal,
            // and all name self as their source.
            removal->syncWithRemovedEntity = entity != &self;
            removal->sourceEntity = {&self, self.Origin()};
        }
        stage.AddResolutionAction(removal);
    }
}

void GridActionReceiveCharge::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntityModel& model = stage.GridEntityModel();
    EntityChargeModel& chargeModel = resolver.RuleContainer().EntityChargeModel();
    const auto& hits = stage.DamagedEntities();
    const auto hit = GridUtils::GetEntityDamageForSourceGridIndex(self.Origin(), hits);
    const auto colour = model.GetProperty<SharedText>(MatchCategory, self.ID());
    const auto maxCharge = model.GetProperty<std::int32_t>(MaxCharge, self.ID());
    const bool needsOwnColour = model.GetProperty<bool>(ChargeRequiresMatchOfMyColour, self.ID());
    std::int32_t charge = chargeModel.GetEntityCharge(model, self.ID());
    // A full entity files nothing, not even an update.
    if (charge >= maxCharge) return;
    const auto& matches = stage.MatchedEntities();
    // If self needs its own colour, a match of that category must lie next to it; otherwise being
    // invoked is enough.
    const bool charges = !needsOwnColour || std::any_of(matches.begin(), matches.end(), [&](const auto& match) {
        return match->category == colour && GridRuleUtils::IsAdjacent(*match->entity, self, resolver.Layout());
    });
    // Without a fitting match the charge stays as it was, but the update below is still filed.
    // With a MaxCharge of 3 and a charge of 2, a match of another colour files 2 again.
    if (charges) charge = chargeModel.ChargeEntity(model, self.ID());

    std::vector<GridEntityPropertyData> changed;
    AddIfPresent<SharedText>(changed, MatchCategory, self, model);
    AddIfPresent<SharedText>(changed, CreatedEntityTemplateID, self, model);
    changed.emplace_back(Charge, charge);
    changed.emplace_back(MaxCharge, maxCharge);
    changed.emplace_back(ChargeRequiresMatchOfMyColour, needsOwnColour);
    // Without a recorded hit, as when only a match set this off, self stands in as source. Damage
    // passed on from a neighbouring cell is filed as a synced update.
    stage.File<EntityTransformedData>(
        &self, hit ? hit->sourceIndex : self.Origin(),
        GridUtils::BuildEntityDataWithProperties(self, std::move(changed)), hit ? hit->sourceEntityID : self.ID(),
        hit && hit->fromAdjacentDamage ? SyncedUpdateProperty : UpdateProperty, DestroyAndSpawn, true);
}

}  // namespace Velmora::MatchThree
