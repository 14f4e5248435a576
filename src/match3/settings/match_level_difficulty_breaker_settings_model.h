#pragma once

#include <string>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"
#include "progression/raw_prerequisite.h"

namespace Velmora {

// How a level is made easier for players who meet the prerequisites.
struct MatchLevelDifficultyTier {
    std::vector<TypedPrerequisite> Prerequisites;
    int NumberColoursAffected = 0;
    float PercentageChanges = 0;  // of the usual weight; 0 leaves it
    // By the level's id, for levels in which other colours don't help enough.
    engine::OrderedMap<std::string, int> ExtraMoves;

    DESCRIBE(MatchLevelDifficultyTier, (), Prerequisites, NumberColoursAffected, PercentageChanges, ExtraMoves)
};

struct MatchLevelDifficultyBreakerConfig {
    std::vector<MatchLevelDifficultyTier> Tiers;  // the first that fits counts
    std::vector<std::string> WhiteListedLevels;   // ids of the levels that may be changed
    std::vector<std::string> ExcludedObjectives;  // types; levels that have one stay as they are
    bool IsEnabled = false;

    DESCRIBE(MatchLevelDifficultyBreakerConfig, (), Tiers, WhiteListedLevels, ExcludedObjectives, IsEnabled)
};

struct MatchLevelDifficultyBreakerSettingsModel : SettingsModel<MatchLevelDifficultyBreakerSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.match-level-difficulty-breaker-settings-model.v1";

    MatchLevelDifficultyBreakerConfig Config;

    DESCRIBE(MatchLevelDifficultyBreakerSettingsModel, (GameSettingsDataModel), Config)
};

}  // namespace Velmora
