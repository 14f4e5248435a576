/*
 * Holds what a match scene needs to run a level and declares the steps that lead from OnStart to
 * play. The Ref fields, which DESCRIBE lists, are links that the scene's data fills in, while the
 * Inject fields are services that come from outside it. OnDestroyed passes the end of the scene on
 * to the game controller.
 */
#pragma once

#include "board/view/grid_view_controller.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "match3/boosts/pre_game_boosts_manager.h"
#include "match3/flow/ad_reward_ceremony_controller.h"
#include "match3/flow/level_exit.h"
#include "match3/game/match_game_controller.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/view/board_fader.h"
#include "match3/view/match3_ui_controller.h"
#include "match3/view/match_background_provider.h"

namespace Velmora::MatchThree {

// Sets up the chosen level in its scene, from the filled board to the first move. LevelEnding takes over when it is
// won, lost or left.
class MatchGameSceneController : public engine::Component {
public:
    engine::Event<> OnBoardBecameVisibleEvent;

    void ForceLevelWin() { m_game->ForceLevelWin(); }

protected:
    void OnStart() override;
    void Update() override;
    // The controller is injected, so destroying this component does not end the game by itself; it
    // has to be told.
    void OnDestroyed() override { m_game->ShutDown(); }

private:
    void StartLevel(const LevelDataDefs::RawLevelData& level);
    void ShowObjectiveInfo();
    void FadeBoardIn();
    // A routine, so that it can wait between its steps instead of holding up the frame it starts
    // in.
    engine::Routine BeginGameplay();
    void OnEventNotified(const EventNotifierArgs& args);
    void TellWhetherUnlimited(const std::string& boostID, bool isUnlimited);

    engine::Ref<engine::Object> m_boardArea;
    engine::Ref<ParticleSystemManager> m_particles;
    engine::Ref<Match3UIController> m_hud;
    engine::Ref<LevelExit> m_exit;
    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<BoardFader> m_boardFader;
    engine::Ref<engine::Image> m_background;
    std::string m_musicVariation;  // that goes with it

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchLevelDifficultyBreakerProvider> m_help;
    engine::Inject<PreGameBoostsManager> m_preGameBoosts;
    engine::Inject<AdRewardCeremonyController> m_adRewards;
    engine::Inject<Grid::GridViewControllerFactory> m_boards;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<MatchBackgroundProvider> m_backgrounds;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<BackgroundMusicDispatcher> m_music;

    // Injected services and m_musicVariation are left out, as scene data does not set them. A new
    // reference to a scene object has to be listed here to be filled.
    DESCRIBE(MatchGameSceneController, (engine::Component), m_boardArea, m_particles, m_hud, m_exit, m_popupManager,
             m_boardFader, m_background)
};

}  // namespace Velmora::MatchThree
