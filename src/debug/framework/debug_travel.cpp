/*
 * Closes the debug menu and starts a short transition to the wanted scene. While CanSave is false
 * it goes to the launcher instead, and the wanted scene is handed to the start-up beforehand.
 */
#include "debug/framework/debug_travel.h"

#include "debug/framework/debug_menu_service.h"
#include "engine/scene/scene.h"

namespace Velmora {

void DebugTravel::Leave(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters) {
    m_menu.CloseDebugMenu();
    m_transitions.StartTransition({.targetScene = scene, .duration = 0.125f, .parameters = std::move(parameters)});
}

void DebugTravel::GoTo(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters) {
    // EnterMatch does not come through here, so a level chosen by hand is not overwritten by the
    // current one.
    if (scene == m_scenes.matchGameScene && m_saves.CanSave()) m_level.SetLevelIndex(m_levels.CurrentLevel());
    Enter(scene, std::move(parameters));
}

void DebugTravel::Enter(const std::string& scene, std::shared_ptr<GenericSceneParameters> parameters) {
    if (m_saves.CanSave()) return Leave(scene, std::move(parameters));
    // Only the scene's name goes this way; the launcher is entered without parameters.
    m_startup.StartWithScene(scene);
    Leave(m_scenes.launcherScene, nullptr);
}

void DebugTravel::EnterAgain() { Leave(engine::Scenes::Active().ResourcePath(), m_transitions.SceneParameters); }

void DebugTravel::StartGameAgain() {
    m_startup.StartWithScene({});
    Leave(m_scenes.launcherScene, nullptr);
}

}  // namespace Velmora
