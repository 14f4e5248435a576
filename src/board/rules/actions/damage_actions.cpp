/*
 * Works out which cells or entities a rule on self hits and hands them to GridRuleUtils, which
 * applies the damage. The two adjacent actions take their cue from damage or matches the current
 * resolution stage already holds, so those must be recorded before they run. The last action works
 * the other way round: it looks for unfiltered damage that covers self, lowers self's health
 * through the damage model and files a removal or a property update. The actions keep nothing
 * between calls; what changes lives in the resolver, its stages and the rule container.
 */
#include "board/rules/actions/damage_actions.h"

#include <algorithm>

#include "board/rules/rule_runner.h"

namespace Velmora::MatchThree {

using namespace Grid;

void GridActionDamageCells::Invoke(const GridEntity& self, GridResolver& resolver) const {
    std::vector<GridIndex> cells;
    const bool hasTargets = GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Targets(), self, cells);
    GridIndex source = self.Origin();
    if (!damageSourceSelector.empty()) {
        std::vector<GridIndex> sources;
        // The result can be ignored: a selector that finds nothing leaves self's origin as the
        // source.
        GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Selected(damageSourceSelector), self, sources);
        if (!sources.empty()) source = sources.front();
    }
    if (!hasTargets) return;
    GridRuleUtils::ApplyDamageAtGridIndices(resolver, GridDamageData(std::move(cells), source, self.ID(), damageType));
}

void GridActionMultiDamageCells::Invoke(const GridEntity& self, GridResolver& resolver) const {
    std::vector<GridIndex> cells;
    if (!GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Targets(), self, cells)) return;
    // The source is always self's origin here; there is no selector for it as in
    // GridActionDamageCells.
    GridRuleUtils::ApplyMultiDamageAtGridIndices(
        resolver, GridDamageData(std::move(cells), self.Origin(), self.ID(), damageType));
}

void GridActionDamageEntities::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    // Works per entity, not per cell, and an empty list simply does nothing.
    for (const GridEntityWithIndex& target : targets)
        GridRuleUtils::ApplyDamageToGridEntity(resolver, *target.Entity, self);
}

void GridActionDamageArea::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const AreaPattern* pattern = resolver.RuleContainer().AreaPatternData().Find(areaPatternID);
    std::vector<GridIndex> origins;
    // An unknown pattern ID or an origin selector without cells ends the action before any damage
    // is built.
    if (!pattern || !GridRuleUtils::TryGetGridIndexListFromSelector(resolver, {origin}, self, origins)) return;
    // What an early blast removes still shields from the others.
    const auto blockers =
        GridRuleUtils::GetAOEBlockerIndices(resolver.RuleContainer(), resolver.CurrentResolutionStage());
    for (const GridIndex index : origins) {
        const auto damage =
            GridRuleUtils::GetGridIndicesForAreaPatternAtGridIndex(*pattern, index, resolver.Layout(), blockers);
        // The pattern call isn't given self, so the source entity has to be filled in before the
        // damage is applied.
        damage->sourceEntityID = self.ID();
        GridRuleUtils::ApplyDamageAtGridIndices(resolver, *damage);
    }
}

// Turns each recorded damage into at most one new damage, which holds the candidates that lie next
// to a damaged cell meeting the predicate.
void GridActionDamageCellsFromAdjacentDamage::Invoke(const GridEntity& self, GridResolver& resolver) const {
    std::vector<GridIndex> candidates;
    GridRuleUtils::TryGetGridIndexListFromSelector(resolver, Targets(), self, candidates);
    // Gathered first and applied after the loop, so the stage's damage isn't being walked while
    // new damage is applied.
    std::vector<GridDamageData> passedOn;
    for (const auto& damage : resolver.CurrentResolutionStage().FilteredGridDamage()) {
        // Compares cells, not entity IDs: damage that started at self's origin is not passed on,
        // whoever dealt it.
        if (damage->sourceGridIndex == self.Origin()) continue;
        if (!GridRuleUtils::MatchesRequiredTemplateIDs(resolver, damage->sourceEntityID, requiredTemplateIDs)) continue;
        std::vector<GridIndex> reached;
        GridIndex source;
        for (const GridIndex candidate : candidates) {
            const auto& damaged = damage->damagedIndices;
            const auto next = std::find_if(damaged.begin(), damaged.end(), [&](GridIndex index) {
                return resolver.Layout().IsAdjacentGridIndex(candidate, index) &&
                       GridRuleUtils::IndexMeetsPredicate(index, resolver, predicate);
            });
            if (next == damaged.end()) continue;
            // A damage has one source cell, so the last candidate reached decides it. If A lies
            // next to damaged cell P and B, later in the list, next to Q, both are hit from Q.
            source = *next;
            // The selector may name a cell twice; it is still hit once per damage.
            if (std::find(reached.begin(), reached.end(), candidate) == reached.end()) reached.push_back(candidate);
        }
        if (reached.empty()) continue;
        passedOn.emplace_back(std::move(reached), source, self.ID(), damageType).fromAdjacentDamage = true;
    }
    for (const GridDamageData& damage : passedOn) GridRuleUtils::ApplyDamageAtGridIndices(resolver, damage);
}

