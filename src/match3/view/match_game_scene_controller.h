#pragma once

#include "board/view/grid_view_controller.h"
#include "core/audio/audio_dispatcher.h"
#include "core/input/input_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/game/match_game_controller.h"
#include "match3/game/match_results.h"
#include "match3/levels/level_menu.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/view/match3_ui_controller.h"
#include "match3/view/match_result_panel.h"

namespace Velmora::MatchThree {

// Lets the chosen level be played in its scene, from the filled board to the way out.
class MatchGameSceneController : public engine::Component {
public:
    void OnLeavePressed();

protected:
    void OnStart() override;
    void Update() override;
    void OnDestroyed() override;

private:
    void StartLevel(const LevelDataDefs::RawLevelData& level);
    void OnLevelWon();
    void OnLevelLost();
    void OnBackButtonPressed() { OnLeavePressed(); }
    void Leave();
    void Retry();

    engine::Ref<engine::Object> m_boardArea;
    engine::Ref<ParticleSystemManager> m_particles;
    engine::Ref<Match3UIController> m_hud;
    engine::Ref<MatchResultPanel> m_resultPanel;
    engine::Ref<engine::Image> m_background;
    std::vector<engine::SpriteRef> m_backgrounds;  // taken in turn, level by level
    float m_pauseAfterEnd = 0.6f;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchResults> m_results;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<Grid::GridViewControllerFactory> m_boards;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<InputService> m_inputService;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    bool m_isOver = false;
    bool m_isLeaving = false;

    engine::Routine ShowResult(MatchResultPanel::Face face);

    DESCRIBE(MatchGameSceneController, (engine::Component), m_boardArea, m_particles, m_hud, m_resultPanel,
             m_background, m_backgrounds, m_pauseAfterEnd, OnLeavePressed)
};

}  // namespace Velmora::MatchThree
