/*
 * Drives a level as a loop of resolutions: input and other requests set m_shouldResolve,
 * ResolveIfRequested starts the worker once it is free, and ShowNewSteps passes its batches of
 * stages to the view. The last batch swaps m_isResolving for m_isShowing, which holds until the
 * view stops playing. OnPlaybackComplete then chooses what follows: the next hero mode step, the
 * next grid, or the announcement of a win or a loss. Main-thread work that must not meet the
 * worker on the board is queued through WhenBoardRests. LoadLevel has to come first, since it
 * makes the models and the first board; after ShutDown there is no view, and Update returns at
 * once.
 */
#include "match3/game/match_game_controller.h"

#include <algorithm>

#include <fmt/format.h>

#include "autotest/hooks/game_hooks.h"
#include "board/objectives/level_objectives.h"
#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::MatchThree {

namespace {

using States = MatchGameStateProvider;

std::unique_ptr<ILossCondition> MakeLossCondition(const LevelDataDefs::RawModeData& mode, const std::string& source) {
    const auto type = engine::EnumFromName<LossConditionType>(mode.type);
    if (!type)
        throw engine::DataError(fmt::format("{}: Failed to parse loss condition of type \"{}\"", source, mode.type));
    // An unlimited level gets no move count, so StateModel()->MoveCount() has to be checked for
    // null before use. Every other type that parses is treated as a count of moves.
    if (*type == LossConditionType::Unlimited) return std::make_unique<LossConditionUnlimited>();
    return std::make_unique<LossConditionMoveCount>(mode.moves);
}

// The cells that entities of this kind cover at the start, on all boards.
int CountCells(const std::vector<Grid::GridLoader::RawGridData>& grids, const Grid::GridEntityData& kind) {
    std::size_t count = 0;
    const auto add = [&](const std::vector<Grid::GridLoader::RawGridEntityData>& entities) {
        for (const auto& entity : entities) {
            // Adds cells, not entities: one piece that covers four cells counts as 4. Tiles and
            // tokens are both searched, so a cell with a match in each counts twice.
            if (Grid::GridUtils::HaveCommonProperties(Grid::GridLoader::CreateEntityDataFromRawData(entity), kind))
                count += entity.gridIndices.size();
        }
    };
    for (const auto& grid : grids) {
        add(grid.tiles);
        add(grid.tokens);
    }
    return static_cast<int>(count);
}

GameObjectiveModel MakeObjectives(const LevelDataDefs::RawLevelData& level,
                                  const std::vector<Grid::GridLoader::RawGridData>& grids, const std::string& source) {
    // Throws for a level without objectives. A spread objective starts with the cells that its
    // entity covers already, summed over all grids: 3 on the first and 5 on the second give a
    // progress of 8.
    GameObjectiveModel objectives = LevelDataUtils::BuildObjectiveModel(level.objectives);
    if (!objectives.Any()) throw engine::DataError(fmt::format("{}: the level has no objectives", source));
    for (const auto& objective : objectives.Objectives()) {
        if (auto* spread = dynamic_cast<GameObjectiveDefs::SpreadGridEntityObjective*>(objective.get())) {
            spread->SetProgress(CountCells(grids, spread->Entity()));
        }
    }
    return objectives;
}

}  // namespace

MatchGameController::MatchGameController(
    Grid::GridController& gridController, Grid::IGridViewControllerFactory& gridViewControllerFactory,
    TokenWhitelistSystem& tokenWhitelistSystem, const HeroModeSettings& heroModeSettings,
    ISceneRemoteSettingsDataProvider& remoteSettings, EventNotifier& eventNotifier,
    Grid::BoardIdleAnimationService& boardIdleAnimationService, Grid::IdleHintController& idleHintController,
    MatchGameControllerProvider& matchGameControllerProvider, const BoardLockingSystem& boardLockingSystem)
    : m_gridController(gridController),
      m_gridViewControllerFactory(gridViewControllerFactory),
      m_tokenWhitelistSystem(tokenWhitelistSystem),
      m_heroModeSettings(heroModeSettings),
      m_eventNotifier(eventNotifier),
      m_boardIdleAnimationService(boardIdleAnimationService),
      m_idleHintController(idleHintController),
      m_matchGameControllerProvider(matchGameControllerProvider),
      m_boardLockingSystem(boardLockingSystem),
      m_settings(remoteSettings.GetSettingsData<MatchThreeGameSettingsModel>()),
      m_difficultySettings(remoteSettings.GetSettingsData<MatchThreeDifficultySettingsModel>()) {}

