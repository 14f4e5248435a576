/*
 * Ties the run of steps to the rules, the objectives and the player's input. Initialize makes the
 * first step and has to come before steps are advanced, discarded or reverted. Input takes a path
 * of its own: the handlers overwrite one waiting slot under m_inputLock, and TakeInput empties it.
 * DiscardResolutionHistory and RevertResolutionHistoryToStageIndex both replace the whole run by
 * one that starts from a single step.
 */
#include "board/resolution/grid_resolver.h"

#include <algorithm>

#include "board/creation/grid_layering_provider.h"
#include "board/rules/grid_rule_container.h"
#include "board/rules/rule_runner.h"
#include "board/solvers/objective_resolver.h"
#include "board/solvers/spawner_configuration_set_controller.h"

namespace Velmora::Grid {

GridResolver::GridResolver(IGameStateController& gameStateController, std::shared_ptr<GridRuleContainer> ruleContainer,
                           Grid::GridEntityFactory& gridEntityFactory, GridLayoutProvider& layoutProvider,
                           Settings settings)
    : m_gameStateController(gameStateController),
      m_ruleContainer(std::move(ruleContainer)),
      m_gridEntityFactory(gridEntityFactory),
      m_layoutProvider(layoutProvider),
      m_settings(settings) {}

// Defined here because the header only declares GridLayeringProvider, and the unique_ptr needs the
// complete type to delete it.
GridResolver::~GridResolver() = default;

Grid::GravityModel& GridResolver::GravityModel() const { return m_ruleContainer->GravityModel(); }

// Destroys the layering set before, so pointers from TokenLayering must not be kept across this
// call.
void GridResolver::SetTokenLayering(std::unique_ptr<GridLayeringProvider> layering) {
    m_tokenLayering = std::move(layering);
}

// Gives null before Initialize, where CurrentResolutionStage may not be called. The model belongs
// to one step, so fetch it again after advancing.
GameObjectiveModel* GridResolver::ObjectiveModel() const {
    return m_resolution ? &CurrentResolutionStage().ObjectiveModel() : nullptr;
}

GameObjectiveModel* GridResolver::TransitionObjectiveModel() const {
    return m_resolution ? &CurrentResolutionStage().TransitionObjectiveModel() : nullptr;
}

void GridResolver::InitializeBoardTileRules(const GridEntityModel& gridEntityModel) {
    m_ruleContainer->InitializeBoardTileRules(gridEntityModel);
}

void GridResolver::Initialize(const GameObjectiveModel& objectives, const GameObjectiveModel& transitionObjectives,
                              const GridEntityModel& gridEntityModel, std::shared_ptr<RandomNumberProvider> rng) {
    // An earlier run is destroyed before the arguments are read, so they must not live in a step
    // that only that run holds. The rules are told afterwards, when there is a step for them to
    // look at.
    m_resolution.emplace(objectives, transitionObjectives, gridEntityModel, std::move(rng));
    m_ruleContainer->OnStageAdvance(*this);
}

void GridResolver::AdvanceStage() { GridRuleUtils::AdvanceStage(*m_ruleContainer, *this); }

void GridResolver::UpdateObjectiveProgress() {
    GridResolutionStage& stage = CurrentResolutionStage();
    ObjectiveResolver::EvaluateObjectives(*m_ruleContainer, stage.ObjectiveModel(), *this, stage);
    ObjectiveResolver::EvaluateObjectivesModel(*m_ruleContainer, stage.TransitionObjectiveModel(), stage);
}

void GridResolver::DiscardResolutionHistory() {
    // The marks last for one run; without this, an action marked in the last move would be skipped
    // in the next one as well.
    m_skipActions.clear();
    // The last step may still be on the screen: a board at rest goes on from a copy. One whose steps were cut back has
    // changes that are still to be made.
    std::shared_ptr<GridResolutionStage> last = AllResolutionStages().back();
    // The copy starts without records and with its input flags cleared. It refuses nothing either,
    // as a step without changes has removed no entity.
    if (!last->AnyEntitiesChanged()) last = std::make_shared<GridResolutionStage>(*last);
    m_resolution = GridResolution(std::move(last));
    for (const auto& [name, spawnerSet] : m_ruleContainer->SpawnerConfigurationSetControllers())
        spawnerSet->StartNewResolution();
}

void GridResolver::RevertResolutionHistoryToStageIndex(int stageIndex) {
    const GridResolution::Stages& stages = AllResolutionStages();
    // With five steps, 0 to 3 are valid; 4 is the last step and changes nothing. The test for
    // negative values must precede the cast to an unsigned index.
    if (stageIndex < 0 || stageIndex >= static_cast<int>(stages.size()) - 1) return;
    // The pointer is copied first because the list it comes from belongs to the run being
    // replaced. The step keeps its records.
    m_resolution = GridResolution(std::shared_ptr(stages[static_cast<std::size_t>(stageIndex)]));
}

bool GridResolver::ShouldSkipAction(std::string_view name) const {
    return std::find(m_skipActions.begin(), m_skipActions.end(), name) != m_skipActions.end();
}

bool GridResolver::HandlePlayerInputTap(GridTapActionData tap) { return SetInput({.tapActionData = tap}); }
bool GridResolver::HandlePlayerInputDoubleTap(GridTapActionData tap) { return SetInput({.doubleTapActionData = tap}); }
bool GridResolver::HandlePlayerInputDrag(GridDragActionData drag) { return SetInput({.dragActionData = drag}); }
bool GridResolver::HandleAutoAction() { return SetInput({.autoAction = true}); }

// Replaces the whole slot, so a drag that follows a waiting tap leaves only the drag. True means
// that the input was stored, not that a move came of it.
bool GridResolver::SetInput(PendingInput input) {
    const std::lock_guard lock(m_inputLock);
    m_pendingInput = input;
    return true;
}

bool GridResolver::ReceivedPlayerInput() const {
    const std::lock_guard lock(m_inputLock);
    return m_pendingInput.Any();
}

PendingInput GridResolver::TakeInput() {
    const std::lock_guard lock(m_inputLock);
    return std::exchange(m_pendingInput, {});
}

// A move that waits for more input counts as none here, just like a failure. The pointer leads
// into m_playerAction and must not be kept across SetPlayerActionData.
const PlayerInputActionData* GridResolver::SuccessfulPlayerAction() const {
    const PlayerInputActionData* action = PlayerAction();
    return action && (action->RegularSucceeded() || action->BoostSucceeded()) ? action : nullptr;
}

void GridResolver::SetPlayerActionResult(PlayerInputResult result) {
    if (m_playerAction) m_playerAction->result = result;
}

}  // namespace Velmora::Grid
