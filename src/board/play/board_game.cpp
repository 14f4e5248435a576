/*
 * Plays a level without showing it. A constructor turns the level into goals, a loss condition and
 * a queue of later boards, then starts the first one. Each input goes to the resolver first, and
 * PlayInput then has Resolve run the board until it rests. If the game then waits for another
 * grid, Resolve carries the goals over and goes on with the next board from the queue. The state
 * model and the states last for the whole game, while the resolver is replaced with each board.
 */
#include "board/play/board_game.h"

#include "board/objectives/level_objectives.h"
#include "board/rules/grid_utils.h"
#include "board/solvers/gravity_model.h"

namespace Velmora::Grid {

namespace {

// A board without goals plays on for ever.
GameObjectiveModel ObjectivesOf(const BoardLevel& level) {
    // Also empty when every objective of the level was left out as unplayable, so such a level
    // gets the endless goal, too.
    GameObjectiveModel objectives = LevelDataUtils::BuildObjectiveModel(level.objectives);
    if (objectives.Any()) return objectives;
    GameObjectiveModel::ObjectiveList endless;
    endless.push_back(std::make_unique<GameObjectiveDefs::HeroModeObjective>(NumericID(), ""));
    return GameObjectiveModel(std::move(endless));
}

// Zero and negative counts both mean no limit; MovesLeft then reports 0 although the game goes on.
std::unique_ptr<MatchThree::ILossCondition> LossConditionOf(const BoardLevel& level) {
    if (level.moves > 0) return std::make_unique<MatchThree::LossConditionMoveCount>(level.moves);
    return std::make_unique<MatchThree::LossConditionUnlimited>();
}

}  // namespace

BoardGame::BoardGame(const TextResourceLoader& resources, const BoardLevel& level, std::int64_t seed)
    : BoardGame(std::make_shared<BoardServices>(resources, std::make_shared<RandomNumberProvider>(seed)), level, seed) {
}

BoardGame::BoardGame(std::shared_ptr<BoardServices> services, const BoardLevel& level, std::int64_t seed)
    : m_services(std::move(services)),
      m_nextGrids(level.nextGrids.begin(), level.nextGrids.end()),
      m_stateModel(ObjectivesOf(level), LossConditionOf(level)),
      m_gameStateController(m_stateModel),
      m_states(m_gameStateController, *this) {
    // Has to come before StartGrid: it disposes the grid controller and resets the entity factory
    // with which the first board is made.
    m_services->BeginAnew(seed);
    StartGrid(level.grid);
}

BoardGame::~BoardGame() = default;

// The states are told last, because they are handed the resolver that the line before has just put
// in place.
void BoardGame::StartGrid(const GridLoader::RawGridData& grid) {
    m_resolver = m_services->gridController.CreateGrid(m_gameStateController, grid);
    m_states.OnNewGrid(*m_resolver);
}

// Calls itself once for each further board. Taking front() needs a queue that isn't empty, which
// the states can ask through IsGridTransitionPossible.
void BoardGame::Resolve() {
    MatchThree::MatchGameResolutionActions::ResolveToRest(*m_resolver, [](bool) { return true; });
    if (CurrentStateID() != MatchThree::MatchGameStateProvider::k_stateIDWaitForTransitionToNextGrid) return;
    // Must happen before StartGrid, which replaces the resolver that holds these goals.
    m_stateModel.SetObjectiveModel(*m_resolver->ObjectiveModel());
    const GridLoader::RawGridData grid = std::move(m_nextGrids.front());
    // Popped before the new board starts, so that IsGridTransitionPossible already speaks of the
    // boards after it: with one board queued, it answers false from here on.
    m_nextGrids.pop_front();
    StartGrid(grid);
    Resolve();
}

// Collects two kinds of holes: free cells that spawn entities, and free cells next to a piece that
// could fall into them. A cell that is both is listed twice.
std::vector<GridIndex> BoardGame::FindHoles() const {
    const GridRuleContainer& container = m_resolver->RuleContainer();
    const GridEntityModel& model = m_resolver->CurrentModel();
    const GravityModel& gravity = m_resolver->GravityModel();
    const auto holds = [&](GridIndex index, GridEntityRuleID rule) {
        return container.GetGridEntityAtIndexWithRule(model, index, rule) != nullptr;
    };
    const auto isFree = [&](GridIndex index) {
        return holds(index, GridEntityRuleID::IsBoardTile) && !holds(index, GridEntityRuleID::BlocksMove);
    };
    std::vector<GridIndex> holes;
    for (const GridIndex index : m_resolver->Layout().GridIndices()) {
        if (isFree(index) && holds(index, GridEntityRuleID::SpawnsEntities)) holes.push_back(index);
        GridIndex below;
        // "Below" follows the gravity of the cell itself and need not be the next lower row.
        // Without a neighbour there, or with one that isn't free, nothing can fall.
        if (!gravity.TryGetGridIndexInDirection(index, gravity.AllGravityData()[index].gravityDirection, below) ||
            !isFree(below))
            continue;
        const GridEntity* piece =
            container.GetGridEntityAtIndexWithRule(model, index, GridEntityRuleID::FallsWithGravity);
        // A wall between the two cells holds the piece up, so the free cell behind it is no hole.
        // Pieces over several cells are passed over, as one free cell doesn't prove that they can
        // fall.
        const bool isWalled = GridUtils::CheckRuleAppliesBetweenGridIndices(
            GridEntityRuleID::BlocksMoveBetweenGridIndices, index, below, *m_resolver);
        if (piece && !piece->MultiCell() && !isWalled) holes.push_back(below);
    }
    return holes;
}

// Expects that the input has been handed to the resolver already. The flag is cleared so that an
// earlier move doesn't count again; only what sets it during Resolve makes this a move.
bool BoardGame::PlayInput() {
    m_stateModel.PlayerPerformedMove = false;
    Resolve();
    return m_stateModel.PlayerPerformedMove;
}

// A swap is a drag by one cell, hence the same index as neighbour and as target. Whether that cell
// lies on the board isn't checked here.
bool BoardGame::Swap(GridIndex from, Direction direction) {
    const GridIndex to = from + m_resolver->Layout().GetCoordinateOffsetFromDirection(direction);
    m_resolver->HandlePlayerInputDrag(
        {.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
    return PlayInput();
}

bool BoardGame::Tap(GridIndex index) {
    m_resolver->HandlePlayerInputTap({.gridIndex = index});
    return PlayInput();
}

bool BoardGame::DoubleTap(GridIndex index) {
    m_resolver->HandlePlayerInputDoubleTap({.gridIndex = index});
    return PlayInput();
}

}  // namespace Velmora::Grid