void MatchGameController::LoadLevel(const LevelDataDefs::RawLevelData& level, const std::string& fileName,
                                    std::optional<int> moves, int extraMoves) {
    // Works on a copy, which is changed before the grids and the loss condition are made from it.
    // With 20 moves in the file and 3 extra, the level has 23; an override of 15 makes it 18; a
    // caller who asks for 10 gets 10.
    m_level = level;
    m_level.mode.moves += extraMoves;
    const DifficultySetting* setting = m_difficultySettings->FindOverride(fileName);
    // An override without a limit becomes 0, which the next block turns into Unlimited, whatever
    // the extra moves are.
    if (!moves && setting) moves = setting->hasMovesLimit ? setting->movesOverride + extraMoves : 0;
    if (moves) {
        m_level.mode.type = engine::EnumName(*moves > 0 ? LossConditionType::MoveCount : LossConditionType::Unlimited);
        m_level.mode.moves = *moves;
    }
    m_grids = MatchGameDataDefs::LoadGameplayData(m_level, fileName);
    // Bad objectives or a bad loss condition throw here, before the services and the provider
    // further down have been given this controller.
    m_stateModel = std::make_unique<GameStateModel>(MakeObjectives(m_level, m_grids, fileName),
                                                    MakeLossCondition(m_level.mode, fileName));
    m_gameStateController = std::make_unique<GameStateController>(*m_stateModel);
    m_states = std::make_unique<MatchGameStateProvider>(*m_gameStateController, static_cast<IMatchGame&>(*this));
    StartGrid(0);
    // Registered only after StartGrid, so that whoever is told of the match finds a resolver and a
    // view in place.
    m_boardIdleAnimationService.SetMatch(this);
    m_idleHintController.SetMatch(this);
    m_matchGameControllerProvider.SetMatchGameController(this);
    LET_TESTS_CALL(this);
}

void MatchGameController::StartGrid(std::size_t index) {
    m_gridIndex = index;
    // With three grids, index 1 still has a next one (2 < 3) and index 2 has none (3 < 3 is
    // false). The worker reads this flag through IsGridTransitionPossible, so it is set before the
    // new board is resolved.
    m_hasNextGrid = index + 1 < m_grids.size();
    std::shared_ptr<Grid::GridResolver> resolver = m_gridController.CreateGrid(*m_gameStateController, m_grids[index]);
    m_states->OnNewGrid(*resolver);
    // The first grid has no board to push out and appears without sliding. Later the old board
    // moves to m_leavingBoard, which keeps its resolver alive for as long as its view is still on
    // the way out.
    m_isSliding = m_board.view != nullptr;
    if (m_isSliding) {
        m_board.view->SlideOut();
        m_leavingBoard = std::move(m_board);
    }
    m_idleHintController.ClearHintedMove();
    m_board.resolver = std::move(resolver);
    m_board.view = m_gridViewControllerFactory.Create(*m_board.resolver, *this);
    if (m_isSliding) m_board.view->SlideIn();
    // A new board is resolved once without any move, so that it can settle before the player's
    // first turn.
    m_shouldResolve = true;
    OnNewGridEvent.Raise();
}

void MatchGameController::Update() {
    if (!m_board.view) return;
    // The order matters: new steps are shown before the view is asked whether it has finished, and
    // a resolution requested by the playback handlers, such as a hero mode step, still starts in
    // this frame.
    FinishSliding();
    ShowNewSteps();
    m_boardIdleAnimationService.Update(engine::Time::Delta());
    // Whoever hears what happened may shut the game down.
    if (m_board.view && m_isShowing && !m_board.view->IsPlaying()) OnPlaybackComplete();
    if (m_board.view) ResolveIfRequested();
}

