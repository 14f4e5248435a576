/*
 * Carries out what the game states do to the board, and drives those states until it rests. The
 * actions share the resolver's current stage: they look up entities by rule, then run that rule's
 * actions or file records of moves, spawns, spreads and removals. Filed moves are not yet in the
 * entity model, so a later action in the same stage has to reckon with them, as spawning does
 * after gravity. AdvanceStage closes a stage that saw changes, and ResolveToRest repeats passes of
 * the state machine until one leaves the current stage unchanged or the callback stops it.
 */
#include "board/play/resolution_actions.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "board/rules/match_tokens.h"
#include "board/rules/rule_runner.h"
#include "board/rules/spreading.h"
#include "board/rules/swaps.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_solver.h"
#include "board/solvers/shuffle_solver.h"
#include "board/solvers/spawner_configuration_set_controller.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree::MatchGameResolutionActions {

using namespace Grid;
using enum GridEntityRuleID;

namespace {

// No board needs so many steps after one move; one that does would go on for ever.
constexpr std::size_t k_mostStages = 5'000;
// And none goes so often over one of them.
constexpr std::size_t k_mostPasses = 100;

}  // namespace

// The callback hears of the last pass too, and its false ends the loop even if the board still has
// changes to work off.
void ResolveToRest(GridResolver& resolver, const std::function<bool(bool isLast)>& onPass) {
    resolver.DiscardResolutionHistory();
    bool isLast = false;
    const GridResolutionStage* step = nullptr;
    std::size_t passes = 0;
    do {
        resolver.ResolveStateMachine();
        // This looks at the stage that is current after the pass; if the pass advanced, that is
        // the new stage and not the one it left.
        isLast = !resolver.CurrentResolutionStage().AnyEntitiesChanged();
        // A state that leaves changes behind and nobody to carry them out would go round for ever.
        passes = std::exchange(step, &resolver.CurrentResolutionStage()) == step ? passes + 1 : 0;
        if (passes > k_mostPasses) throw std::runtime_error("nobody ends state " + resolver.GetCurrentGameStateID());
    } while (onPass(isLast) && !isLast);
}

void ResolutionAction_ActivateEntities(GridResolver& resolver,
                                       const std::function<void(const GridEntity&)>& onActivated) {
    // The first stage decides for the whole resolution, so a boost that began it keeps
    // BoostActivatable in force in the later stages as well.
    const GridEntityRuleID rule = resolver.FirstResolutionStage().ActiveBoost.empty() ? Activatable : BoostActivatable;
    const GridEntityModel& model = resolver.CurrentModel();
    GridEntityList activated = resolver.RuleContainer().GetEntitiesWithRule(rule, model);
    // The list is complete before anything goes off. An entity that gets activated by one of these
    // actions is therefore not in this round and needs another call.
    std::erase_if(activated, [&](const GridEntity* entity) {
        return !model.GetProperty<bool>(GridEntityPropertyType::Activated, entity->ID());
    });
    for (const GridEntity* entity : activated) {
        if (onActivated) onActivated(*entity);
        GridRuleUtils::TryInvokeActionsForRule(resolver, *entity, rule);
    }
}

void ResolutionAction_HeroModeAutoPlay(GridResolver& resolver) {
    GridRuleContainer& container = resolver.RuleContainer();
    // Both trackers are emptied as for a player's move; otherwise entities marked as hurt by the
    // previous hit would still refuse damage in this one.
    container.EntityDamageModel().OnValidPlayerInput();
    container.EntityChargeModel().OnValidPlayerInput();
    GridEntityModel& model = resolver.CurrentModel();
    // This only sets the flag. ResolutionAction_ActivateEntities finds it afterwards and sets the
    // entities off, provided the first stage has no active boost.
    for (const GridEntity* entity : container.GetEntitiesWithRule(Activatable, model)) {
        model.SetProperty(GridEntityPropertyType::Activated, entity->ID(), true);
    }
}

void ResolutionAction_ApplyGravity(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridRuleContainer& container = resolver.RuleContainer();
    const GridEntityModel& model = stage.GridEntityModel();
    std::vector<GridIndex> spawnerCells;
    // A spawner may cover several cells, so the cells of all spawners are joined into one flat
    // list for the solver.
    for (const GridEntity* spawner : container.GetEntitiesWithRule(SpawnsEntities, model)) {
        spawnerCells.insert(spawnerCells.end(), spawner->GridIndices().begin(), spawner->GridIndices().end());
    }

    // The solver belongs to the container and is used again at each call, so Begin comes first,
    // and open directions and blockers must be in place before Solve.
    GravitySolver& solver = *container.GravitySolver();
    solver.Begin();
    solver.PopulateOpenDirections(container.GetEntitiesWithRule(FallsWithGravity, model));
    solver.EvaluateMovementBlockers(container.GetEntitiesWithRule(BlocksMove, model),
                                    container.GetEntitiesWithRule(BlocksMoveBetweenGridIndices, model), spawnerCells);
    solver.Solve(stage.Random());
    // The solver's result is filed as offsets and the model stays as it is; ResolutionAction_Spawn
    // reads these records from the same stage.
    for (const GravitySolver::Move& move : solver.Moves()) {
        stage.File<EntityMovementData>(move.entity, move.result.offset, move.result.cause, move.result.tunnelData);
    }
}

