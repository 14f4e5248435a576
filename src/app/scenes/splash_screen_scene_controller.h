#pragma once

#include <string>

#include "engine/scene/component.h"

namespace Velmora {

// The first code of the game to run: shows the splash picture while the launcher scene is read.
class SplashScreenSceneController : public engine::Component {
protected:
    void OnCreated() override { StartRoutine(LaunchGame()); }

private:
    engine::Routine LaunchGame();

    std::string m_launcherScenePath;
    float m_sceneSwitchDelay = 0;
    DESCRIBE(SplashScreenSceneController, (engine::Component), m_launcherScenePath, m_sceneSwitchDelay)
};

}  // namespace Velmora