void MatchGameController::FinishSliding() {
    // Waits for both boards, the one coming in and the one going out. CanTakeMove refuses input
    // until then.
    if (!m_isSliding || m_board.view->IsSliding() || m_leavingBoard.view->IsSliding()) return;
    m_isSliding = false;
    m_leavingBoard.view.reset();
    m_leavingBoard.resolver.reset();
    m_eventNotifier.NotifyListeners("OnNewGrid");
}

void MatchGameController::ResolveIfRequested() {
    // The request stays set while the board is at work, and a later Update tries again.
    if (!m_shouldResolve || IsBoardAtWork()) return;
    m_shouldResolve = false;
    // A move can be made while the last one is still being shown. Its pending OnPlaybackComplete
    // is dropped here and comes once, after the new steps have been played too.
    m_isShowing = false;
    m_hasFailed = false;
    m_anythingChanged = false;
    m_isResolving = true;
    OnResolutionBeganEvent.Raise();
    m_worker.Start(*m_board.resolver);
}

void MatchGameController::ShowNewSteps() {
    if (!m_isResolving || m_heldSteps) return;
    Grid::StagesToShow steps = m_worker.TakeSteps();
    // An empty batch is skipped unless it is the last one, because Show needs that one to end the
    // resolution.
    if (steps.stages.empty() && !steps.isLast) return;
    steps.followsMove = m_followsMove;
    if (!HoldsBack(steps)) Show(steps);
}

bool MatchGameController::HoldsBack(const Grid::StagesToShow& steps) {
    if (!m_onPiecesChosen) return false;
    std::vector<NumericID> pieces;
    for (const auto& stage : steps.stages) {
        for (const auto& boost : stage->PreGameBoostsTransformedEntities()) pieces.push_back(boost->entity->ID());
    }
    // There may be none that can be replaced.
    if (pieces.empty() && !steps.isLast) return false;
    // Stored before the callback runs, so that the callback may call ShowPlacedBoosts at once. The
    // true returned below then keeps ShowNewSteps from showing the same batch a second time.
    m_heldSteps = steps;
    std::exchange(m_onPiecesChosen, nullptr)(pieces);
    return true;
}

void MatchGameController::ShowPlacedBoosts() {
    // Does nothing when no steps are held or the board is gone. Until this is called, ShowNewSteps
    // takes no further batches from the worker.
    if (const auto steps = std::exchange(m_heldSteps, std::nullopt); steps && m_board.view) Show(*steps);
}

void MatchGameController::Show(const Grid::StagesToShow& steps) {
    // Gathered over all batches of a resolution, since PlayNextHeroModeStep ends hero mode after
    // one that changed nothing.
    m_anythingChanged |= std::any_of(steps.stages.begin(), steps.stages.end(),
                                     [](const auto& stage) { return stage->AnyEntitiesChanged(); });
    m_board.view->Show(steps);
    if (!steps.isLast) return;

    // The flags change before any listener or queued work runs. Queued work may set m_followsMove
    // again, as OnBoostSelected does, and clearing it later would undo that.
    m_isResolving = false;
    m_isShowing = true;
    m_followsMove = false;
    if (const std::string failure = m_worker.TakeFailure(); !failure.empty()) {
        m_hasFailed = true;
        LogUtils::ErrorLog("The board could not be resolved: " + failure);
    }
    if (const auto boost = std::exchange(m_triedBoost, {})) OnBoostTriedEvent.Raise(boost->first, boost->second);
    // The list is emptied before it is run, so work that queues more work adds to a new list and
    // doesn't disturb this loop.
    for (const auto& work : std::exchange(m_afterResolution, {})) work();
    OnResolutionCompleteEvent.Raise();
}

void MatchGameController::OnPlaybackComplete() {
    m_isShowing = false;
    m_eventNotifier.NotifyListeners("OnMatchThreeBoardSettle");
    OnResolutionPlaybackCompleteEvent.Raise();
    // A listener may have shut the game down or asked for another resolution. In the second case
    // the outcome waits for the end of that one.
    if (!m_board.view || m_shouldResolve) return;
    if (m_isHeroModeActive) PlayNextHeroModeStep();
    else if (!m_isOver) AnnounceOutcome();
}

