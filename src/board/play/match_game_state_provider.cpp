/*
 * Drives a level through its states, from filling the board over matches, chained activations and
 * the player's input to the win, the loss and the hero mode. The constructor hands the state
 * controller a table of states, exits and actions; OnNewGrid then sets the resolver on which they
 * work and starts the controller. The actions and predicates reach the board through m_resolver
 * when they are called, so one table serves one grid after another. ProcessPlayerInput settles
 * what an input costs, and ShouldTransitionToNextGrid asks ObjectiveCanBeProgressed whether this
 * grid has anything left to give.
 */
#include "board/play/match_game_state_provider.h"

#include <algorithm>

#include "board/play/resolution_actions.h"
#include "board/rules/grid_utils.h"
#include "board/rules/match_tokens.h"
#include "board/rules/pre_game_boosts.h"
#include "board/rules/swaps.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/objective_resolver.h"
#include "board/solvers/spawner_configuration_set_controller.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using namespace MatchGameResolutionActions;

namespace {

// Whether something that fits a description stands on the board, and something else is left that it has yet to meet.
template <class IsOther>
bool HasWayToGo(const GridEntityModel& model, const GridEntityData& description, const IsOther& isOther) {
    const auto& entities = model.GridEntities();
    // Only the first entity that fits is looked at; others of its kind count merely as something
    // left to meet.
    const auto found = std::find_if(entities.begin(), entities.end(), [&](const GridEntity* entity) {
        return description.MatchesEntity(*entity, model);
    });
    if (found == entities.end()) return false;
    // What shares cells with the found entity is no longer ahead of it. If a bottle is found and
    // everything else lies under it, the answer is false.
    return std::any_of(entities.begin(), entities.end(),
                       [&](const GridEntity* entity) { return isOther(*entity) && !entity->IntersectsOther(**found); });
}

bool CanBeSpawned(const GridRuleContainer& container, const std::vector<GridEntityData>& entries) {
    for (const auto& [name, spawnerSet] : container.SpawnerConfigurationSetControllers()) {
        for (const GridEntityData& item : spawnerSet->GetAllItems()) {
            const auto fits = [&item](const GridEntityData& entry) {
                // One shared property is enough here, while HasWayToGo asks for an entity that
                // fits the whole description.
                return GridUtils::HaveCommonProperties(item, entry);
            };
            if (std::any_of(entries.begin(), entries.end(), fits)) return true;
        }
    }
    return false;
}

}  // namespace

// Tells whether a goal can still advance on this grid. The first cast that fits decides how it is
// judged, and a type that none of them knows counts as able to advance. While such a goal is
// unmet, it keeps ShouldTransitionToNextGrid from leaving, unless the grid has transition goals of
// its own.
bool ObjectiveCanBeProgressed(GridResolver& resolver, const IGameObjective& objective) {
    using namespace GameObjectiveDefs;
    // A goal that is met has nothing left to gain, so it never holds the player on this grid.
    if (objective.IsMet()) return false;
    GridRuleContainer& container = resolver.RuleContainer();
    const GridEntityModel& model = resolver.CurrentModel();
    const auto isAnything = [](const GridEntity&) { return true; };

    if (const auto* collect = dynamic_cast<const CollectableObjective*>(&objective)) {
        // One entry with a way to go is enough, even if the others have none.
        return std::any_of(collect->Entries().begin(), collect->Entries().end(),
                           [&](const GridEntityData& entry) { return HasWayToGo(model, entry, isAnything); });
    }
    if (const auto* progression = dynamic_cast<const CollectProgressionTokenObjective*>(&objective)) {
        return HasWayToGo(model, progression->Entity(), isAnything);
    }
    if (const auto* remove = dynamic_cast<const RemoveGridEntitiesObjective*>(&objective)) {
        // The search is given the whole objective model, not this goal alone. If it finds nothing
        // on the board, the goal stays open as long as a spawner can still bring something that
        // fits.
        const auto targets = ObjectiveResolver::FindEntitiesToDamageForObjectives(
            container, *resolver.ObjectiveModel(), resolver.CurrentResolutionStage(), resolver.Layout(), nullptr);
        return !targets.empty() || CanBeSpawned(container, remove->Entries());
    }
    if (const auto* spread = dynamic_cast<const SpreadGridEntityObjective*>(&objective)) {
        // Spreading needs ground: something Damageable that the found spreading entity does not
        // already overlap.
        return HasWayToGo(model, spread->Entity(), [&](const GridEntity& entity) {
            return container.GridEntityHasRule(entity, GridEntityRuleID::Damageable);
        });
    }
    if (dynamic_cast<const PermanentCollectableObjective*>(&objective)) {
        return container.AnyEntitiesWithRule(GridEntityRuleID::PermanentCollectableSpawner);
    }
    if (dynamic_cast<const UncoverObjectivesObjective*>(&objective))
        return container.AnyEntitiesWithRule(GridEntityRuleID::Coverable);
    // Goals that are only shown.
    return true;
}

