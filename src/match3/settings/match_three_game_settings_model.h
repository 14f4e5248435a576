#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "core/persistence/settings/game_settings_data_model.h"

// What the operators may tune about match-three levels.
namespace Velmora {

// From this level on, the gate must be open.
struct LevelLockGates {
    int levelNumber = 0;
    std::string gateID;
    DESCRIBE(LevelLockGates, (), levelNumber, gateID)
};
// What a special token is worth when it goes off in hero mode.
struct RewardSettingsTokenValue {
    std::string templateID;
    int value = 0;
    DESCRIBE(RewardSettingsTokenValue, (), templateID, value)
};
// How often a move that is left becomes this special token.
struct RewardSettingsTokenWeight {
    std::string templateID;
    float weight = 0;
    DESCRIBE(RewardSettingsTokenWeight, (), templateID, weight)
};
// What it costs to play on after running out of moves, for the first time, the second, and so on.
struct PlayOnTier {
    int tier = 0;
    int value = 0;
    DESCRIBE(PlayOnTier, (), tier, value)
};

struct MatchThreeGameSettingsModel : SettingsModel<MatchThreeGameSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.match-three-game-settings-model.v2";

    std::vector<LevelLockGates> levelLockGates;
    std::vector<RewardSettingsTokenValue> heroModeTokenRewards{{"SpecialAreaBomb", 3},
                                                               {"SpecialObjectiveBomb", 1},
                                                               {"SpecialLineHorizontalBomb", 1},
                                                               {"SpecialLineVerticalBomb", 1},
                                                               {"SpecialColorBomb", 5}};
    std::vector<RewardSettingsTokenWeight> heroModeTokenMoveConversionWeights{{"SpecialAreaBomb", 2},
                                                                              {"SpecialObjectiveBomb", 2},
                                                                              {"SpecialLineHorizontalBomb", 1},
                                                                              {"SpecialLineVerticalBomb", 1}};
    int heroModeBaseRewardValue = 50;
    float heroModeEstimatedSpecialFormationsPerMove = 5;
    int heroModeMaximumAmountOfCoins = 5;
    int heroModeMinimumValuePerCoin = 10;
    std::string fallbackBackgroundName = "FallbackBackground.png";
    std::vector<PlayOnTier> playOnCostTiers{{0, 900}};
    std::vector<std::string> switches;  // features that are turned off

    // A list in a block replaces the built-in one.
    void ReadJson(const engine::JsonValue& json, engine::JsonReader& reader) override {
        if (json.contains("heroModeTokenRewards")) heroModeTokenRewards.clear();
        if (json.contains("heroModeTokenMoveConversionWeights")) heroModeTokenMoveConversionWeights.clear();
        if (json.contains("playOnCostTiers")) playOnCostTiers.clear();
        SettingsModel::ReadJson(json, reader);
    }

    bool IsSwitchActive(std::string_view key) const {
        return std::find(switches.begin(), switches.end(), key) != switches.end();
    }

    DESCRIBE(MatchThreeGameSettingsModel, (GameSettingsDataModel), levelLockGates, heroModeTokenRewards,
             heroModeTokenMoveConversionWeights, heroModeBaseRewardValue, heroModeEstimatedSpecialFormationsPerMove,
             heroModeMaximumAmountOfCoins, heroModeMinimumValuePerCoin, fallbackBackgroundName, playOnCostTiers,
             switches)
};

// Another difficulty for certain levels, by file name.
struct DifficultySetting {
    std::string levelFilename;
    int movesOverride = 0;
    bool hasMovesLimit = false;
    std::string difficultyRating = "Easy";
    DESCRIBE(DifficultySetting, (), levelFilename, movesOverride, hasMovesLimit, difficultyRating)
};

struct MatchThreeDifficultySettingsModel : SettingsModel<MatchThreeDifficultySettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.match-three-difficulty-settings-model.v1";

    std::vector<DifficultySetting> LevelDifficultyOverrideSettings;

    // None for a level that plays as its file says. The first entry of a level counts.
    const DifficultySetting* FindOverride(std::string_view levelFilename) const {
        const auto found =
            std::find_if(LevelDifficultyOverrideSettings.begin(), LevelDifficultyOverrideSettings.end(),
                         [&](const DifficultySetting& setting) { return setting.levelFilename == levelFilename; });
        return found == LevelDifficultyOverrideSettings.end() ? nullptr : &*found;
    }

    DESCRIBE(MatchThreeDifficultySettingsModel, (GameSettingsDataModel), LevelDifficultyOverrideSettings)
};

}  // namespace Velmora