void MatchGameController::AnnounceOutcome() {
    const std::string state = m_gameStateController->CurrentStateID();
    if (state == States::k_stateIDLevelWon) return OnLevelWon();
    if (state == States::k_stateIDLevelLost || state == States::k_stateIDLevelLostPlayOn) {
        // Set before the event, because ContinueGameWithMoves does nothing unless the level is
        // over, and a listener may call it straight away.
        m_isOver = true;
        return OnLevelLostEvent.Raise(state == States::k_stateIDLevelLostPlayOn);
    }
    if (state != States::k_stateIDWaitForTransitionToNextGrid) return;
    // Takes over the objectives as they stand on this board before StartGrid replaces the resolver
    // that holds them.
    m_stateModel->SetObjectiveModel(*m_board.resolver->ObjectiveModel());
    StartGrid(m_gridIndex + 1);
}

void MatchGameController::OnLevelWon() {
    m_isOver = true;
    RandomNumberProvider random;
    // Made before the event, so listeners can already read HeroModeCoins, and while the remaining
    // moves are not yet converted. Its existence also marks the level as won for OnQuit and
    // OnEntityActivated.
    m_heroModeRewards = std::make_unique<HeroModeRewardTracker>(*m_settings, m_stateModel->MovesRemaining(), random);
    OnLevelWonEvent.Raise();
}

bool MatchGameController::CanTakeMove() const {
    if (!m_board.view || !InputEnabled || m_isOver || m_isSliding || m_shouldResolve || IsBoardAtWork()) return false;
    if (!m_board.view->IsReadyForInput()) return false;
    // After a failed resolution the state may not have come back to waiting for input, so a move
    // is taken regardless; otherwise the board would stay stuck.
    return m_hasFailed || m_gameStateController->CurrentStateID() == States::k_stateIDWaitForPlayerInput;
}

bool MatchGameController::IsValidMove(Grid::GridIndex index, MoveType moveType) const {
    // An enabled whitelist replaces the board lock altogether: a move it allows is accepted even
    // while the board is locked.
    const bool isAllowed = m_tokenWhitelistSystem.IsWhitelistEnabled()
                               ? m_tokenWhitelistSystem.IsMoveAllowed(index, moveType)
                               : m_boardLockingSystem.IsMoveAllowed();
    if (!isAllowed) return false;
    // A swap with nothing at all shows the player that it does not work.
    return !Grid::GridLayoutUtils::IsValidCoordinate(m_board.resolver->Layout(), index) || !m_board.view->IsBusy(index);
}

bool MatchGameController::TakesMove(Grid::GridIndex index, MoveType moveType) {
    if (IsValidMove(index, moveType)) return true;
    m_tokenWhitelistSystem.OnMoveRefused(index);
    return false;
}

bool MatchGameController::AcceptMove(const std::function<bool(Grid::GridResolver&)>& handInput) {
    // The resolver says whether the input calls for a resolution. The move counts as accepted
    // either way, and the resolution starts at once if the worker is free.
    m_shouldResolve = handInput(*m_board.resolver);
    m_followsMove = true;
    OnInputSucceeded.Raise();
    ResolveIfRequested();
    return true;
}

bool MatchGameController::OnTapped(const Grid::GridTapActionData& tap) {
    // Has to come before CanTakeMove, which refuses everything once the level is over, as it is
    // during hero mode.
    if (m_isHeroModeActive) {
        SkipHeroMode();
        return false;
    }
    if (!CanTakeMove() || !TakesMove(tap.gridIndex, MoveType::Tap)) return false;
    return AcceptMove([&](Grid::GridResolver& resolver) { return resolver.HandlePlayerInputTap(tap); });
}

bool MatchGameController::OnDoubleTapped(const Grid::GridTapActionData& tap) {
    if (!CanTakeMove() || !TakesMove(tap.gridIndex, MoveType::DoubleTap)) return false;
    return AcceptMove([&](Grid::GridResolver& resolver) { return resolver.HandlePlayerInputDoubleTap(tap); });
}

