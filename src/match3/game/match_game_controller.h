#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "board/creation/grid_controller.h"
#include "board/creation/level_data.h"
#include "board/play/board_view_interfaces.h"
#include "board/play/match_game_state_provider.h"
#include "board/solvers/idle_hint_controller.h"
#include "board/solvers/idle_match.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "core/utils/event_notifier.h"
#include "engine/base/container.h"
#include "match3/game/board_locking_system.h"
#include "match3/game/board_worker.h"
#include "match3/game/hero_mode.h"
#include "match3/game/token_whitelist_system.h"

namespace Velmora::MatchThree {

class MatchGameController;

// The game that is played at the moment, for those who live longer than a match.
class MatchGameControllerProvider {
public:
    engine::Event<MatchGameController*> OnMatchGameControllerChanged;

    // None between matches.
    MatchGameController* Current() const { return m_matchGameController; }
    void SetMatchGameController(MatchGameController* controller) {
        m_matchGameController = controller;
        OnMatchGameControllerChanged.Raise(controller);
    }

private:
    MatchGameController* m_matchGameController = nullptr;
};

// One match-three game: it makes the level's boards, lets a worker resolve them after each move, hands the steps to the
// board's picture as they come, and announces how the level ends once the player has seen it. Main thread only; what it
// overrides of IMatchGame runs on the worker.
class MatchGameController final : public engine::Tracked,
                                  public Grid::IIdleMatch,
                                  public Grid::IBoardInput,
                                  public engine::IUpdatable,
                                  private IMatchGame {
public:
    MatchGameController(Grid::GridController& gridController,
                        Grid::IGridViewControllerFactory& gridViewControllerFactory,
                        TokenWhitelistSystem& tokenWhitelistSystem, const HeroModeSettings& heroModeSettings,
                        ISceneRemoteSettingsDataProvider& remoteSettings, EventNotifier& eventNotifier,
                        Grid::BoardIdleAnimationService& boardIdleAnimationService,
                        Grid::IdleHintController& idleHintController,
                        MatchGameControllerProvider& matchGameControllerProvider,
                        const BoardLockingSystem& boardLockingSystem);
    ~MatchGameController() override { ShutDown(); }

    // The level is over, and the player has seen all of it. A lost level may be lost with a way on:
    // ContinueGameWithMoves takes it up again.
    engine::Event<> OnLevelWonEvent;
    engine::Event<bool> OnLevelLostEvent;
    engine::Event<> OnLevelQuitEvent;
    // Everything that followed a move was shown.
    engine::Event<> OnResolutionPlaybackCompleteEvent;
    // A boost was tried on the board; the flag tells whether it worked.
    engine::Event<const std::string&, bool> OnBoostTriedEvent;
    // The board is ready for the boost that was picked; these cells can be its target.
    engine::Event<const std::string&, const std::vector<Grid::GridIndex>&> OnBoostReadyEvent;
    engine::Event<> HeroModeEndedEvent;

    // Throws, naming what is wrong and where, when the level can't be played. Its moves may be other than the file
    // says: those that are asked for here (0 for no limit), or else those that the operators have given it. The extra
    // moves help a player who is stuck; what is asked for stays as it is.
    void LoadLevel(const LevelDataDefs::RawLevelData& level, const std::string& fileName, std::optional<int> moves = {},
                   int extraMoves = 0);
    void OnBoardBecameVisible() { OnBoardBecameVisibleEvent.Raise(); }
    void Update() override;

    // Off until the level's introduction is over, and during ceremonies.
    bool InputEnabled = false;
    bool OnTapped(const Grid::GridTapActionData& tap) override;
    bool OnDoubleTapped(const Grid::GridTapActionData& tap) override;
    bool OnDragged(const Grid::GridDragActionData& drag) override;
    // Whether this cell may be touched in this way now.
    bool IsValidMove(Grid::GridIndex index, MoveType moveType) const;

    // In-game boosts: looked at, and ready for the next tap. An empty id puts both away.
    void OnBoostFocused(const std::string& boostID);
    void OnBoostSelected(const std::string& boostID);
    // For this level. The callback comes when it is so.
    void MarkBoostUnlimited(const std::string& boostID, std::function<void()> onMarked = {});
    bool IsBoostUnlimited(const std::string& boostID) const {
        return m_board.resolver && m_board.resolver->RuleContainer().IsBoostUnlimited(boostID);
    }
    // That may come onto the board from above.
    int NumberOfTokenColours() const {
        return m_board.resolver ? m_board.resolver->RuleContainer().GetNumberDistributedColouredTokens() : 0;
    }
    // What the player chose before the level turns into special tokens as soon as the board rests.
    void PlacePreGameBoosts(std::vector<std::string> boostIDs) { PlacePreGameBoosts(std::move(boostIDs), {}); }
    // The same, but whoever wants to show where they come from learns which pieces they replace, and the board stands
    // still until he says so.
    using PiecesChosen = std::function<void(const std::vector<NumericID>& pieces)>;
    void PlacePreGameBoosts(std::vector<std::string> boostIDs, PiecesChosen onChosen);
    void ShowPlacedBoosts();
    // Changes nothing in a level that doesn't count them.
    void AddMoves(int numberOfMoves);

    void ContinueGameWithMoves(int numberOfMoves);
    // For those who look for faults: the level is over as soon as the board rests. One without a count of moves can't
    // be lost.
    void ForceLevelWin();
    void ForceLevelLose();

    // After a win, the moves that are left turn into special tokens that go off by themselves. The action runs once at
    // the end, which a tap brings about early.
    void RequestHeroMode(std::function<void()> onComplete);
    void SkipHeroMode();

    void OnQuit();
    // Lets go of the board; nothing is announced any more.
    void ShutDown();

    // Nothing moves, and nothing is about to.
    bool IsAtRest() const { return m_board.view && !m_shouldResolve && !IsBoardAtWork() && !HasIncompleteActions(); }
    // None before the level is loaded.
    GameStateModel* StateModel() const { return m_stateModel.get(); }
    Grid::IGridViewController* GridViewController() const { return m_board.view.get(); }
    const LevelDataDefs::RawLevelData& RawLevelData() const { return m_level; }
    // What any win is worth in coins.
    int HeroModeBaseCoins() const { return m_settings->heroModeBaseRewardValue; }
    // What this win is worth; 0 before it. Final when hero mode has ended.
    int HeroModeCoins() const { return m_heroModeRewards ? m_heroModeRewards->GetCurrentCashInValue() : 0; }

    Grid::GridResolver* Resolver() const override { return m_board.resolver.get(); }
    const engine::Tracked* GridView() const override { return m_board.view ? m_board.view->GridView() : nullptr; }
    bool HasIncompleteActions() const override { return m_board.view && m_board.view->IsPlaying(); }
    bool IsHeroModeActive() const override { return m_isHeroModeActive; }
    bool IsHintDisabled() const override { return m_settings->IsSwitchActive("DisableHint"); }
    bool IsGravityIdleDisabled() const { return m_settings->IsSwitchActive("DisableGravityIdle"); }
    void PlayIdleHint(const Grid::GridEntity& entity, engine::Vec3 ripple, bool shouldOffset,
                      bool shouldPlayAudio) override;

private:
    // The view shows the resolver's board, and so it goes first.
    struct Board {
        std::shared_ptr<Grid::GridResolver> resolver;
        std::unique_ptr<Grid::IGridViewController> view;
    };

    bool IsGridTransitionPossible() const override { return m_hasNextGrid; }
    bool HasPreGameBoosts() const override { return !m_preGameBoosts.empty(); }
    std::vector<std::string> TakePreGameBoosts() override { return std::exchange(m_preGameBoosts, {}); }
    void OnBoardSettled(Grid::GridResolver& resolver) override;
    void OnBoostTried(const std::string& boostID, bool wasUsed) override { m_triedBoost.emplace(boostID, wasUsed); }
    void SetupHeroMode(Grid::GridResolver& resolver) override {
        HeroModeActions::SetupHeroMode(resolver, m_heroModeSettings);
    }
    void ConvertMovesToSpecials(Grid::GridResolver& resolver) override;
    void OnEntityActivated(Grid::GridResolver& resolver, const Grid::GridEntity& entity) override;

    void StartGrid(std::size_t index);
    void FinishSliding();
    void ShowNewSteps();
    void Show(const Grid::StagesToShow& steps);
    bool HoldsBack(const Grid::StagesToShow& steps);
    void ResolveIfRequested();
    void OnPlaybackComplete();
    void AnnounceOutcome();
    void OnLevelWon();
    void PlayNextHeroModeStep();
    void EndHeroMode();

    bool CanTakeMove() const;
    // The same as IsValidMove for one that the player makes.
    bool TakesMove(Grid::GridIndex index, MoveType moveType);
    bool AcceptMove(const std::function<bool(Grid::GridResolver&)>& handInput);
    // Runs it now, or as soon as the worker has left the board.
    void WhenBoardRests(std::function<void()> work);
    bool IsBoardAtWork() const { return m_isResolving || !m_worker.IsIdle(); }

    Grid::GridController& m_gridController;
    Grid::IGridViewControllerFactory& m_gridViewControllerFactory;
    TokenWhitelistSystem& m_tokenWhitelistSystem;
    const HeroModeSettings& m_heroModeSettings;
    EventNotifier& m_eventNotifier;
    Grid::BoardIdleAnimationService& m_boardIdleAnimationService;
    Grid::IdleHintController& m_idleHintController;
    MatchGameControllerProvider& m_matchGameControllerProvider;
    const BoardLockingSystem& m_boardLockingSystem;
    const std::unique_ptr<MatchThreeGameSettingsModel> m_settings;
    const std::unique_ptr<MatchThreeDifficultySettingsModel> m_difficultySettings;

    LevelDataDefs::RawLevelData m_level;
    std::vector<Grid::GridLoader::RawGridData> m_grids;
    std::size_t m_gridIndex = 0;
    std::atomic<bool> m_hasNextGrid = false;
    std::unique_ptr<GameStateModel> m_stateModel;
    std::unique_ptr<GameStateController> m_gameStateController;
    std::unique_ptr<MatchGameStateProvider> m_states;
    Board m_board;
    Board m_leavingBoard;  // still slides out of the picture
    bool m_isSliding = false;

    bool m_shouldResolve = false;  // somebody asked for it
    bool m_isResolving = false;    // from the start of the worker until its last steps were handed on
    bool m_isShowing = false;      // from there until the player has seen everything
    bool m_followsMove = false;
    bool m_hasFailed = false;  // the last resolution broke off; the next move takes the board up again
    bool m_anythingChanged = false;
    std::vector<std::function<void()>> m_afterResolution;
    std::optional<std::pair<std::string, bool>> m_triedBoost;  // both the worker's until it has left the board
    std::vector<std::string> m_preGameBoosts;
    PiecesChosen m_onPiecesChosen;
    std::optional<Grid::StagesToShow> m_heldSteps;  // until somebody has shown where the boosts come from

    bool m_isOver = false;  // the end was announced
    bool m_isShutDown = false;
    bool m_isQuitting = false;
    std::atomic<bool> m_isHeroModeActive = false;
    std::function<void()> m_onHeroModeComplete;
    std::unique_ptr<HeroModeRewardTracker> m_heroModeRewards;

    BoardWorker m_worker;  // last, so that it stops before anything it works on goes
};

}  // namespace Velmora::MatchThree
