/*
 * Answers whether a rule of a grid entity applies right now, by searching what the resolver has
 * recorded about damage, matches, moves, removals and spreads. FindRulePredicate turns the
 * predicate type read from the rule data into a function, and the rule library keeps that function
 * in the rule. The tests share one signature, so one that needs no parameters leaves them unnamed.
 * Most look at the current stage, while the movement tests look at the previous one and the
 * template tests go through the stages of the whole resolution. The last namespace holds checks
 * called by name instead of through a rule.
 */
#include "board/rules/grid_action_predicates.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/damage.h"
#include "board/rules/grid_rule_container.h"
#include "board/rules/objective_lookups.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"
#include "board/rules/spreading.h"
#include "board/rules/swaps.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

namespace {

using enum GridEntityRuleID;

constexpr const char* k_templateID = "templateID";

// An empty range gives false, so the tests below need no special case for a stage without records.
// The range is bound by const reference, which keeps a temporary list alive until the search is
// over.
template <class Range, class Predicate>
bool Any(const Range& range, Predicate predicate) {
    return std::any_of(std::begin(range), std::end(range), predicate);
}
template <class Range>
bool Contains(const Range& range, GridIndex index) {
    return std::find(std::begin(range), std::end(range), index) != std::end(range);
}

const GridResolutionStage& Stage(const GridResolver& resolver) { return resolver.CurrentResolutionStage(); }

// Whether a damaged cell that passes the test lies next to one of self's.
template <class Test>
bool IsNextToDamage(const GridEntity& self, const GridResolver& resolver, Test counts) {
    // Both conditions must hold for the same damaged cell. If cell A is adjacent but fails the
    // test, and cell B passes it but isn't adjacent, the answer is no. Adjacency comes first, so
    // the test passed in runs only for cells beside self.
    return Any(Stage(resolver).FilteredGridDamage(), [&](const auto& damage) {
        return Any(damage->damagedIndices, [&](GridIndex damaged) {
            return Any(self.GridIndices(),
                       [&](GridIndex own) { return resolver.Layout().IsAdjacentGridIndex(damaged, own); }) &&
                   counts(damaged);
        });
    });
}

bool AdjacentToDamage(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    return IsNextToDamage(self, resolver, [](GridIndex) { return true; });
}

bool AdjacentToDamageAndHealthWillReachZero(const GridEntity& self, GridResolver& resolver,
                                            const PredicateParams* params) {
    // Health must be exactly 1: at 2 the answer is no, however many damaged cells lie next to
    // self. The property is compared first, which spares the search through the damage for other
    // entities.
    return resolver.CurrentModel().TryGetProperty<std::int32_t>(GridEntityPropertyType::Health, self.ID()) == 1 &&
           AdjacentToDamage(self, resolver, params);
}

bool AdjacentToMatch(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    // The block is looked up for each matched entity at its own origin, not at self. A blocked
    // match therefore doesn't silence another, unblocked one on the other side of self.
    return Any(Stage(resolver).MatchedEntities(), [&](const auto& match) {
        return GridRuleUtils::IsAdjacent(*match->entity, self, resolver.Layout()) &&
               !MatchThree::GridActionPredicates::IsAdjacentRuleBlocked(*match->entity, resolver);
    });
}

bool AdjacentToNonCagedDamage(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    return IsNextToDamage(self, resolver, [&](GridIndex damaged) {
        // The cage is looked for on the damaged cell, not on self's cells. Damage to a caged
        // neighbour doesn't count, but one uncaged damaged cell beside self is enough.
        return !resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), damaged, Cage);
    });
}

bool Always(const GridEntity&, GridResolver&, const PredicateParams*) { return true; }

bool AnyEntityMovementFromPlayerInput(const GridEntity&, GridResolver& resolver, const PredicateParams*) {
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    // There may be no previous stage, and then nothing has moved yet as far as this test is
    // concerned.
    return previous && Any(previous->MovedEntities(),
                           [](const auto& move) { return GridRuleUtils::WasMovedByPlayerOrCombined(*move); });
}

