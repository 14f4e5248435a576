#pragma once

#include <memory>
#include <string>

#include "app/startup/initialisation_controller.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"

namespace Velmora {

class DebugMenuService;

// Takes testers to another scene without ado; the menu closes on the way. Where no player is loaded yet, the game
// starts first and ends up there.
class DebugTravel {
public:
    DebugTravel(TransitionService& transitions, const SceneSettings& scenes, const PlayerStateController& saves,
                Core::Initialisation::InitialisationController& startup, DebugMenuService& menu)
        : m_transitions(transitions), m_scenes(scenes), m_saves(saves), m_startup(startup), m_menu(menu) {}

    void GoTo(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters = nullptr);
    void GoHome() { GoTo(m_scenes.worldBuilderScene); }
    // The same scene from its beginning, with what it was told.
    void EnterAgain();
    // Everything is loaded again.
    void StartGameAgain();

private:
    void Leave(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters);

    TransitionService& m_transitions;
    const SceneSettings& m_scenes;
    const PlayerStateController& m_saves;
    Core::Initialisation::InitialisationController& m_startup;
    DebugMenuService& m_menu;
};

}  // namespace Velmora