void ResolutionAction_Spawn(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridRuleContainer& container = resolver.RuleContainer();
    const GridEntityModel& model = stage.GridEntityModel();
    const GridEntityList spawners = container.GetEntitiesWithRule(SpawnsEntities, model);
    if (!spawners.empty() && !container.SpawnerConfigurationSetControllers().empty()) {
        // Where everybody will be once this step's moves are made.
        MappedGridEntities blockers(resolver.Layout(), container.GetEntitiesWithRule(BlocksMove, model));
        // A piece that stands in a spawner's cell and falls by one in this stage leaves that cell
        // free here, so the next piece can come in the same step. Gravity must have filed its
        // moves before this.
        GridRuleUtils::UpdateGridIndicesAfterMovement(blockers, stage.MovedEntities());
        // Only the first configuration set is used, even if the container holds several.
        const auto& spawnerSet = *container.SpawnerConfigurationSetControllers().begin()->second;
        for (const GridEntity* spawner : spawners) {
            for (const GridIndex index : spawner->GridIndices()) {
                if (!blockers.At(index)) spawnerSet.Spawn(stage, stage.Random(), index, *spawner);
            }
        }
    }
    // Containers get their turn even when the board has no spawners.
    resolver.RuleContainer().InvokeEntityContainers(resolver, model);
}

void ResolutionAction_MoveConveyors(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    ConveyorModel& conveyors = resolver.RuleContainer().ConveyorModel();
    const GridEntityModel& model = stage.GridEntityModel();
    const auto routeOf = [&](const GridEntity* entity) {
        return conveyors.MappedConveyorBelts().GetMappedConveyorMoveData(entity->Origin());
    };
    GridEntityList carried = resolver.RuleContainer().GetEntitiesWithRule(MoveWithConveyor, model);
    // Entities that stand on no belt have no route and must go now, because the code below uses
    // the route unchecked.
    std::erase_if(carried, [&](const GridEntity* entity) { return !routeOf(entity); });
    // Whoever would come to where somebody stays waits, and so does whoever stands behind.
    const auto isHeldUp = [&](const GridEntity* entity) {
        // An entity ahead holds others up only if it blocks movement and is not carried itself. On
        // a closed ring where everybody is carried, nobody is held up and all move together.
        const CellEntities& ahead = model.EntitiesAt(routeOf(entity)->DestIndex());
        return std::any_of(ahead.begin(), ahead.end(), [&](const GridEntity* other) {
            return resolver.RuleContainer().GridEntityHasRule(*other, BlocksMove) &&
                   std::find(carried.begin(), carried.end(), other) == carried.end();
        });
    };
    // Each removal can hold up somebody else, so the search starts anew until nobody is stuck. If
    // A stands behind B and B behind a fixed blocker, B is dropped first, and then A, if B blocks
    // movement, because B now stays. Each round drops one, so the loop ends.
    while (true) {
        const auto stuck = std::find_if(carried.begin(), carried.end(), isHeldUp);
        if (stuck == carried.end()) break;
        carried.erase(stuck);
    }
    for (const GridEntity* entity : carried) {
        const auto route = routeOf(entity);
        stage.File<EntityMovementData>(entity, route->DestIndex() - entity->Origin(), EntityMovementCause::Conveyor,
                                       nullptr, route);
    }
    // The belts are marked as moved even when they carried nobody.
    conveyors.MarkConveyorsMoved();
}

void ResolutionAction_ShuffleGrid(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    ShuffleSolver solver(stage.GridEntityModel(), resolver, resolver.RuleContainer(), resolver.Layout());
    ShuffleSolver::Plan plan;
    // Without a plan nothing is filed, so the pieces stay where they are and only the log tells of
    // it.
    if (!solver.TryGetShuffledGridEntitiesWithAtLeastOneMove(plan)) return LogUtils::WarningLog("Shuffle failed");
    for (const auto& [entity, target] : plan) {
        stage.File<EntityMovementData>(entity, target - entity->Origin(), EntityMovementCause::Shuffle);
    }
}

void ResolutionAction_AutoTransform(GridResolver& resolver) {
    const PlayerInputActionData* action = resolver.PlayerAction();
    if (resolver.ShouldSkipAction(GridResolver::k_skipActionAutoTransform) || !action || !action->RegularSucceeded())
        return;
    // The mark is set before the rules run, so a further call does nothing while it stands.
    resolver.AddSkipAction(GridResolver::k_skipActionAutoTransform);
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, resolver.CurrentModel(), AutoTransform);
}

