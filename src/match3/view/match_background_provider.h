#pragma once

#include "content/content_abstraction_system.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "core/scenes/task_context.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_configuration_data_provider.h"

namespace Velmora::MatchThree {

// Remembers which picture the story has chosen for the boards. The home scene's part of the game binds it.
class IStoryBackgrounds {
public:
    virtual ~IStoryBackgrounds() = default;
    // Paths in the content; empty when the tasks of this kind have chosen none.
    virtual std::string GetBackgroundForType(TaskSourceType source) const = 0;
    virtual std::string GetFallbackBackgroundForType(TaskSourceType source) = 0;
    // For a level that was started without saying from where; empty when nobody knows.
    virtual std::string GetAndClearTaskSourceTypeLatch() = 0;
};

// Chooses what is seen behind the board: what the story's last task has brought, or else the pictures in turn. For
// levels outside the story the operators name one, which comes with the content. One that is still on its way to this
// device is passed over.
class MatchBackgroundProvider {
public:
    struct Settings {
        std::vector<engine::SpriteRef> backgrounds;
        int levelsForEach = 5;
        std::vector<std::string> music;  // the variation of the music that goes with each picture
        DESCRIBE(Settings, (), backgrounds, levelsForEach, music)
    };

    MatchBackgroundProvider(const Settings& settings, ISceneRemoteSettingsDataProvider& remoteSettings,
                            Content::ContentAbstractionSystem& contentAbstractionSystem,
                            TransitionService& transitionService, LevelConfigurationDataProvider& levelConfiguration,
                            IStoryBackgrounds* storyBackgrounds)
        : m_settings(settings),
          m_remoteSettings(remoteSettings),
          m_contentAbstractionSystem(contentAbstractionSystem),
          m_transitionService(transitionService),
          m_levelConfiguration(levelConfiguration),
          m_storyBackgrounds(storyBackgrounds) {}

    engine::SpriteRef RequestBackgroundSprite() const;
    std::string GetFallbackBackgroundPath() const;
    // The variation of the music that goes with a picture; empty for the usual one.
    std::string MusicFor(const engine::SpriteRef& background) const;

private:
    std::string BackgroundSource() const;
    engine::SpriteRef Load(const std::string& path) const;
    engine::SpriteRef NextInTurn() const;

    const Settings& m_settings;
    ISceneRemoteSettingsDataProvider& m_remoteSettings;
    Content::ContentAbstractionSystem& m_contentAbstractionSystem;
    TransitionService& m_transitionService;
    LevelConfigurationDataProvider& m_levelConfiguration;
    IStoryBackgrounds* m_storyBackgrounds;
};

}  // namespace Velmora::MatchThree
