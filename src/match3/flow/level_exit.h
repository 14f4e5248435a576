#pragma once

#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/game/match_attempt_recorder.h"
#include "match3/game/match_game_controller.h"
#include "match3/levels/level_menu.h"

namespace Velmora::MatchThree {

// The way out of a level: home, or into the same level once more. Only the first wish counts.
class LevelExit : public engine::Component {
public:
    void Leave();
    // Home opens what there is to do while hearts come back.
    void LeaveForPastime();
    void PlayAgain();

private:
    void GoHome(std::shared_ptr<GenericSceneParameters> parameters);

    bool m_isLeaving = false;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<MatchAttemptRecorder> m_attempt;
    engine::Inject<ILevelMenu> m_levels;
    engine::Inject<LevelConfigurationDataProvider> m_levelConfiguration;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<EventNotifier> m_eventNotifier;

    DESCRIBE(LevelExit, (engine::Component))
};

}  // namespace Velmora::MatchThree