// The table is built before there is a resolver. That works because the lambdas in it read
// m_resolver only when they are called, so nothing in PopulateGameStates may use it directly.
MatchGameStateProvider::MatchGameStateProvider(GameStateController& gameStateController, IMatchGame& game)
    : m_gameStateController(gameStateController), m_game(game) {
    PopulateGameStates();
}

void MatchGameStateProvider::OnNewGrid(GridResolver& resolver) {
    // Set before Start, since the actions of the first state already work on it. The resolver is
    // not owned here and has to live for as long as the controller runs on it.
    m_resolver = &resolver;
    m_gameStateController.Start();
}

void MatchGameStateProvider::PopulateGameStates() {
    using CoreFramework::StateManagement::State;
    using CoreFramework::StateManagement::StateAction;
    using CoreFramework::StateManagement::StateTransitionPredicate;
    using enum GridEntityRuleID;

    const StateTransitionPredicate always = [] { return true; };
    // Takes the predicate by value and moves it into the closure, so the result depends on no
    // local of this function.
    const auto isNot = [](StateTransitionPredicate predicate) -> StateTransitionPredicate {
        return [predicate = std::move(predicate)] { return !predicate(); };
    };
    // The rule is fixed now, the board is asked at each call. LevelWon uses this to send the game
    // through the removal states for as long as a RemoveOnLevelComplete token stands, and only
    // then looks at the request for the hero mode.
    const auto hasAny = [this](GridEntityRuleID rule) -> StateTransitionPredicate {
        return [this, rule] { return m_resolver->RuleContainer().AnyEntitiesWithRule(rule); };
    };
    // Looks at the stage that is current after the state's actions ran. FillBoard and
    // ChainedActivations leave only when this is false, that is, when their last step changed
    // nothing.
    const StateTransitionPredicate hasChanges = [this] {
        return m_resolver->CurrentResolutionStage().AnyEntitiesChanged();
    };
    const StateTransitionPredicate hadChangesLastStage = [this] {
        const GridResolutionStage* previous = m_resolver->PreviousResolutionStage();
        // There is no previous stage at the very start, which counts as no change.
        return previous && previous->AnyEntitiesChanged();
    };
    // Sends ResolveBoard on to ChainedActivations after an input even if nothing on the board
    // changed. Changes and waiting pre-game boosts are asked about first.
    const StateTransitionPredicate attemptedInput = [this] {
        const GridResolutionStage* previous = m_resolver->PreviousResolutionStage();
        return previous && previous->AttemptedPlayerInput;
    };
    // Serves two purposes: in WaitForPlayerInput it means a move of the player, in the waiting
    // states of the hero mode just the signal to go on. HeroModeAutoPlay resets the input data, so
    // that one signal does not open the next wait as well.
    const StateTransitionPredicate receivedInput = [this] { return m_resolver->ReceivedPlayerInput(); };
    // Asks the goals alone. A win that was requested from outside is looked at only in
    // WaitForPlayerInput, so it takes effect when the board rests and not in the middle of a
    // cascade.
    const StateTransitionPredicate isWon = [this] { return m_resolver->ObjectiveModel()->AllObjectivesMet(); };
    // Also decides the way back: LevelLostPlayOn leaves as soon as this turns false, for example
    // when the player gets more moves.
    const StateTransitionPredicate isLost = [this] {
        return m_gameStateController.GameStateModel().LossCondition().IsMet();
    };
    // Matters only in the hero mode, where moves that are left over become specials once no
    // Activatable entity stands on the board.
    const StateTransitionPredicate hasMovesLeft = [this] {
        return m_gameStateController.GameStateModel().MovesRemaining() > 0;
    };
    // Asked twice around a shuffle: the first time it leads to ShuffleBoard, and if it still holds
    // afterwards, the level is lost by way of NoValidMoves.
    const StateTransitionPredicate hasNoMove = [this] {
        return !GridRuleUtils::AreAnyValidMovesAvailableWithGridResolver(*m_resolver);
    };
    // Used in both directions: true leads into the waiting state, and once it turns false there,
    // the game goes on with CheckForEarlyGameOver.
    const StateTransitionPredicate goesToNextGrid = [this] { return ShouldTransitionToNextGrid(); };
    // The second half keeps the belts from running on and on. MoveConveyor leads back through
    // FillBoard and ResolveBoard to the same check, which would start the belts again without it.
    const StateTransitionPredicate conveyorsWait = [this] {
        const ConveyorModel& conveyors = m_resolver->RuleContainer().ConveyorModel();
        return conveyors.MappedConveyorBelts().ContainsActiveConveyors() && !conveyors.ConveyorsProcessed();
    };
    // A discharge leads back to ResolveBoard and from there to this check, so it has to leave no
    // charger full or the game would go round in circles.
    const StateTransitionPredicate chargersAreFull = [this] {
        return !MatchChargerUtils::GetAllFullChargers(*m_resolver).empty();
    };
    // Asked after leftover moves were converted: tokens that were just transformed are reason
    // enough to play on, even if none is Activatable yet.
    const StateTransitionPredicate hasTransforms = [this] {
        return !m_resolver->CurrentResolutionStage().TransformedEntities().empty();
    };
    const StateTransitionPredicate hasSpecials = hasAny(Activatable);
    // Asked in ResolveBoard and while waiting for input. TakePreGameBoosts must leave none behind,
    // because PreGameBoostsPreProcess goes straight back to ResolveBoard.
    const StateTransitionPredicate hasPreGameBoosts = [this] { return m_game.HasPreGameBoosts(); };

    // Wraps a plain function as an action. The resolver is looked up at each run, so after
    // OnNewGrid the same action works on the new grid.
    const auto run = [this](void (*action)(GridResolver&)) -> StateAction {
        return [this, action] { action(*m_resolver); };
    };
    // Wherever match and createSpecials stand in one list below, match comes first, since
    // createSpecials reads the solver that match leaves in the container. Swapping them would make
    // specials from the matches of an earlier step.
    const StateAction lifecycle = run(&InvokeLifecycleRules), match = run(&ResolutionAction_Match),
                      createSpecials = run(&ResolutionAction_CreateSpecials),
                      synchronize = run(&ResolutionAction_Synchronize),
                      applyGravity = run(&ResolutionAction_ApplyGravity), spawn = run(&ResolutionAction_Spawn);
    // Serves the states up to the win; the states that remove tokens after the win and those of
    // the hero mode use advanceAfterWin instead.
    const StateAction advance = [this] { ResolutionAction_AdvanceStage(*m_resolver, true); };
    // Once the level is won, nothing counts for its goals any more.
    const StateAction advanceAfterWin = [this] { ResolutionAction_AdvanceStage(*m_resolver, false); };
    const StateAction activate = [this] {
        ResolutionAction_ActivateEntities(
            *m_resolver, [this](const GridEntity& entity) { m_game.OnEntityActivated(*m_resolver, entity); });
    };
    // Also runs in LevelLostPlayOn, so the game hears of the settled board there too, without
    // passing through PrepareHint.
    const StateAction prepareHint = [this] { m_game.OnBoardSettled(*m_resolver); };

    // The first list gives the states and their exits, tried from top to bottom, so an entry with
    // always has to come last. The second gives the actions by state name, in the order they run;
    // a state that is missing there only chooses an exit. The basic round is FillBoard until
    // nothing moves, ResolveBoard for matches, ChainedActivations until nothing goes off, then
    // FillBoard again. A ResolveBoard with nothing to do leads to the checks. The removal states
    // and the hero mode repeat this round under names of their own, as they have other exits.
    m_gameStateController.States().PopulateStates(
        "FillBoard",
        {
            State("FillBoard", {{isNot(hasChanges), "ResolveBoard"}}),
            State("ResolveBoard", {{hasChanges, "ChainedActivations"},
                                   {hasPreGameBoosts, "PreGameBoostsPreProcess"},
                                   {attemptedInput, "ChainedActivations"},
                                   {always, "CheckForTransitionToNextGrid"}}),
            State("ChainedActivations", {{isNot(hasChanges), "FillBoard"}}),
            State("PreGameBoostsPreProcess", {{always, "ResolveBoard"}}),

            // The board rests: what follows by itself, and whether the game is over. Winning comes before losing.
            State("CheckForTransitionToNextGrid",
                  {{goesToNextGrid, k_stateIDWaitForTransitionToNextGrid}, {always, "CheckForEarlyGameOver"}}),
            State(k_stateIDWaitForTransitionToNextGrid, {{isNot(goesToNextGrid), "CheckForEarlyGameOver"}}),
            State("CheckForEarlyGameOver", {{isWon, k_stateIDLevelWon},
                                            {conveyorsWait, "MoveConveyor"},
                                            {chargersAreFull, "TriggerChargerDischarge"},
                                            {hadChangesLastStage, "TriggerTransformer"},
                                            {isLost, k_stateIDLevelLostPlayOn},
                                            {hasNoMove, "ShuffleBoard"},
                                            {always, "PrepareHint"}}),
            State("CheckForGameOver", {{isWon, k_stateIDLevelWon},
                                       {isLost, k_stateIDLevelLostPlayOn},
                                       {hasNoMove, "ShuffleBoard"},
                                       {always, "PrepareHint"}}),
            // Something may have come to where it was to go, such as a bottle to its exit. What follows from that is no
            // move of the player's: nothing grows by itself again.
            State("ShuffleBoard",
                  {{hasChanges, "SettleShuffledBoard"}, {hasNoMove, "NoValidMoves"}, {always, "PrepareHint"}}),
            State("SettleShuffledBoard", {{isNot(hasChanges), "CheckForGameOver"}}),
            State("NoValidMoves", {{always, k_stateIDLevelLost}}),
            State("TriggerTransformer", {{hasChanges, "FillBoard"}, {always, "TriggerSpreadable"}}),
            State("TriggerSpreadable", {{conveyorsWait, "MoveConveyor"},
                                        {chargersAreFull, "TriggerChargerDischarge"},
                                        {always, "CheckForGameOver"}}),
            State("TriggerChargerDischarge", {{always, "ResolveBoard"}}),
            State("MoveConveyor", {{always, "FillBoard"}}),

            State("PrepareHint", {{always, k_stateIDWaitForPlayerInput}}),
            // The last move can be taken away meanwhile.
            State(k_stateIDWaitForPlayerInput, {{[this] { return m_winRequested.load(); }, k_stateIDLevelWon},
                                                {isLost, k_stateIDLevelLostPlayOn},
                                                {hasPreGameBoosts, "PreGameBoostsPreProcess"},
                                                {receivedInput, "ProcessPlayerInput"}}),
            State("ProcessPlayerInput", {{always, "ResolveBoard"}}),

            State(k_stateIDLevelLost, {}),
            // With more moves the game goes on, on a board that may need a shuffle first.
            State(k_stateIDLevelLostPlayOn, {{isNot(isLost), "CheckForGameOver"}}),
            State(k_stateIDLevelWon, {{hasAny(RemoveOnLevelComplete), "RemoveTokensOnLevelComplete"},
                                      {[this] { return m_heroModeRequested.load(); }, "HeroModeSetup"}}),
            State("RemoveTokensOnLevelComplete", {{always, "RemoveTokensFillBoard"}}),
            State("RemoveTokensFillBoard", {{isNot(hasChanges), "RemoveTokensResolveBoard"}}),
            State("RemoveTokensResolveBoard",
                  {{hasChanges, "RemoveTokensChainedActivations"}, {always, k_stateIDLevelWon}}),
            State("RemoveTokensChainedActivations", {{isNot(hasChanges), "RemoveTokensFillBoard"}}),

            // Hero mode plays by itself, one step for each input that the game sends when the last step was shown.
            State("HeroModeSetup", {{hasSpecials, "HeroModeAutoPlay"},
                                    {hasMovesLeft, "HeroModeConvertMovesToSpecials"},
                                    {always, k_stateIDHeroModeComplete}}),
            State("HeroModeWaitBeforeAutoPlay", {{receivedInput, "HeroModeAutoPlay"}}),
            State("HeroModeAutoPlay", {{always, "HeroModeResolveBoard"}}),
            State("HeroModeFillBoard", {{isNot(hasChanges), "HeroModeResolveBoard"}}),
            State("HeroModeResolveBoard",
                  {{hasChanges, "HeroModeChainedActivations"}, {always, "HeroModeCheckForFurtherActions"}}),
            State("HeroModeChainedActivations", {{isNot(hasChanges), "HeroModeFillBoard"}}),
            State("HeroModeCheckForFurtherActions", {{hasSpecials, "HeroModeWaitBeforeAutoPlay"},
                                                     {hasMovesLeft, "HeroModeWaitBeforeConvertMovesToSpecials"},
                                                     {always, "HeroModeWaitBeforeComplete"}}),
            State("HeroModeWaitBeforeConvertMovesToSpecials", {{receivedInput, "HeroModeConvertMovesToSpecials"}}),
            State("HeroModeConvertMovesToSpecials", {{hasTransforms, "HeroModeAutoPlay"},
                                                     {hasSpecials, "HeroModeAutoPlay"},
                                                     {always, k_stateIDHeroModeComplete}}),
            State("HeroModeWaitBeforeComplete", {{receivedInput, k_stateIDHeroModeComplete}}),
            State(k_stateIDHeroModeComplete, {}),
        },
        {
            {"FillBoard", {lifecycle, advance, applyGravity, spawn}},
            {"ResolveBoard", {lifecycle, advance, match, activate, createSpecials}},
            {"ChainedActivations", {lifecycle, advance, activate}},
            {"PreGameBoostsPreProcess",
             {synchronize,
              [this] { PreGameBoostRuleUtils::TransformRandomTokensToBoosts(*m_resolver, m_game.TakePreGameBoosts()); },
              advance}},
            {"ShuffleBoard", {lifecycle, advance, run(&ResolutionAction_ShuffleGrid), lifecycle, advance}},
            {"SettleShuffledBoard", {lifecycle, advance, match, activate, createSpecials, applyGravity, spawn}},
            {"NoValidMoves", {run(&ResolutionAction_NoMoves)}},
            {"TriggerTransformer",
             {synchronize, run(&ResolutionAction_AutoTransform), lifecycle, advance, match, createSpecials}},
            {"TriggerSpreadable", {run(&ResolutionAction_AutoSpread), lifecycle, advance}},
            {"TriggerChargerDischarge", {synchronize, run(&ResolutionAction_ProcessChargers), synchronize, advance}},
            {"MoveConveyor",
             {run(&ResolutionAction_MoveConveyors), advance, lifecycle, advance, match, activate, createSpecials}},
            {"PrepareHint", {prepareHint}},
            {"ProcessPlayerInput", {[this] { ProcessPlayerInput(); }}},
            {k_stateIDLevelLostPlayOn, {prepareHint}},
            {"RemoveTokensOnLevelComplete",
             {lifecycle, advanceAfterWin, run(&ResolutionAction_InvokeRemoveOnLevelComplete), synchronize}},
            {"RemoveTokensFillBoard", {lifecycle, advanceAfterWin, applyGravity, spawn}},
            {"RemoveTokensResolveBoard", {lifecycle, advanceAfterWin, match, activate, createSpecials}},
            {"RemoveTokensChainedActivations", {lifecycle, advanceAfterWin, activate}},
            {"HeroModeSetup", {lifecycle, advanceAfterWin, [this] { m_game.SetupHeroMode(*m_resolver); }}},
            {"HeroModeAutoPlay",
             {lifecycle, advanceAfterWin, synchronize, [this] { m_resolver->ResetInputData(); },
              run(&ResolutionAction_HeroModeAutoPlay)}},
            {"HeroModeFillBoard", {lifecycle, advanceAfterWin, applyGravity, spawn}},
            {"HeroModeResolveBoard", {lifecycle, advanceAfterWin, match, activate, createSpecials}},
            {"HeroModeChainedActivations", {lifecycle, advanceAfterWin, activate}},
            {"HeroModeConvertMovesToSpecials",
             {lifecycle, advanceAfterWin, synchronize, [this] { m_game.ConvertMovesToSpecials(*m_resolver); }}},
        });
}

