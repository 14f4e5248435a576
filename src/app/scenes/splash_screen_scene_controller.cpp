/*
 * Loads the launcher scene but holds it back until progress reaches 0.8 and a second delay has
 * passed, so the splash stays for at least two delays.
 */
#include "app/scenes/splash_screen_scene_controller.h"

#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(SplashScreenSceneController);

engine::Routine SplashScreenSceneController::LaunchGame() {
    co_await engine::Seconds(m_sceneSwitchDelay);
    const auto load = engine::Scenes::Load(m_launcherScenePath);
    load->Hold();
    const auto loading = engine::Until([load] { return load->Progress() >= 0.8f; });
    co_await loading;
    co_await engine::Seconds(m_sceneSwitchDelay);
    load->Release();
}

}  // namespace Velmora
