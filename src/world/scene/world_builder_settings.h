#pragma once

#include <limits>
#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "economy/player/plot_definition.h"
#include "economy/unlockables/pending_choice_view_settings.h"
#include "engine/base/math.h"
#include "engine/base/ordered_map.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// Where the camera stands when the world is seen for the first time in a run, for some episodes and chapters.
struct WorldBuilderCameraSettings {
    engine::Vec2 position;
    int minChapter = 0;
    int maxChapter = std::numeric_limits<int>::max();
    int minEpisode = 0;
    int maxEpisode = std::numeric_limits<int>::max();
    DESCRIBE(WorldBuilderCameraSettings, (), position, minChapter, maxChapter, minEpisode, maxEpisode)
};

// What a designer sets for the story's world, in "Settings/WorldBuilderSettings".
struct WorldBuilderSettings {
    static constexpr const char* k_path = "Settings/WorldBuilderSettings";

    std::string fallbackChoiceAudioTrigger;   // for things without a sound of their own
    std::string fallbackRemovalAudioTrigger;  // when such things are cleared away
    float cameraZPosition = 0;
    std::vector<WorldBuilderCameraSettings> worldBuilderCameraSettings;  // the first one is for all other chapters
    engine::OrderedMap<std::string, std::string> choiceIcons;            // templates by the key in the world's data
    std::vector<PlotDefinition> plotDefinitions;
    PendingChoiceViewSettings pendingChoiceViewSettings;
    DESCRIBE(WorldBuilderSettings, (), fallbackChoiceAudioTrigger, fallbackRemovalAudioTrigger, cameraZPosition, worldBuilderCameraSettings,
             choiceIcons, plotDefinitions, pendingChoiceViewSettings)
};

// When the player may change what he has built.
struct WorldBuilderSettingsModel : SettingsModel<WorldBuilderSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.world-builder-settings-model.v1";

    std::vector<TypedPrerequisite> WorldBuilderEditorModePrerequisites;  // all of them; without any it is allowed

    DESCRIBE(WorldBuilderSettingsModel, (GameSettingsDataModel), WorldBuilderEditorModePrerequisites)
};

}  // namespace Velmora