void MatchGameStateProvider::ProcessPlayerInput() {
    GameStateModel& model = m_gameStateController.GameStateModel();
    const PlayerMove move = ResolutionAction_PlayerInput(*m_resolver);
    // Either kind of move marks the level as played, but only a regular one costs a move: with 10
    // left, a boost leaves 10. A level may have no move count at all, hence the check for null.
    if (move != PlayerMove::None) model.PlayerPerformedMove = true;
    if (move == PlayerMove::Regular && model.MoveCount()) model.MoveCount()->DecrementMoveCount();

    // A boost is used up by one try, unless it waits for a second tap.
    std::string& boost = m_resolver->RuleContainer().CurrentBoostData().SelectedBoostID;
    // Null when there was no input or it was too old; the boost then stays selected.
    const PlayerInputActionData* action = m_resolver->PlayerAction();
    // A boost aimed at an invalid target also ends here, as does a double tap made while it was
    // selected: both give it back with BoostSucceeded false.
    if (boost.empty() || !action || action->result == PlayerInputResult::WaitingMoreInput) return;
    // The exchange empties the selection before the call, so the game already finds no boost
    // selected while it handles the try.
    m_game.OnBoostTried(std::exchange(boost, {}), action->BoostSucceeded());
}

bool MatchGameStateProvider::ShouldTransitionToNextGrid() const {
    const GameObjectiveModel& objectives = *m_resolver->ObjectiveModel();
    // A level that is won stays on its grid, whatever could still follow.
    if (objectives.AllObjectivesMet() || !m_game.IsGridTransitionPossible()) return false;
    const GameObjectiveModel& transition = *m_resolver->TransitionObjectiveModel();
    // Transition goals, where a grid has them, decide alone: once they are met the game moves on,
    // even if the level's goals could still advance here.
    if (transition.Any()) return transition.AllObjectivesMet();
    // Without them the grid is left when no goal can advance. With one goal met and another that
    // collects a token not on the board, both answer false and the game moves on.
    return std::none_of(objectives.Objectives().begin(), objectives.Objectives().end(),
                        [this](const auto& objective) { return ObjectiveCanBeProgressed(*m_resolver, *objective); });
}

}  // namespace Velmora::MatchThree
