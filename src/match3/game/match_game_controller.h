#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "board/creation/grid_controller.h"
#include "board/creation/level_data.h"
#include "board/play/grid_view_controller.h"
#include "board/play/match_game_state_provider.h"
#include "board/solvers/idle_hint_controller.h"
#include "board/solvers/idle_match.h"
#include "core/services/event_notifier.h"
#include "engine/base/container.h"
#include "match3/game/hero_mode.h"
#include "match3/game/token_whitelist_system.h"

namespace Velmora::MatchThree {

// One match-three game: it makes the level's boards, lets a worker resolve them after each move, hands the steps to the
// board's picture as they come, and announces how the level ends once the player has seen it. Main thread only; what it
// overrides of IMatchGame runs on the worker.
class MatchGameController final : public Grid::IIdleMatch, public Grid::IBoardInput, public engine::IUpdatable, private IMatchGame {
public:
    MatchGameController(Grid::GridController& gridController, Grid::IGridViewControllerFactory& gridViewControllerFactory,
                        TokenWhitelistSystem& tokenWhitelistSystem, const HeroModeSettings& heroModeSettings,
                        const ISceneRemoteSettingsDataProvider& remoteSettings, EventNotifier& eventNotifier,
                        Grid::IdleHintController* idleHintController);
    ~MatchGameController() override;

    // The level is over, and all of it was shown. Lost with a way on: ContinueGameWithMoves takes the game up again.
    engine::Event<> OnLevelWonEvent;
    engine::Event<bool> OnLevelLostEvent;
    engine::Event<> OnLevelQuitEvent;
    // Everything that followed a move was shown.
    engine::Event<> OnResolutionPlaybackCompleteEvent;
    // The coins that hero mode is worth so far.
    engine::Event<int> HeroModeCreditUpdated;

    // Throws, naming what is wrong and where, when the level can't be played.
    void LoadLevel(const LevelDataDefs::RawLevelData& rawLevelData, const std::string& source);
    void OnBoardBecameVisible() { OnBoardBecameVisibleEvent.Raise(); }
    void Update() override;

    // What the player's hand does; refused while the board has other things to do.
    bool InputEnabled = false;
    bool OnTapped(const Grid::GridTapActionData& tap) override;
    bool OnDoubleTapped(const Grid::GridTapActionData& tap) override;
    bool OnDragged(const Grid::GridDragActionData& drag) override;
    bool IsValidMove(Grid::GridIndex index, MoveType moveType) const;

    // In-game boosts: shown as chosen, ready for the next tap, or neither with an empty id.
    void OnBoostFocused(const std::string& boostID);
    void OnBoostSelected(const std::string& boostID);
    void MarkBoostUnlimited(const std::string& boostID);
    // A boost was tried; the flag tells whether it is used up.
    engine::Event<const std::string&, bool> OnBoostTriedEvent;

    // After a loss with a way on.
    void ContinueGameWithMoves(int numberOfMoves);
    // For those who look for faults: the board wins as soon as it rests.
    void ForceLevelWin();

    // After a win: the moves that are left turn into special tokens that go off. The action runs once at the end, which a
    // tap brings about early.
    void RequestHeroMode(std::function<void()> onComplete);
    void SkipHeroMode();

    void OnQuit();
    // Lets go of the board. Nothing is announced any more.
    void ShutDown();

    // None before the level is loaded.
    GameStateModel* StateModel() const { return m_stateModel.get(); }
    Grid::IGridViewController* GridViewController() const { return m_gridViewController.get(); }
    const LevelDataDefs::RawLevelData& RawLevelData() const { return m_rawLevelData; }
    const HeroModeRewardTracker* HeroModeRewards() const { return m_heroModeRewards.get(); }

    Grid::GridResolver* Resolver() const override { return m_resolver.get(); }
    const engine::Tracked* GridView() const override { return m_gridViewController ? m_gridViewController->GridView() : nullptr; }
    bool HasIncompleteActions() const override { return m_gridViewController && m_gridViewController->IsPlaying(); }
    bool IsHeroModeActive() const override { return m_isHeroModeActive; }
    bool IsHintDisabled() const override { return m_settings->IsSwitchActive("DisableHint"); }
    void PlayIdleHint(const Grid::GridEntity& entity, engine::Vec3 ripple, bool shouldOffset, bool shouldPlayAudio) override;

private:
    struct Work;
};

}  // namespace Velmora::MatchThree