bool MatchGameController::OnDragged(const Grid::GridDragActionData& drag) {
    // Both cells of the swap must be allowed. The check stops at the first refusal, so the
    // whitelist system hears of one cell at most.
    if (!CanTakeMove() || !TakesMove(drag.StartIndex, MoveType::Drag) || !TakesMove(drag.AdjacentIndex, MoveType::Drag))
        return false;
    return AcceptMove([&](Grid::GridResolver& resolver) { return resolver.HandlePlayerInputDrag(drag); });
}

void MatchGameController::WhenBoardRests(std::function<void()> work) {
    // Without a board the work is dropped, and callbacks inside it never come. Only the worker
    // counts here: the work may run while the view is still playing, and it may run before this
    // call returns.
    if (!m_board.resolver) return;
    if (IsBoardAtWork()) m_afterResolution.push_back(std::move(work));
    else work();
}

void MatchGameController::OnBoostFocused(const std::string& boostID) {
    WhenBoardRests([this, boostID] {
        InGameBoostData& boost = m_board.resolver->RuleContainer().CurrentBoostData();
        boost.FocusedBoostID = boostID;
        boost.SelectedBoostID.clear();
    });
}

void MatchGameController::OnBoostSelected(const std::string& boostID) {
    WhenBoardRests([this, boostID] {
        Grid::GridRuleContainer& container = m_board.resolver->RuleContainer();
        container.CurrentBoostData().FocusedBoostID.clear();
        // The first piece of a swap is forgotten, and the board takes its mark off.
        if (container.SelectedEntityIDs().size() == 1)
            m_shouldResolve = m_followsMove = m_board.resolver->HandleAutoAction();
        // An empty id reaches SelectBoost too, which is how a picked boost is put away; only the
        // search for targets is left out.
        container.SelectBoost(boostID);
        if (boostID.empty()) return;
        std::vector<Grid::GridIndex> targets;
        for (const Grid::GridEntity* entity :
             container.GetEntitiesWithRule(InGameBoostActions::TargetRule(boostID), m_board.resolver->CurrentModel())) {
            targets.insert(targets.end(), entity->GridIndices().begin(), entity->GridIndices().end());
        }
        OnBoostReadyEvent.Raise(boostID, targets);
    });
}

void MatchGameController::MarkBoostUnlimited(const std::string& boostID, std::function<void()> onMarked) {
    WhenBoardRests([this, boostID, onMarked = std::move(onMarked)] {
        m_board.resolver->RuleContainer().MarkBoostAsUnlimited(boostID);
        if (onMarked) onMarked();
    });
}

void MatchGameController::PlacePreGameBoosts(std::vector<std::string> boostIDs, PiecesChosen onChosen) {
    if (boostIDs.empty()) return;
    WhenBoardRests([this, boostIDs = std::move(boostIDs), onChosen = std::move(onChosen)] {
        // The worker reads and empties this list without a lock, so it is written only while the
        // worker is off the board. A second call before the boosts are placed replaces the first
        // list.
        m_preGameBoosts = boostIDs;
        m_onPiecesChosen = onChosen;
        m_shouldResolve = true;
    });
}

void MatchGameController::AddMoves(int numberOfMoves) {
    WhenBoardRests([this, numberOfMoves] {
        if (m_stateModel->MoveCount()) m_stateModel->MoveCount()->AddMoves(numberOfMoves);
    });
}

void MatchGameController::ContinueGameWithMoves(int numberOfMoves) {
    if (!m_isOver || !m_board.view || m_gameStateController->CurrentStateID() != States::k_stateIDLevelLostPlayOn)
        return;
    m_stateModel->MoveCount()->AddMoves(numberOfMoves);
    // Lets moves be taken again, and lets the next outcome be announced.
    m_isOver = false;
    m_shouldResolve = true;
}

void MatchGameController::ForceLevelWin() {
    if (m_isOver) return;
    m_states->RequestWin();
    m_shouldResolve = true;
}

void MatchGameController::ForceLevelLose() {
    if (m_isOver || !m_stateModel || !m_stateModel->MoveCount()) return;
    // Takes away exactly what is left: with 7 moves remaining it adds -7. The loss is then
    // announced by the usual way through resolution and playback.
    m_stateModel->MoveCount()->AddMoves(-m_stateModel->MovesRemaining());
    m_shouldResolve = true;
}

