#pragma once

#include <string>

#include "engine/base/json_mapping.h"

namespace Velmora {

// The paths of the game's scenes, in "Settings/SceneSettings". Every change of scene names its target through it.
struct SceneSettings {
    std::string hiddenObjectScene;
    std::string launcherScene;
    std::string mainMenuScene;
    std::string matchGameScene;
    std::string worldBuilderScene;
    std::string storeFrontScene;
    std::string socialLoginScene;
    std::string debugScene;
    std::string gdprScene;
    std::string cinematicTestScene;
    DESCRIBE(SceneSettings, (), hiddenObjectScene, launcherScene, mainMenuScene, matchGameScene, worldBuilderScene,
             storeFrontScene, socialLoginScene, debugScene, gdprScene, cinematicTestScene)
};

}  // namespace Velmora
