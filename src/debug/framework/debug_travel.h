#pragma once

#include <memory>
#include <string>

#include "app/startup/initialisation_controller.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_menu.h"

namespace Velmora {

class DebugMenuService;

// Takes testers to another scene without ado; the menu closes on the way. Where no player is loaded yet, the game
// starts first and ends up there.
class DebugTravel {
public:
    DebugTravel(TransitionService& transitions, const SceneSettings& scenes, const PlayerStateController& saves,
                Core::Initialisation::InitialisationController& startup, const ILevelMenu& levels,
                MatchThree::LevelConfigurationDataProvider& level, DebugMenuService& menu)
        : m_transitions(transitions),
          m_scenes(scenes),
          m_saves(saves),
          m_startup(startup),
          m_levels(levels),
          m_level(level),
          m_menu(menu) {}

    // In the match scene it is the player's next level.
    void GoTo(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters = nullptr);
    // With the level that was chosen.
    void EnterMatch() { Enter(m_scenes.matchGameScene, nullptr); }
    void GoHome() { GoTo(m_scenes.worldBuilderScene); }
    // The same scene from its beginning, with what it was told.
    void EnterAgain();
    // Everything is loaded again.
    void StartGameAgain();

private:
    void Enter(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters);
    void Leave(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters);

    TransitionService& m_transitions;
    const SceneSettings& m_scenes;
    const PlayerStateController& m_saves;
    Core::Initialisation::InitialisationController& m_startup;
    const ILevelMenu& m_levels;
    MatchThree::LevelConfigurationDataProvider& m_level;
    DebugMenuService& m_menu;
};

}  // namespace Velmora
