/*
 * Describes which hint picture belongs to which scene change, and declares the chooser that reads
 * these tables. The tables come in pairs, one for entering and one for leaving, and are keyed by
 * level, level range, event or task states. LoadingHintProvider consults them on each request and
 * keeps no choice between requests.
 */
#pragma once

#include <string>
#include <vector>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

// Which pictures the curtains show, in "Settings/TransitionViewSettings".
struct TransitionViewSettings {
    // Several ranges may cover one level; PickOne then draws among their pictures.
    struct LevelRange {
        std::string hintImageName;
        int minLevel = 0, maxLevel = 0;  // both included
        DESCRIBE(LevelRange, (), hintImageName, minLevel, maxLevel)
    };
    // Looked up before the ranges, and the first entry with the player's level wins.
    struct LevelOverride {
        std::string hintImageName;
        int level = 0;
        DESCRIBE(LevelOverride, (), hintImageName, level)
    };
    struct EventOverride {
        std::string eventID;
        // One of these is drawn for each request; an empty list means no picture for this event.
        std::vector<std::string> hintImageNames;
        DESCRIBE(EventOverride, (), eventID, hintImageNames)
    };
    struct TaskSettings {
        std::string taskID;
        TaskState taskState = TaskState::Complete;
        DESCRIBE(TaskSettings, (), taskID, taskState)
    };
    // The first of them whose tasks all stand so is shown.
    struct HiddenObjectGameTransitionSettings {
        std::string hintImageName;
        // All of them must hold at once. An empty list always fits, so such an entry serves as a
        // fallback when it stands last.
        std::vector<TaskSettings> taskSettings;
        DESCRIBE(HiddenObjectGameTransitionSettings, (), hintImageName, taskSettings)
    };
    std::vector<LevelOverride> toMatchGameTransitionOverrides, fromMatchGameTransitionOverrides;
    std::vector<LevelRange> toMatchGameTransition, fromMatchGameTransition;
    std::vector<HiddenObjectGameTransitionSettings> toHiddenObjectGameTransition, fromHiddenObjectGameTransition;
    // The from list serves events reached out of the match or hidden object scene, the to list
    // those reached from anywhere else.
    std::vector<EventOverride> fromEventGameTransition, toEventGameTransition;
    DESCRIBE(TransitionViewSettings, (), toMatchGameTransitionOverrides, fromMatchGameTransitionOverrides,
             toMatchGameTransition, fromMatchGameTransition, toHiddenObjectGameTransition,
             fromHiddenObjectGameTransition, fromEventGameTransition, toEventGameTransition)
};

// Chooses the picture on the curtains by where the player goes, by the level that he plays there, and by his tasks.
class LoadingHintProvider : public ILoadingHintProvider {
public:
    // Only references are kept, so all four arguments must outlive the provider.
    LoadingHintProvider(SceneSettings& sceneSettings, TransitionViewSettings& settings,
                        const MatchThree::LevelConfigurationDataProvider& levels, GameDataModelProvider& dataModels)
        : m_sceneSettings(sceneSettings), m_settings(settings), m_levels(levels), m_dataModels(dataModels) {}

    // Gives null when no rule yields a name. A non-empty eventOverrideID outranks both scenes.
    engine::SpriteRef RequestHint(const std::string& currentScene, const std::string& targetScene,
                                  const std::string& eventOverrideID) override;
    void ReleaseHint(const engine::SpriteRef& sprite) override;

private:
    using Settings = TransitionViewSettings;
    std::string ChooseForEvent(const std::string& currentScene, const std::string& eventID) const;
    std::string ChooseForLevel(const std::vector<Settings::LevelOverride>& overrides,
                               const std::vector<Settings::LevelRange>& ranges) const;
    std::string ChooseForTasks(const std::vector<Settings::HiddenObjectGameTransitionSettings>& hints) const;

    SceneSettings& m_sceneSettings;
    Settings& m_settings;
    const MatchThree::LevelConfigurationDataProvider& m_levels;
    GameDataModelProvider& m_dataModels;
};

}  // namespace Velmora
