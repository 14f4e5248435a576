/*
 * Finds the unmet objectives that an entity counts towards, and compares descriptions of entities
 * with each other. The lookups share one template that walks the objective model of the resolver,
 * keeps the objectives of the wanted class and tests their entries against the current model. The
 * pointers returned refer to objectives that the model holds. The exact comparisons at the end use
 * no objective model.
 */
#include "board/rules/objective_lookups.h"

#include <algorithm>

#include "board/rules/rule_runner.h"

namespace Velmora::Grid::GridRuleUtils {

using namespace GameObjectiveDefs;

namespace {

// The unmet objectives of this kind, each once for every entry that matches the entity.
template <class Objective>
std::vector<Objective*> FindUnmetObjectives(const GridResolver& resolver, const GridEntity& entity) {
    std::vector<Objective*> found;
    // A resolver without an objective model gives an empty list, and so no first objective either.
    const GameObjectiveModel* model = resolver.ObjectiveModel();
    if (!model) return found;
    for (const auto& any : model->Objectives()) {
        // The cast gives null for objectives of another class, which are passed over like those
        // already met.
        auto* objective = dynamic_cast<Objective*>(any.get());
        if (!objective || objective->IsMet()) continue;
        for (const GridEntityData& entry : objective->Entries()) {
            if (entry.MatchesEntity(entity, resolver.CurrentModel())) found.push_back(objective);
        }
    }
    return found;
}

template <class Objective>
Objective* FindFirst(const GridResolver& resolver, const GridEntity& entity) {
    // Gathers the whole list and takes its front, so the order of the objectives in the model
    // decides.
    const auto found = FindUnmetObjectives<Objective>(resolver, entity);
    return found.empty() ? nullptr : found.front();
}

}  // namespace

std::vector<RemoveGridEntitiesObjective*> GetUnmetRemoveObjectiveForGridEntity(const GridResolver& resolver,
                                                                               const GridEntity& entity) {
    return FindUnmetObjectives<RemoveGridEntitiesObjective>(resolver, entity);
}

CollectableObjective* GetUnmetCollectableObjectiveForGridEntity(const GridResolver& resolver,
                                                                const GridEntity& entity) {
    return FindFirst<CollectableObjective>(resolver, entity);
}

PermanentCollectableObjective* GetUnmetPermanentCollectableObjectiveForGridEntity(const GridResolver& resolver,
                                                                                  const GridEntity& entity) {
    return FindFirst<PermanentCollectableObjective>(resolver, entity);
}

bool EntityMatchesObjective(const GridEntity& entity, const GridEntityData& objectiveEntity,
                            const GridEntityPropertyModel& propertyModel) {
    const auto own = GetEntityRawGridEntityData(entity, propertyModel);
    const auto& wanted = objectiveEntity.Properties();
    // Equal sizes make the one-way search below enough: an entity with a colour and a charge fails
    // against a description with the colour alone, 2 against 1.
    if (own.id != objectiveEntity.TemplateID() || own.properties.size() != wanted.size()) return false;
    return std::all_of(own.properties.begin(), own.properties.end(), [&](const auto& property) {
        return std::any_of(wanted.begin(), wanted.end(), [&](const GridEntityPropertyData& other) {
            return other.type == property.name && property.value == PropertyValue(other.stringValue);
        });
    });
}

bool EntitiesAndPropertiesMatch(const std::vector<GridEntityData>& objective,
                                const std::vector<GridEntityData>& objectDefinition) {
    // Order does not count, and an entry is not used up by a hit: {A, B} fits {B, A}, while {A}
    // fails against {A, B} by its length. Two empty lists match.
    return objective.size() == objectDefinition.size() &&
           std::all_of(objectDefinition.begin(), objectDefinition.end(), [&](const GridEntityData& wanted) {
               return std::any_of(objective.begin(), objective.end(),
                                  [&](const GridEntityData& entry) { return entry.Equals(wanted); });
           });
}

}  // namespace Velmora::Grid::GridRuleUtils
