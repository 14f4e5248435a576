/*
 * Turns the selector names of rule data into the entities, cells or movements that an action works
 * on. A name is looked up in a table of functions; a request for cells tries the cell table first
 * and then falls back on the entity table, taking the index of each entity found. Selectors read
 * the current step and its model, while the lookups of the player's moves go back to the previous
 * or the first step. An optional filter then thins out what was selected, and in the random
 * selector it does so before the draw. Results come back through a parameter that the public
 * TryGet functions reset first, and several selectors rely on finding it empty.
 */
#include "board/rules/selectors.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include <fmt/format.h>

#include "board/rules/damage.h"
#include "board/rules/rule_runner.h"
#include "board/rules/spreading.h"
#include "board/rules/swaps.h"
#include "board/solvers/objective_resolver.h"
#include "core/utils/log_utils.h"
#include "core/utils/parse_enum.h"

namespace Velmora::Grid::GridRuleUtils {

namespace {

using enum GridEntityRuleID;
using Property = GridEntityPropertyType;

// The presence of this parameter is what counts: FindRandomObjective compares the lookup with null
// and doesn't read the value.
constexpr const char* k_multiDamageParam = "ApplyMultiDamage";

// What a selector works with.
struct Context {
    // These are references, so a Context may not outlive the call it was made for. The resolver is
    // not const, which lets a selector that receives a const Context still draw random numbers
    // from the step.
    GridResolver& resolver;
    const Selection& selection;
    const GridEntity& self;