void ResolutionAction_AutoSpread(GridResolver& resolver) {
    // A board that fills up, or receives the boosts from before the level, is no move that the player made.
    const PlayerInputActionData* action = resolver.PlayerAction();
    // A boost or an invalid input lets nothing spread; any other result of the player's input
    // does.
    if (!action || action->BoostSucceeded() || action->result == PlayerInputResult::FailureInvalid) return;
    if (resolver.RuleContainer().HasSelectionEntities) return;

    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    RandomNumberProvider& random = stage.Random();
    // The list must have an entry. The result is a copy, so it stays valid when the candidates
    // change further down.
    const auto pick = [&random](const auto& list) {
        return list[static_cast<std::size_t>(random.Next(0, static_cast<std::int32_t>(list.size())))];
    };
    SpreadableUtils::Candidates candidates = SpreadableUtils::GetCandidateSpreadTargets(resolver);
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        // This is asked anew for each spreader, since the cells taken by earlier ones may have
        // left it without a target.
        if (candidates[i].GroupedByPriority.empty()) continue;
        const std::vector<GridIndexWithDirection> steps =
            pick(candidates[i].GroupedByPriority.front().Indices).ValidIndices;
        // A lone step is taken without drawing a random number.
        const GridIndexWithDirection step = steps.size() > 1 ? pick(steps) : steps.front();
        // The chosen cell is withdrawn from the candidates, so that two spreaders do not grow into
        // the same one.
        SpreadableUtils::RemoveIndexFromCandidates(candidates, step.GridIndex);

        const GridEntity& spreader = *candidates[i].Spreader;
        const RawSpreadInfo& info = *candidates[i].SpreadInfo;
        GridRuleUtils::TryInvokeActionsForRule(resolver, spreader, AutoSpread);
        // A linked spreader reaches into the new cell itself, so a spread is filed for it and no
        // new entity is spawned.
        if (info.isLinked) {
            stage.File<EntitySpreadData>(&spreader, true, step.Direction, step.GridIndex);
            continue;
        }
        GridEntityData grown(spreader.GridEntityTemplateID(), {step.GridIndex});
        // Without variations the new piece has the spreader's own template; a drawn variation
        // replaces the template as well as setting the property.
        if (!info.variations.empty()) {
            const RawRuleVariations variation = pick(info.variations);
            grown = GridEntityData(variation.templateID, {step.GridIndex},
                                   {{GridEntityPropertyType::Variation, variation.variation}});
        }
        stage.File<EntitySpawnData>(std::move(grown), &spreader);
    }
    // These rules run once for the whole board after all spreaders had their turn, even if none of
    // them found a cell.
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnSpread);
}

void ResolutionAction_ProcessChargers(GridResolver& resolver) {
    // All full chargers are collected before the first one discharges, so one that fills up
    // through a discharge has to wait for the next call.
    for (const GridEntity* charger : MatchChargerUtils::GetAndConsumeAllFullChargers(resolver)) {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *charger, OnDischarge);
    }
}

// Transforms are answered first, then removals, and uncovered entities last.
void InvokeLifecycleRules(GridResolver& resolver) {
    GridRuleUtils::TryInvokeOnTransformRule(resolver);
    GridRuleUtils::TryInvokeOnRemoveRule(resolver);
    GridRuleUtils::TryInvokeOnUncoveredRule(resolver);
}

void ResolutionAction_AdvanceStage(GridResolver& resolver, bool evaluateObjectives) {
    const GridResolutionStage* previous = resolver.PreviousResolutionStage();
    // After a stage with attempted player input the board moves on even if nothing changed.
    if (!resolver.CurrentResolutionStage().AnyEntitiesChanged() && !(previous && previous->AttemptedPlayerInput))
        return;
    // With 4,999 stages one more may follow; at 5,000 this throws.
    if (resolver.AllResolutionStages().size() >= k_mostStages) {
        throw std::runtime_error("the board does not come to rest in state " + resolver.GetCurrentGameStateID());
    }
    // Progress is counted while the finished stage is still the current one. The
    // OnObjectiveCollected rules run even when the objectives are not evaluated.
    if (evaluateObjectives) resolver.UpdateObjectiveProgress();
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, resolver.CurrentModel(), OnObjectiveCollected);
    resolver.AdvanceStage();
}

void ResolutionAction_InvokeRemoveOnLevelComplete(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    for (const GridEntity* entity :
         resolver.RuleContainer().GetEntitiesWithRule(RemoveOnLevelComplete, stage.GridEntityModel())) {
        stage.File<EntityRemovedData>(entity, entity->ID(), entity->Origin(), false, true);
    }
}

void ResolutionAction_NoMoves(GridResolver& resolver) { resolver.CurrentResolutionStage().File<NoMovesData>(); }
void ResolutionAction_Synchronize(GridResolver& resolver) { resolver.CurrentResolutionStage().File<SynchronizeData>(); }

}  // namespace Velmora::MatchThree::MatchGameResolutionActions