void MatchGameController::RequestHeroMode(std::function<void()> onComplete) {
    m_onHeroModeComplete = std::move(onComplete);
    m_isHeroModeActive = true;
    // The last resolution may have changed nothing, and PlayNextHeroModeStep would then end hero
    // mode before its first step.
    m_anythingChanged = true;
    m_states->RequestHeroMode();
    PlayNextHeroModeStep();
}

void MatchGameController::PlayNextHeroModeStep() {
    // A step that breaks off or changes nothing would be followed by others like it.
    if (m_hasFailed || !m_anythingChanged ||
        m_gameStateController->CurrentStateID() == States::k_stateIDHeroModeComplete)
        return EndHeroMode();
    // Each step goes through the worker and the view like a move, and OnPlaybackComplete calls
    // this method again until one of the conditions above ends it.
    m_board.resolver->HandleAutoAction();
    m_shouldResolve = true;
}

void MatchGameController::SkipHeroMode() {
    if (!m_isHeroModeActive) return;
    // The worker stops before the view is frozen, and the cleared flags keep Update from starting
    // another step or reporting the end of a playback that was cut short.
    m_worker.Stop();
    m_shouldResolve = m_isResolving = m_isShowing = false;
    m_board.view->FinishRewardsAndFreeze();
    EndHeroMode();
}

void MatchGameController::EndHeroMode() {
    // Cleared first, so listeners no longer see hero mode as active. The callback is taken out
    // before it is called and so runs once; the rewards stay, and HeroModeCoins keeps its value.
    m_isHeroModeActive = false;
    HeroModeEndedEvent.Raise();
    if (const auto onComplete = std::exchange(m_onHeroModeComplete, {})) onComplete();
}

void MatchGameController::ConvertMovesToSpecials(Grid::GridResolver& resolver) {
    // Runs on the worker. A level without a move count has nothing to convert.
    if (!m_stateModel->MoveCount() || !m_heroModeRewards) return;
    HeroModeActions::ConvertMovesToSpecials(resolver, m_heroModeSettings, *m_stateModel->MoveCount(),
                                            *m_heroModeRewards);
}

void MatchGameController::OnEntityActivated(Grid::GridResolver& resolver, const Grid::GridEntity& entity) {
    if (m_heroModeRewards) HeroModeActions::ClaimRewardForEntity(resolver, entity, *m_heroModeRewards);
}

void MatchGameController::OnBoardSettled(Grid::GridResolver& resolver) {
    m_idleHintController.TryAddIdleAnimation(resolver);
}

void MatchGameController::PlayIdleHint(const Grid::GridEntity& entity, engine::Vec3 ripple, bool shouldOffset,
                                       bool shouldPlayAudio) {
    if (m_board.view) m_board.view->PlayIdleHint(entity, ripple, shouldOffset, shouldPlayAudio);
}

void MatchGameController::OnQuit() {
    // Who has won gives nothing up.
    if (m_heroModeRewards || std::exchange(m_isQuitting, true)) return;
    OnLevelQuitEvent.Raise();
}

void MatchGameController::ShutDown() {
    // The destructor calls this as well, so a second run must do nothing.
    if (std::exchange(m_isShutDown, true)) return;
    // Comes before the boards are released, because the worker uses the resolver.
    m_worker.Stop();
    m_heldSteps.reset();
    m_onPiecesChosen = nullptr;
    // A controller that never made a board was never registered, and must not clear the entry of
    // another match.
    if (m_board.resolver) {
        m_idleHintController.SetMatch(nullptr);
        m_boardIdleAnimationService.SetMatch(nullptr);
        m_matchGameControllerProvider.SetMatchGameController(nullptr);
    }
    // In each board the view goes before the resolver whose state it shows.
    for (Board* board : {&m_leavingBoard, &m_board}) {
        board->view.reset();
        board->resolver.reset();
    }
    m_gridController.Dispose();
}

}  // namespace Velmora::MatchThree