// The result points into the parameters and must not outlive them. Missing parameters and a
// missing key both give null after a warning, and the callers turn that into a plain no. The
// predicate's name serves only the log text.
const std::string* TemplateParameter(const PredicateParams* params, const char* predicate) {
    if (const std::string* found = params ? params->Find(k_templateID) : nullptr) return found;
    LogUtils::WarningLog(fmt::format("Unable to locate {} data for {} or missing parameters", k_templateID, predicate));
    return nullptr;
}

bool AnyRemovedEntitiesOfType(const GridEntity&, GridResolver& resolver, const PredicateParams* params) {
    const std::string* templateID = TemplateParameter(params, "AnyRemoveEntitiesOfType");
    // Removals from earlier stages count too, so once one has been recorded the answer stays yes
    // for as long as that stage is in the list.
    return templateID && Any(resolver.AllResolutionStages(), [&](const auto& stage) {
               return Any(stage->RemovedEntities(),
                          [&](const auto& removal) { return removal->entity->GridEntityTemplateID() == *templateID; });
           });
}

bool AnySpawnedEntitiesFromType(const GridEntity&, GridResolver& resolver, const PredicateParams* params) {
    const std::string* templateID = TemplateParameter(params, "AnySpreadEntities");
    return templateID && Any(resolver.AllResolutionStages(), [&](const auto& stage) {
               return Any(stage->SpawnedEntities(), [&](const auto& spawn) {
                   // What is compared is the template of the spawner, not of the entity it
                   // spawned. A spawn can come without a spawner, so the pointer is tested before
                   // it is followed.
                   return spawn->spawner && spawn->spawner->GridEntityTemplateID() == *templateID;
               });
           });
}

bool CompletelyIntersectsMatch(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    // The cells are held in a local so that begin and end belong to the same list.
    const auto cells = self.GridIndices();
    return std::all_of(cells.begin(), cells.end(), [&](GridIndex own) {
        // Each cell of self needs a matched entity whose origin is exactly there, though different
        // cells may be served by different matches. For self on cells 3 and 4, origins at 3 and 4
        // pass. A single matched entity with its origin at 3 fails, even if it also spreads over
        // 4.
        return Any(Stage(resolver).MatchedEntities(),
                   [&](const auto& match) { return match->entity->Origin() == own; });
    });
}

bool DoesNotIntersectCoveringTiles(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    return !Any(resolver.RuleContainer().GetEntitiesWithRule(Covering, resolver.CurrentModel()),
                [&](const GridEntity* cover) {
                    // A cover that is due to be removed in this stage no longer counts as
                    // covering, so self can be reached in the same step in which its last cover
                    // goes.
                    return cover->IntersectsOther(self) && !GridRuleUtils::WillEntityBeRemoved(*cover, Stage(resolver));
                });
}

bool HasZeroORLessHealth(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    // Health comes from the damage model here, not straight from the Health property. A result of
    // 1 gives no; 0 and anything below give yes.
    return resolver.RuleContainer().EntityDamageModel().GetEntityHealth(resolver.CurrentModel(), self.ID()) < 1;
}

bool IfNotRemoved(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    return !GridRuleUtils::WillEntityBeRemoved(self, Stage(resolver));
}

bool IntersectsDamagedCells(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    const auto area = GridRuleUtils::FindAreaOfSpreadingEntity(Stage(resolver), self);
    return Any(Stage(resolver).FilteredGridDamage(), [&](const auto& damage) {
        // The cell the damage came from counts as well as the cells it hit, so a source inside the
        // area is enough even when all its damaged cells lie outside.
        return Contains(area, damage->sourceGridIndex) ||
               Any(damage->damagedIndices, [&](GridIndex damaged) { return Contains(area, damaged); });
    });
}