void GridActionDamageCellsFromAdjacentMatch::Invoke(const GridEntity& self, GridResolver& resolver) const {
    const auto& matches = resolver.CurrentResolutionStage().MatchedEntities();
    std::vector<GridIndex> cells;
    const GridEntity* source = nullptr;
    for (const GridIndex index : self.GridIndices()) {
        // Only the origin of a matched entity is compared, but each cell of self is tried, so a
        // large self may be hit on some cells and not on others.
        const auto next = std::find_if(matches.begin(), matches.end(), [&](const auto& match) {
            return resolver.Layout().IsAdjacentGridIndex(match->entity->Origin(), index) &&
                   GridRuleUtils::IndexMeetsPredicate(match->entity->Origin(), resolver, predicate);
        });
        if (next == matches.end()) continue;
        source = (*next)->Entity();
        cells.push_back(index);
    }
    // Also guards the lines below: source is set whenever a cell is added, so it is null only when
    // cells is empty.
    if (cells.empty()) return;
    GridRuleUtils::ApplyDamageAtGridIndices(
        resolver, GridDamageData(std::move(cells), source->Origin(), source->ID(), damageType));
}

namespace {

// Touching the entity isn't enough: one on cells A and B is found in {A, B, C} but not in {A, C}.
bool ContainsAllOf(const std::vector<GridIndex>& cells, const GridEntity& entity) {
    const auto own = entity.GridIndices();
    return std::all_of(own.begin(), own.end(),
                       [&](GridIndex i) { return std::find(cells.begin(), cells.end(), i) != cells.end(); });
}

// Where the damage reached the entity: along the ray that passes through all of it; none when every ray misses it.
std::optional<GridIndex> FindSourceCell(const GridDamageData& damage, const GridEntity& entity) {
    // Damage without rays has no path to follow, so its own source cell has to do.
    if (damage.orderedIndices.empty()) return damage.sourceGridIndex;
    for (const auto& ray : damage.orderedIndices) {
        if (!ContainsAllOf(ray.indices, entity)) continue;
        // Searches from the ray's end, so for a ray A, B, C, D and an entity on B and C the answer
        // is C. The ray is known to hold the entity's cells, which is why the result is used
        // without a test for rend.
        return *std::find_if(ray.indices.rbegin(), ray.indices.rend(),
                             [&](GridIndex index) { return entity.Covers(index); });
    }
    return std::nullopt;
}

// Looks through all stages of the resolver, so a transformation filed in an earlier one counts
// too.
bool WasTransformed(const GridResolver& resolver, const GridEntity& entity) {
    const auto& stages = resolver.AllResolutionStages();
    return std::any_of(stages.begin(), stages.end(), [&](const auto& stage) {
        const auto& transforms = stage->TransformedEntities();
        return std::any_of(transforms.begin(), transforms.end(),
                           [&](const auto& transform) { return *transform->entity == entity; });
    });
}

}  // namespace

void RecieveUnfilteredDamageBetweenGridIndices::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const auto& damages = stage.UnfilteredGridDamage();
    // Takes the first damage that covers all of self; if its source turns out to be ignored, later
    // ones aren't tried.
    const auto found = std::find_if(damages.begin(), damages.end(),
                                    [&](const auto& d) { return ContainsAllOf(d->damagedIndices, self); });
    if (found == damages.end() || GridRuleUtils::WillEntityBeRemoved(self, stage) || WasTransformed(resolver, self))
        return;
    const GridDamageData& damage = **found;
    const GridEntity* source = stage.GridEntityModel().Get(damage.sourceEntityID);
    if (!source || std::find(IgnoredTemplateIDs.begin(), IgnoredTemplateIDs.end(), source->GridEntityTemplateID()) !=
                       IgnoredTemplateIDs.end())
        return;
    const auto sourceCell = FindSourceCell(damage, self);
    if (!sourceCell) return;

    // Each check that can turn the hit away comes before this call, so a rejected hit costs no
    // health. A result of 1 is filed as an update, 0 or less as a removal.
    const std::int32_t health =
        resolver.RuleContainer().EntityDamageModel().DecrementEntityHealth(stage.GridEntityModel(), self.ID());
    if (health < 1) {
        stage.File<EntityRemovedData>(&self, source->ID(), *sourceCell);
        return;
    }
    stage.File<EntityTransformedData>(
        &self, *sourceCell, GridUtils::BuildEntityDataWithProperties(self, {{GridEntityPropertyType::Health, health}}),
        source->ID(), EntityTransformedData::TransformType::UpdateProperty);
}

}  // namespace Velmora::MatchThree