    const GridRuleContainer& Container() const { return resolver.RuleContainer(); }
    const GridResolutionStage& Stage() const { return resolver.CurrentResolutionStage(); }
    const GridEntityModel& Model() const { return resolver.CurrentModel(); }
    // Null stands for both cases, a selection without parameters and parameters without this name,
    // so selectors need a single check.
    const std::string* Param(const char* name) const {
        return selection.params ? selection.params->Find(name) : nullptr;
    }
    // The first member when the parameter is missing or names none.
    template <class E>
    E EnumParam(const char* name) const {
        // A name that can't be parsed is treated like a missing one, without an error. For
        // GridEntityRuleID the value is then ApplyMultiDamage, the member with number 0.
        const std::string* text = Param(name);
        return text ? ParseEnum<E>(*text).value_or(E{}) : E{};
    }
};

template <class Range>
bool Contains(const Range& range, GridIndex index) {
    return std::find(std::begin(range), std::end(range), index) != std::end(range);
}

bool ContainsText(const std::vector<std::string>& values, SharedText text) {
    return std::find(values.begin(), values.end(), text.ToString()) != values.end();
}

// Whether anyone at the origin of the candidate fits.
template <class Test>
bool IsAnyoneThere(const GridResolver& resolver, const GridEntityWithIndex& candidate, Test test) {
    // The candidate itself is not left out of the test, so it can be excluded on account of its
    // own template or rule. Just the origin is looked at, even when the candidate was found at
    // another of its cells.
    const CellEntities& entities = resolver.CurrentModel().EntitiesAt(candidate.Entity->Origin());
    return std::any_of(entities.begin(), entities.end(), [&](const GridEntity* entity) { return test(*entity); });
}

// With mustExist an unknown name is an error in the data. Without it the name merely doesn't fit,
// which is needed where rule names and template IDs share one list: a template ID there usually
// doesn't parse as a rule.
bool HasNamedRule(const GridResolver& resolver, const GridEntity& entity, const std::string& ruleName, bool mustExist) {
    const auto rule = ParseEnum<GridEntityRuleID>(ruleName);
    if (!rule && mustExist) throw engine::DataError(fmt::format("filter: there is no rule \"{}\"", ruleName));
    return rule && resolver.RuleContainer().GridEntityHasRule(entity, *rule);
}

// The pattern is laid around self's origin, not around the candidate. The first value names the
// pattern; further values are not read.
bool IsInAreaPattern(const GridResolver& resolver, const GridEntity& self, const GridEntityWithIndex& candidate,
                     const FilterData& filter) {
    if (filter.values.empty())
        throw engine::DataError("filter ExcludeInAreaPatternOf: \"values\" is empty, expected an area pattern");
    const AreaPattern* pattern = resolver.RuleContainer().AreaPatternData().Find(filter.values.front());
    // An unknown pattern excludes nobody, whereas an empty list of values throws.
    if (!pattern) return false;
    const auto area = GetGridIndicesForAreaPatternAtGridIndex(*pattern, self.Origin(), resolver.Layout(), nullptr);
    // An entity with several cells is judged by the cell it was selected at, so the same entity
    // can be inside the pattern at one index and outside it at another.
    return Contains(area->damagedIndices, candidate.Entity->MultiCell() ? candidate.Index : candidate.Entity->Origin());
}

// One fitting value out of the list is enough. The Exclude types turn the answer round, so there
// one fitting value drops the candidate, while for MatchTemplateID it keeps it.
bool PassesFilter(const GridResolver& resolver, const GridEntity& self, const GridEntityWithIndex& candidate,
                  const FilterData& filter) {
    const auto hasTemplate = [&](const GridEntity& entity) {
        return ContainsText(filter.values, entity.GridEntityTemplateID());
    };
    const auto hasRule = [&](const GridEntity& entity, bool mustExist) {
        return std::any_of(filter.values.begin(), filter.values.end(),
                           [&](const std::string& name) { return HasNamedRule(resolver, entity, name, mustExist); });
    };
    switch (filter.type) {
        case FilterType::ExcludeWhenInSameIndicesOf: return !IsAnyoneThere(resolver, candidate, hasTemplate);
        case FilterType::ExcludeWhenInSameIndicesOfRule:
            return !IsAnyoneThere(resolver, candidate, [&](const GridEntity& entity) { return hasRule(entity, true); });
        case FilterType::ExcludeWhenInSameIndicesOfRuleOrTemplateID:
            return !IsAnyoneThere(resolver, candidate, [&](const GridEntity& entity) {
                return hasTemplate(entity) || hasRule(entity, false);
            });
        case FilterType::ExcludeInAreaPatternOf: return !IsInAreaPattern(resolver, self, candidate, filter);
        case FilterType::MatchTemplateID: return hasTemplate(*candidate.Entity);
    }
    // Reached when the number in the data is none of the cases above. The switch has no default,
    // so a compiler can warn when a new FilterType is not handled.
    throw engine::DataError(fmt::format("filter: there is no type {}", static_cast<int>(filter.type)));
}

// Takes the list by value so that callers can move theirs in, and keeps the order of what remains.
// Without a filter the list comes back as it was.
EntitiesWithIndices Filtered(const Context& context, EntitiesWithIndices candidates) {
    if (const FilterData* filter = context.selection.filter) {
        std::erase_if(candidates, [&](const auto& candidate) {
            return !PassesFilter(context.resolver, context.self, candidate, *filter);
        });
    }
    return candidates;
}

// The entities that fit, at their origins.
template <class Test>
EntitiesWithIndices SelectEntities(const Context& context, Test test) {
    // An entity with several cells appears once, not once per cell, and the list follows the order
    // of the model.
    EntitiesWithIndices selected;
    for (const GridEntity* entity : context.Model().GridEntities()) {
        if (test(*entity)) selected.emplace_back(entity, entity->Origin());
    }
    return selected;
}

// The filter can leave nothing of self, and the answer is still true: true means that the selector
// could do its work, not that it found something.
bool Self(const Context& context, EntitiesWithIndices& result) {
    result = Filtered(context, {{&context.self, context.self.Origin()}});
    return true;
}

bool All(const Context& context, EntitiesWithIndices& result) {
    result = Filtered(context, SelectEntities(context, [](const GridEntity&) { return true; }));
    return true;
}

bool AllButSelf(const Context& context, EntitiesWithIndices& result) {
    result =
        Filtered(context, SelectEntities(context, [&](const GridEntity& entity) { return entity != context.self; }));
    return true;
}

// Self has its own template, so it is among the results as long as it stands in the model; a
// filter is the way to narrow that down.
bool AllMatchingTemplateID(const Context& context, EntitiesWithIndices& result) {
    result = Filtered(context, SelectEntities(context, [&](const GridEntity& entity) {
                          return entity.GridEntityTemplateID() == context.self.GridEntityTemplateID();
                      }));
    return true;
}

bool AllMatchingParamTemplateID(const Context& context, EntitiesWithIndices& result) {
    const std::string* templateID = context.Param(k_templateStringParam);
    // Without the parameter there is nothing to compare with, so this counts as a failure rather
    // than as an empty selection.
    if (!templateID) return false;
    result = Filtered(context, SelectEntities(context, [id = SharedText(*templateID)](const GridEntity& entity) {
                          return entity.GridEntityTemplateID() == id;
                      }));
    return true;
}

// Each at the first of self's cells where it stands.
bool Intersecting(const Context& context, EntitiesWithIndices& result) {
    EntitiesWithIndices found;
    for (const GridIndex index : context.self.GridIndices()) {
        for (const GridEntity* entity : context.Model().EntitiesAt(index)) {
            // An entity that shares two cells with self is met twice. The first meeting decides
            // its index: when self covers A and then B, and another covers both, it is listed at A
            // and skipped at B.
            const bool isKnown =
                std::any_of(found.begin(), found.end(), [&](const auto& other) { return *other.Entity == *entity; });
            if (*entity != context.self && !isKnown) found.emplace_back(entity, index);
        }
    }
    result = Filtered(context, std::move(found));
    return true;
}

bool IntersectsRule(const Context& context, EntitiesWithIndices& result) {
    // When the parameter is missing or misspelt, the search is for ApplyMultiDamage, the first
    // member, and not for all rules.
    const auto rule = context.EnumParam<GridEntityRuleID>(k_ruleStringParam);
    EntitiesWithIndices found;
    for (const GridEntity* entity : FindIntersectingEntities(context.self, context.Model())) {
        // The index is the entity's origin, unlike in Intersecting. For an entity with several
        // cells that origin may lie outside the cells of self.
        if (context.Container().GridEntityHasRule(*entity, rule)) found.emplace_back(entity, entity->Origin());
    }
    result = Filtered(context, std::move(found));
    return true;
}

using FindTargets = void (*)(const GridRuleContainer&, const GridEntityModel&, SharedText, EntitiesWithIndices&);

// The colour that self was swapped with, or else the colour with the most targets.
template <FindTargets k_findTargets>
bool MostTargetsOfColour(const Context& context, EntitiesWithIndices& result) {
    // Filters before anything is counted, so the colour with the most targets is the one with the
    // most that pass the filter.
    const auto targetsOf = [&](SharedText category) {
        EntitiesWithIndices targets;
        k_findTargets(context.Container(), context.Model(), category, targets);
        return Filtered(context, std::move(targets));
    };
    // A swap settles the colour even when it has no targets; the result is then empty and no other
    // colour is tried.
    if (const auto swappedWith = FindSwappedWithMatchCategory(context.resolver, context.self)) {
        result = targetsOf(*swappedWith);
        return true;
    }
    for (const SharedText category : GetDistinctMatchCategories(context.resolver)) {
        EntitiesWithIndices targets = targetsOf(category);
        // The comparison is strict, so on a tie the colour met first stays: with 4, 6 and 6
        // targets the second one wins. The first comparison is against the size of the caller's
        // list, which therefore has to be empty at the start.
        if (targets.size() > result.size()) result = std::move(targets);
    }
    return true;
}

bool MatchCategoryAndMostNumerous(const Context& context, EntitiesWithIndices& result) {
    // The ranking is made without regard to the filter, which is applied at the end to the targets
    // of both colours together. MostTargetsOfColour does it the other way round.
    const std::vector<SharedText> ranked = GetOrderedMatchCategoriesByFrequency(context.resolver);
    std::optional<SharedText> primary = FindSwappedWithMatchCategory(context.resolver, context.self);
    if (!primary && !ranked.empty()) primary = ranked.front();
    // A board without any colour is not a failure; the selection is just empty.
    if (!primary) return true;
    EntitiesWithIndices found;
    FindAllTargetableEntitiesByMatchCategory(context.Container(), context.Model(), *primary, found);
    // The second colour is the highest ranked one that differs from the first. With a ranking of
    // red, blue, green, a swap with blue gives blue and red; without a swap it is red and blue.
    const auto secondary =
        std::find_if(ranked.begin(), ranked.end(), [&](SharedText category) { return category != *primary; });
    if (secondary != ranked.end())
        FindAllTargetableEntitiesByMatchCategory(context.Container(), context.Model(), *secondary, found);
    result = Filtered(context, std::move(found));
    return true;
}

// Whether the candidate goes before the best so far: whoever has a group goes first, then the lower number; the same
// within a group, where equal places go to the later one.
bool GoesBefore(const GridEntityModel& model, const GridEntity& candidate, const GridEntity& best) {
    const auto group = [&](const GridEntity& entity) {
        return model.TryGetProperty<std::int32_t>(Property::GroupID, entity.ID());
    };
    const auto order = [&](const GridEntity& entity) {
        return model.TryGetProperty<std::int32_t>(Property::GroupOrder, entity.ID());
    };
    if (group(candidate).has_value() != group(best).has_value()) return group(candidate).has_value();
    // At this point both have a group or neither has. Two missing groups compare as equal and go
    // on to the order, so the values are read here only when both exist.
    if (group(candidate) != group(best)) return *group(candidate) < *group(best);
    if (order(candidate).has_value() != order(best).has_value()) return order(candidate).has_value();
    // With orders 3 and 3 the candidate replaces the best so far. When neither has an order the
    // answer is false, and the earlier entity stays.
    return order(best).has_value() && *order(best) >= *order(candidate);
}

bool LowestGroupIDAndOrder(const Context& context, EntitiesWithIndices& result) {
    const std::string* templateID = context.Param(k_templateStringParam);
    const std::string* sourceTemplateID = context.Param(k_sourceTemplateStringParam);
    if (!templateID || !sourceTemplateID) return false;

    const GridEntityModel& model = context.Model();
    // Looks for a hit in this step by any entity of the source template, not just by self. Several
    // sources acting in one step thus spread over different targets. A hit whose source is no
    // longer found in the model doesn't count.
    const auto wasHitBySource = [&](const GridEntity& entity) {
        const auto& damages = context.Stage().DamagedEntities();
        return std::any_of(damages.begin(), damages.end(), [&](const auto& damage) {
            const GridEntity* source = model.Get(damage->sourceEntityID);
            return *damage->entity == entity && source && source->GridEntityTemplateID() == *sourceTemplateID;
        });
    };
    const GridEntity* best = nullptr;
    for (const GridEntity* entity : model.GridEntities()) {
        if (entity->GridEntityTemplateID() != *templateID) continue;
        // What is used up or already hit by such a source is passed over, so the choice falls on
        // the next in line.
        if (model.GetProperty<std::int32_t>(Property::Health, entity->ID()) <= 0 || wasHitBySource(*entity)) continue;
        if (!best || GoesBefore(model, *entity, *best)) best = entity;
    }
    // No target is a failure here. If the filter rejects the best one, however, the result is
    // empty with true, and the second best is not tried.
    if (!best) return false;
    result = Filtered(context, {{best, best->Origin()}});
    return true;
}

// Locks open only to their keys, and walls stand between cells.
bool CanBeAimedAt(const Context& context, const GridEntity& entity) {
    return !context.Container().GridEntityHasRule(entity, MayLockProgressObjective) &&
           EntityDoesNotExistInBetweenIndices(context.Container(), entity);
}

// Each target is tested at the cell it was proposed for, since whether something can be damaged is
// asked per cell. The filter comes last, so an empty answer may also mean that the filter took
// everything.
EntitiesWithIndices KeepDamageableTargets(const Context& context, const EntitiesWithIndices& targets,
                                          bool multiDamage) {
    EntitiesWithIndices valid;
    for (const GridEntityWithIndex& target : targets) {
        if (NotRemovedOrCageDamaged(context.resolver, *target.Entity, multiDamage) &&
            CanBeDamaged(context.resolver, *target.Entity, target.Index, multiDamage) &&
            CanBeAimedAt(context, *target.Entity)) {
            valid.push_back(target);
        }
    }
    return Filtered(context, std::move(valid));
}

// Anything else that can be hit; what can be hit at its origin counts twice.
EntitiesWithIndices AnyOtherTargets(const Context& context, const EntitiesWithIndices& known, bool multiDamage) {
    // What the goals had already proposed is left out, because the caller gets here after those
    // entities have been turned down.
    GridEntityList damageable = context.Container().GetEntitiesWithRule(Damageable, context.Model());
    std::erase_if(damageable, [&](const GridEntity* entity) {
        return !CanBeAimedAt(context, *entity) ||
               std::any_of(known.begin(), known.end(), [&](const auto& other) { return *other.Entity == *entity; });
    });
    EntitiesWithIndices targets;
    const auto addIfHittable = [&](const GridEntity* entity, GridIndex index) {
        if (CanBeDamaged(context.resolver, *entity, index, multiDamage)) targets.emplace_back(entity, index);
    };
    // The two passes give weights for the draw. If all cells can be hit, a one-cell entity is
    // entered 1 + 1 = 2 times and a two-cell entity 1 + 2 = 3 times, so between these two the
    // larger is drawn in 3 of 5 cases.
    for (const GridEntity* entity : damageable) addIfHittable(entity, entity->Origin());
    for (const GridEntity* entity : damageable) {
        for (const GridIndex index : entity->GridIndices()) addIfHittable(entity, index);
    }
    return Filtered(context, std::move(targets));
}

// Works through three lists in falling order of preference: what the goals need, what helps them
// indirectly, and anything else that can be hit. A later list is built only when the one before
// has nothing left after the checks, so a lesser target never competes with a better one.
bool FindRandomObjective(const Context& context, EntitiesWithIndices& result) {
    const bool multiDamage = context.Param(k_multiDamageParam) != nullptr;
    GridRuleContainer& container = context.resolver.RuleContainer();
    GridResolutionStage& stage = context.resolver.CurrentResolutionStage();
    const EntitiesWithIndices primary = ObjectiveResolver::FindEntitiesToDamageForObjectives(
        container, stage.ObjectiveModel(), stage, context.resolver.Layout(), &context.self);
    EntitiesWithIndices targets = KeepDamageableTargets(context, primary, multiDamage);
    if (targets.empty()) {
        const EntitiesWithIndices secondary = ObjectiveResolver::FindSecondaryEntitiesToDamageForObjectives(
            container, stage.ObjectiveModel(), stage, context.resolver.Layout(), &context.self);
        targets = KeepDamageableTargets(context, secondary, multiDamage);
    }
    if (targets.empty()) targets = AnyOtherTargets(context, primary, multiDamage);
    if (targets.empty()) return false;
    // The list can't be empty here, and the number drawn is used as an index into it. One draw is
    // made even for a single target, so the count of draws doesn't depend on the length of the
    // list.
    const int drawn = stage.Random().Next(static_cast<std::int32_t>(targets.size()));
    // All three lists have been filtered already; filtering after the draw instead could lose the
    // one target although others would have fitted.
    result = {targets[static_cast<std::size_t>(drawn)]};
    return true;
}

// Finds the cell in which self stopped a blast coming in the direction named by the parameter.
// When no ray fits, the selection is empty and the answer is still true.
bool SelfBlockedDirectionalDamage(const Context& context, EntitiesWithIndices& result) {
    const auto direction = context.EnumParam<Direction>(k_directionStringParam);
    for (const auto& damage : context.Stage().FilteredGridDamage()) {
        for (const auto& ray : damage->orderedIndices) {
            // The ray has to have the right direction, to have been stopped, and to have been
            // stopped in a cell of self. The first such ray ends the search, so several blasts
            // give one entry.
            if (ray.direction != direction || !ray.wasBlocked || !context.self.Covers(ray.blocker)) continue;
            // Uses the cell where the ray ended instead of the origin, which matters when self has
            // several cells.
            result = Filtered(context, {{&context.self, ray.blocker}});
            return true;
        }
    }
    return true;
}

using EntitySelector = bool (*)(const Context&, EntitiesWithIndices&);
// The keys are the spellings used in the data and must match exactly. They view string literals,
// which live as long as the program, so the table is built once and a lookup needs no copy of the
// name.
EntitySelector FindEntitySelector(std::string_view name) {
    static const std::unordered_map<std::string_view, EntitySelector> k_selectors{
        {"Self", &Self},
        {"All", &All},
        {"AllButSelf", &AllButSelf},
        {"AllMatchingTemplateID", &AllMatchingTemplateID},
        {"AllMatchingParamTemplateID", &AllMatchingParamTemplateID},
        {"Intersecting", &Intersecting},
        {"IntersectsRule", &IntersectsRule},
        {"MatchCategory", &MostTargetsOfColour<&FindAllTargetableEntitiesByMatchCategory>},
        {"MatchCategoryOnlyWCages", &MostTargetsOfColour<&FindAllTargetableEntitiesByMatchCategoryWCages>},
        {"MatchCategoryAndMostNumerous", &MatchCategoryAndMostNumerous},
        {"LowestGroupIDAndOrderWithHealthMatchingParamTemplateID", &LowestGroupIDAndOrder},
        {"FindRandomObjective", &FindRandomObjective},
        {"SelfBlockedDirectionalDamage", &SelfBlockedDirectionalDamage},
    };
    const auto found = k_selectors.find(name);
    // Null tells the caller that the name is unknown; reporting it is left to the public function.
    return found == k_selectors.end() ? nullptr : found->second;
}

// Every cell that an entity covers, in the order in which the entities stand.
std::vector<GridIndex> AllCoveredCells(const GridEntityModel& model) {
    // The set only answers whether a cell is known. The list is kept beside it because a set of
    // this kind has no dependable order, and the cells have to come out in the order of the model.
    std::vector<GridIndex> cells;
    std::unordered_set<GridIndex> known;
    for (const GridEntity* entity : model.GridEntities()) {
        for (const GridIndex index : entity->GridIndices()) {
            if (known.insert(index).second) cells.push_back(index);
        }
    }
    return cells;
}

using CellSelector = std::vector<GridIndex> (*)(const GridResolver&, const GridEntity& self);
// Self, All and AllButSelf exist in both tables with different meanings: here they give all the
// cells covered, there one entry per entity at its origin. A self of four cells thus gives four
// cells here, but one entity there.
CellSelector FindCellSelector(std::string_view name) {
    static const std::unordered_map<std::string_view, CellSelector> k_selectors{
        {"Self",
         [](const GridResolver&, const GridEntity& self) {
             const auto cells = self.GridIndices();
             return std::vector<GridIndex>(cells.begin(), cells.end());
         }},
        {"All",
         [](const GridResolver& resolver, const GridEntity&) { return AllCoveredCells(resolver.CurrentModel()); }},
        {"AllButSelf",
         [](const GridResolver& resolver, const GridEntity& self) {
             auto cells = AllCoveredCells(resolver.CurrentModel());
             // Drops the cells of self even where others stand in them too, so it can return fewer
             // cells than the others cover.
             std::erase_if(cells, [&](GridIndex index) { return self.Covers(index); });
             return cells;
         }},
        {"FindDamagedCellsIntersectingWithSelf", &FindDamagedCellsIntersectingWithSelf},
        {"FindRemovedEntitiesIntersectingWithSelf", &FindRemovedEntitiesIntersectingWithSelf},
        {"FindAdjacentMatchedCells", &FindAdjacentMatchedCells},
        {"FindAdjacentDamagedCells", &FindAdjacentDamagedCells},
        {"IntersectingAdjacentToDamage", &IntersectingAdjacentToDamage},
        {"IntersectingAdjacentToMatch", &IntersectingAdjacentToMatch},
        {"FindDamagedCellsToSpread", &FindDamagedGridIndicesToSpread},
        {"FindReplacedEntitiesToSpread",
         [](const GridResolver& resolver, const GridEntity& self) {
             return FindReplacedEntitiesToSpread(resolver.CurrentResolutionStage(), self);
         }},
    };
    const auto found = k_selectors.find(name);
    return found == k_selectors.end() ? nullptr : found->second;
}

}  // namespace

// False means an unknown name, a missing parameter or, for some selectors, no target. Callers
// still have to expect an empty list with true.
bool TryGetGridEntityListFromSelector(GridResolver& resolver, const Selection& selection, const GridEntity& self,
                                      EntitiesWithIndices& result) {
    // Has to come before the selector runs: some return without touching the list, and
    // MostTargetsOfColour compares with its size.
    result.clear();
    const EntitySelector selector = FindEntitySelector(selection.selector);
    if (selector) return selector({resolver, selection, self}, result);
    LogUtils::ErrorLog(fmt::format("Unexpected selector ID {}", selection.selector));
    return false;
}

// The cell table goes first, so a name found in both tables is answered with cells. Names that
// only the entity table knows give one index per entity found.
bool TryGetGridIndexListFromSelector(GridResolver& resolver, const Selection& selection, const GridEntity& self,
                                     std::vector<GridIndex>& result) {
    result.clear();
    if (const CellSelector selector = FindCellSelector(selection.selector)) {
        result = selector(resolver, self);
        if (const FilterData* filter = selection.filter) {
            std::erase_if(result, [&](GridIndex index) {
                const CellEntities& entities = resolver.CurrentModel().EntitiesAt(index);
                // A cell stays when at least one entity in it passes. In a cell with two entities,
                // one fitting template is enough for MatchTemplateID. A cell without entities is
                // dropped by any filter, since nobody there can pass.
                return std::none_of(entities.begin(), entities.end(), [&](const GridEntity* entity) {
                    return PassesFilter(resolver, self, {entity, index}, *filter);
                });
            });
        }
        return true;
    }
    EntitiesWithIndices entities;
    if (!TryGetGridEntityListFromSelector(resolver, selection, self, entities)) return false;
    // The filter has already been applied to the entities. Cells are not made unique here: two
    // entities selected at the same index give that index twice.
    for (const GridEntityWithIndex& entity : entities) result.push_back(entity.Index);
    return true;
}

// Finds what the player's move has taken off self, so that self can grow after it. Unlike most
// entity selectors, it answers false when nothing is found.
bool TryGetMovementDataFromSelector(const GridResolver& resolver, std::string_view selector, const GridEntity& self,
                                    std::vector<std::shared_ptr<EntityMovementData>>& result) {
    result.clear();
    if (selector != "FindPlayerMovedEntitiesToSpread") {
        LogUtils::ErrorLog(fmt::format("Unexpected selector ID {}", selector));
        return false;
    }
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    // The first step has none before it, so nothing can have moved yet.
    if (!previous) return false;
    for (const auto& movement : previous->MovedEntities()) {
        // The record holds the entity where it stood before the move, so this asks whether it
        // started on self.
        if (!WasMovedByPlayerOrCombined(*movement) || !movement->entity->IntersectsOther(self)) continue;
        const auto cells = movement->entity->GridIndices();
        // Adding the offset gives the cells after the move, and one of them on self is enough to
        // rule the movement out. With self on columns 2 and 3, a move from 3 to 4 is kept and one
        // from 2 to 3 is not.
        const bool staysOnSelf =
            std::any_of(cells.begin(), cells.end(), [&](GridIndex i) { return self.Covers(i + movement->offset); });
        if (!staysOnSelf) result.push_back(movement);
    }
    return !result.empty();
}

// Knows one name; any other gives false without a log entry, and the result is then reset, not
// left as it was.
bool TryGetSourceIndex(std::string_view selector, const GridResolver& resolver, const GridEntity& self,
                       GridEntityWithIndex& result) {
    result = {};
    if (selector != "RemovedEntity") return false;
    for (const auto& removal : resolver.CurrentResolutionStage().RemovedEntities()) {
        if (*removal->entity != self) continue;
        // The index is the one noted with the removal, which need not be self's origin.
        result = {removal->Entity(), removal->sourceIndex};
        return true;
    }
    return false;
}

// Reads the first step, not the previous one, so the player's move can still be found after any
// number of further steps.
bool TryGetPlayerInputMovementData(const GridResolver& resolver,
                                   std::vector<std::shared_ptr<EntityMovementData>>& movementData) {
    movementData.clear();
    if (!resolver.SuccessfulPlayerAction()) return false;
    for (const auto& movement : resolver.FirstResolutionStage().MovedEntities()) {
        if (WasMovedByPlayerOrCombined(*movement)) movementData.push_back(movement);
    }
    return !movementData.empty();
}

bool WasMovedByPlayerOrCombined(const EntityMovementData& movement) {
    using enum EntityMovementCause;
    // A cause that is not listed here counts as movement of the board's own, so a new kind of
    // player input has to be added.
    return movement.cause == CombineEntity || movement.cause == DisplacedByInput || movement.cause == PlayerInput;
}

// Adds to the list without clearing it; MatchCategoryAndMostNumerous depends on that when it
// collects two colours into one list.
void FindAllTargetableEntitiesByMatchCategory(const GridRuleContainer& ruleContainer,
                                              const GridEntityModel& entityModel, SharedText matchCategory,
                                              EntitiesWithIndices& result) {
    // An empty category means no colour, so entities that hold an empty text are not gathered as
    // if they shared one.
    if (matchCategory.empty()) return;
    for (const GridEntity* entity : GetAllEntitiesWithProperty(
             entityModel, entityModel.PropertyModel().GetTracker<SharedText>(Property::MatchCategory), matchCategory)) {
        if (ruleContainer.GridEntityHasRule(*entity, Targetable)) result.emplace_back(entity, entity->Origin());
    }
}

void FindAllTargetableEntitiesByMatchCategoryWCages(const GridRuleContainer& ruleContainer,
                                                    const GridEntityModel& entityModel, SharedText matchCategory,
                                                    EntitiesWithIndices& result) {
    // The targets go into a list of their own first, because the caller's list may already hold
    // entries that must not be tested or dropped.
    EntitiesWithIndices targets;
    FindAllTargetableEntitiesByMatchCategory(ruleContainer, entityModel, matchCategory, targets);
    for (const GridEntityWithIndex& target : targets) {
        // The cage is looked for at the target's origin, the index that the search above has given
        // it.
        if (ruleContainer.GetGridEntityAtIndexWithRule(entityModel, target.Index, Cage)) result.push_back(target);
    }
}

// Lists each entity once, however many cells it shares with self, in the order in which they are
// first met.
GridEntityList FindIntersectingEntities(const GridEntity& self, const GridEntityModel& entityModel) {
    GridEntityList found;
    for (const GridIndex index : self.GridIndices()) {
        for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
            if (*entity != self && std::find(found.begin(), found.end(), entity) == found.end())
                found.push_back(entity);
        }
    }
    return found;
}