bool IntersectsDamagedDoublableObjective(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    const GridEntity* doublable = GridRuleUtils::GetFirstGridEntityAtIndexWithRule(
        resolver.CurrentModel(), resolver.RuleContainer(), self.Origin(), Doublable);
    // The pointer must be tested first, since the rest follows it. The doublable entity at self's
    // origin must have a damage record in this stage and still be wanted by an unmet remove
    // objective; either one alone isn't enough.
    return doublable && GridUtils::GetEntityDamageDataForEntity(*doublable, Stage(resolver).DamagedEntities()) &&
           !GridRuleUtils::GetUnmetRemoveObjectiveForGridEntity(resolver, *doublable).empty();
}

bool IntersectsUnfilteredDamageFromSingleSource(const GridEntity& self, GridResolver& resolver,
                                                const PredicateParams*) {
    // One damage record has to cover all of self's cells. For self on cells 3 and 4, a record of
    // 3, 4 and 5 passes, while two records of 3 and of 4 don't add up. The unfiltered list is read
    // here, unlike in the other damage tests.
    return Any(Stage(resolver).UnfilteredGridDamage(), [&](const auto& damage) {
        const auto cells = self.GridIndices();
        return std::all_of(cells.begin(), cells.end(),
                           [&](GridIndex own) { return Contains(damage->damagedIndices, own); });
    });
}

bool IntersectsRemovedTileCollector(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    return Any(Stage(resolver).RemovedEntities(),
               [&](const auto& removal) {
                   // The removed entity must both overlap self and carry the TileCollector rule.
                   // Even then, a spread in this stage that ends on one of self's cells turns the
                   // answer to no.
                   return removal->entity->IntersectsOther(self) &&
                          resolver.RuleContainer().GridEntityHasRule(*removal->entity, TileCollector);
               }) &&
           !Any(Stage(resolver).SpreadEntities(),
                [&](const auto& spread) { return self.Covers(spread->destinationIndex); });
}

// Where the moved entities stood before.
bool IntersectsMovedEntity(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    return previous && Any(previous->MovedEntities(), [&](const auto& move) {
               // Self is left out because its own move could otherwise count as another entity
               // moving across it.
               return *move->entity != self && move->entity->IntersectsOther(self);
           });
}

bool IntersectsReplacedEntities(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    const auto area = GridRuleUtils::FindAreaOfSpreadingEntity(Stage(resolver), self);
    const auto isReplacedHere = [&](const auto& transform) {
        // Transforms of other types are ignored. A replacement counts if it was started from a
        // cell of the area or if the replaced entity touches one.
        return transform->transformType == EntityTransformedData::TransformType::ReplaceEntity &&
               (Contains(area, transform->sourceGridIndex) ||
                Any(transform->entity->GridIndices(), [&](GridIndex index) { return Contains(area, index); }));
    };
    // Transforms are recorded singly and also grouped in collections, so both lists have to be
    // searched with the same test.
    return Any(Stage(resolver).TransformedEntities(), isReplacedHere) ||
           Any(Stage(resolver).TransformedCollectionEntities(),
               [&](const auto& collection) { return Any(collection->entityTransformDataCollection, isReplacedHere); });
}

bool IntersectsSpreadedCells(const GridEntity& self, GridResolver& resolver, const PredicateParams*) {
    const auto area = GridRuleUtils::FindAreaOfSpreadingEntity(Stage(resolver), self);
    return Any(Stage(resolver).SpreadEntities(),
               [&](const auto& spread) { return Contains(area, spread->destinationIndex); });
}

bool CheckMatchGameState(const GridEntity&, GridResolver& resolver, const PredicateParams* params) {
    if (!params) return false;
    const std::string state = resolver.GetCurrentGameStateID();
    // Only the values are compared and the keys are ignored, so several parameters work as
    // alternatives: with the values X and Y the test passes in state X and in state Y. Missing or
    // empty parameters give no.
    return Any(*params, [&](const auto& parameter) { return parameter.second == state; });
}

}  // namespace

