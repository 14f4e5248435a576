#pragma once

#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/effects/hero_mode_view.h"
#include "match3/flow/play_on_tracker.h"
#include "match3/game/match_attempt_recorder.h"
#include "match3/game/match_results.h"
#include "match3/levels/level_menu.h"
#include "match3/view/board_fader.h"
#include "match3/view/match3_ui_controller.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::MatchThree {

// What follows the end of a level, and the ways out of it: the feast after a win, some more moves for coins, another
// try for a heart, or back to where the player came from.
class LevelEnding : public engine::Component {
public:
    // The player wants to leave.
    void OnQuitPressed();
    void Leave();

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    static constexpr int k_numberOfMovesOnContinue = 5;
    static constexpr float k_silenceSeconds = 0.25f;  // until the board's sounds are gone

    void OnBackButtonPressed() { OnQuitPressed(); }
    // Takes the level out of the player's hands.
    void EndPlay();
    void OnLevelWon();
    engine::Routine OnHeroModeComplete();
    void OnLevelLost(bool isPlayOnRequested);
    void OfferToPlayOn();
    void ContinueGameWithMoves();
    // Gives up: the heart is gone, and the level may be begun again.
    void TryRestartLevel();
    void LaunchLevelSelectPopup();
    engine::Routine DeductLifeCeremony(int heartsBefore);
    engine::Routine QuitWhenBoardRests();
    void ConfirmQuit();
    void RestartLevel();
    void LaunchOutOfLivesPopup();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<Match3UIController> m_hud;
    engine::Ref<BoardFader> m_boardFader;
    engine::Ref<HeroModeView> m_heroModeView;
    float m_pauseAfterEnd = 0.5f;
    float m_pauseAfterHeroMode = 0.4f;  // the last coins are counted
    std::unique_ptr<PlayOnTracker> m_playOnTracker;
    bool m_isOver = false;
    bool m_isLeaving = false;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchResults> m_results;
    engine::Inject<MatchAttemptRecorder> m_attempt;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<ISceneRemoteSettingsDataProvider> m_remoteSettings;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<InputService> m_inputService;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<BackgroundMusicDispatcher> m_music;

    DESCRIBE(LevelEnding, (engine::Component), m_popupManager, m_hud, m_boardFader, m_heroModeView, m_pauseAfterEnd,
             m_pauseAfterHeroMode, OnQuitPressed)
};

}  // namespace Velmora::MatchThree