const GridEntity* GetFirstGridEntityAtIndexWithRule(const GridEntityModel& entityModel,
                                                    const IGridRuleContainer& ruleContainer, GridIndex index,
                                                    GridEntityRuleID ruleID, bool excludingEntitiesBetweenIndices) {
    for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
        if (!ruleContainer.GridEntityHasRule(*entity, ruleID)) continue;
        // A wall that carries the rule doesn't end the search when walls are excluded; a later
        // entity in the same cell can still be returned.
        if (!excludingEntitiesBetweenIndices || EntityDoesNotExistInBetweenIndices(ruleContainer, *entity))
            return entity;
    }
    return nullptr;
}

bool EntityWithTemplateIDExistsAtGridIndex(const GridResolver& resolver, SharedText templateID, GridIndex index) {
    const CellEntities& entities = resolver.CurrentModel().EntitiesAt(index);
    return std::any_of(entities.begin(), entities.end(),
                       [templateID](const GridEntity* entity) { return entity->GridEntityTemplateID() == templateID; });
}

// No predicate lets every cell through, while an unknown one is logged and lets none through.
bool IndexMeetsPredicate(GridIndex index, const GridResolver& resolver, const std::optional<std::string>& predicate) {
    if (!predicate) return true;
    if (*predicate == "NotCaged") {
        return !resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), index, Cage);
    }
    LogUtils::ErrorLog(fmt::format("Unexpected predicate {}", *predicate));
    return false;
}

}  // namespace Velmora::Grid::GridRuleUtils
