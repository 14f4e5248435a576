#pragma once

#include "content/content_abstraction_system.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_configuration_data_provider.h"

namespace Velmora::MatchThree {

// Chooses what is seen behind the board. Levels of the story take the pictures in turn; for all others the operators
// name one, which comes with the content.
class MatchBackgroundProvider {
public:
    struct Settings {
        std::vector<engine::SpriteRef> backgrounds;
        int levelsForEach = 5;
        DESCRIBE(Settings, (), backgrounds, levelsForEach)
    };

    MatchBackgroundProvider(const Settings& settings, ISceneRemoteSettingsDataProvider& remoteSettings,
                            Content::ContentAbstractionSystem& contentAbstractionSystem,
                            TransitionService& transitionService, LevelConfigurationDataProvider& levelConfiguration)
        : m_settings(settings),
          m_remoteSettings(remoteSettings),
          m_contentAbstractionSystem(contentAbstractionSystem),
          m_transitionService(transitionService),
          m_levelConfiguration(levelConfiguration) {}

    engine::SpriteRef RequestBackgroundSprite() const;
    std::string GetFallbackBackgroundPath() const;

private:
    bool IsStoryLevel() const;
    engine::SpriteRef StoryBackground() const;

    const Settings& m_settings;
    ISceneRemoteSettingsDataProvider& m_remoteSettings;
    Content::ContentAbstractionSystem& m_contentAbstractionSystem;
    TransitionService& m_transitionService;
    LevelConfigurationDataProvider& m_levelConfiguration;
};

}  // namespace Velmora::MatchThree