// There is no default case, so a compiler that checks enum switches can point out a new type
// without a function. RequiresMatchGameState is the one type whose function has a different name.
GridActionRulePredicate FindRulePredicate(GridEntityRulePredicateType type) {
    switch (type) {
        case GridEntityRulePredicateType::AdjacentToDamage: return &Grid::AdjacentToDamage;
        case GridEntityRulePredicateType::AdjacentToDamageAndHealthWillReachZero:
            return &Grid::AdjacentToDamageAndHealthWillReachZero;
        case GridEntityRulePredicateType::AdjacentToMatch: return &Grid::AdjacentToMatch;
        case GridEntityRulePredicateType::AdjacentToNonCagedDamage: return &Grid::AdjacentToNonCagedDamage;
        case GridEntityRulePredicateType::Always: return &Grid::Always;
        case GridEntityRulePredicateType::AnyEntityMovementFromPlayerInput:
            return &Grid::AnyEntityMovementFromPlayerInput;
        case GridEntityRulePredicateType::AnyRemovedEntitiesOfType: return &Grid::AnyRemovedEntitiesOfType;
        case GridEntityRulePredicateType::AnySpawnedEntitiesFromType: return &Grid::AnySpawnedEntitiesFromType;
        case GridEntityRulePredicateType::CompletelyIntersectsMatch: return &Grid::CompletelyIntersectsMatch;
        case GridEntityRulePredicateType::DoesNotIntersectCoveringTiles: return &Grid::DoesNotIntersectCoveringTiles;
        case GridEntityRulePredicateType::HasZeroORLessHealth: return &Grid::HasZeroORLessHealth;
        case GridEntityRulePredicateType::IfNotRemoved: return &Grid::IfNotRemoved;
        case GridEntityRulePredicateType::IntersectsDamagedCells: return &Grid::IntersectsDamagedCells;
        case GridEntityRulePredicateType::IntersectsDamagedDoublableObjective:
            return &Grid::IntersectsDamagedDoublableObjective;
        case GridEntityRulePredicateType::IntersectsUnfilteredDamageFromSingleSource:
            return &Grid::IntersectsUnfilteredDamageFromSingleSource;
        case GridEntityRulePredicateType::IntersectsRemovedTileCollector: return &Grid::IntersectsRemovedTileCollector;
        case GridEntityRulePredicateType::IntersectsMovedEntity: return &Grid::IntersectsMovedEntity;
        case GridEntityRulePredicateType::IntersectsReplacedEntities: return &Grid::IntersectsReplacedEntities;
        case GridEntityRulePredicateType::IntersectsSpreadedCells: return &Grid::IntersectsSpreadedCells;
        case GridEntityRulePredicateType::RequiresMatchGameState: return &Grid::CheckMatchGameState;
    }
    // Reached by a value outside the cases above. As the library asks for predicates while it is
    // being built, such data fails at loading and not when the rule is first tried.
    throw engine::DataError(fmt::format("there is no predicate {}", static_cast<int>(type)));
}

}  // namespace Velmora::Grid

namespace Velmora::MatchThree::GridActionPredicates {

using namespace Grid;

namespace {

// Only the origin is searched, so a carrier lying on another cell of a larger entity isn't found.
// The entity itself isn't excluded and can be the one returned.
const GridEntity* FindAtOrigin(const GridEntity& entity, const GridResolver& resolver, GridEntityRuleID rule) {
    return resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), entity.Origin(), rule);
}

}  // namespace

bool IsAdjacentRuleBlocked(const GridEntity& entity, const GridResolver& resolver) {
    return FindAtOrigin(entity, resolver, GridEntityRuleID::BlocksAdjacentOnMatch) != nullptr;
}

bool IsValidOption(const TransformRandomOption& option, const GridResolver& resolver, const GridEntity& target) {
    if (option.predicate == "Caged") return FindAtOrigin(target, resolver, GridEntityRuleID::Cage) != nullptr;
    if (option.predicate == "NotCaged") return FindAtOrigin(target, resolver, GridEntityRuleID::Cage) == nullptr;
    // Any other text lets the option through, even "caged" in lower case, so a new condition needs
    // its own line above.
    return true;
}

}  // namespace Velmora::MatchThree::GridActionPredicates
