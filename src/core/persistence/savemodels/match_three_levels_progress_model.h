#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/serialization/data_model.h"

namespace Velmora {

// One level's record in older saves.
struct MatchThreeLevelProgressModel {
    std::string LevelID;
    int NumAttempts = 0, NumWins = 0, NumFails = 0, NumRetries = 0, NumQuits = 0;

    DESCRIBE(MatchThreeLevelProgressModel, (), LevelID, NumAttempts, NumWins, NumFails, NumRetries, NumQuits)
};

// How far the player has come in the list of match-three levels.
struct MatchThreeLevelsProgressModel : DataModel<MatchThreeLevelsProgressModel> {
    struct LevelTrackingData {
        std::string LastLevelID;
        int NumberFinishedLevels = 0;

        DESCRIBE(LevelTrackingData, (), LastLevelID, NumberFinishedLevels)
    };

    static constexpr int k_mostLevels = 1'000'000;

    LevelTrackingData LevelTracking;
    SavedVersion<1> Version;
    int CurrentLevelIndex = 1;                                        // of the level to play next
    std::optional<std::vector<MatchThreeLevelProgressModel>> Models;  // only while an older save is read
    bool EndOfContentReached = false;                                 // the last level there is was won

    // Older saves hold a record of every finished level instead of the two sums.
    void AfterRead() {
        if (Models && !Models->empty()) LevelTracking = {Models->back().LevelID, static_cast<int>(Models->size())};
        Models.reset();
        // With a level that can't exist, home would have no button to play.
        CurrentLevelIndex = std::clamp(CurrentLevelIndex, 1, k_mostLevels);
    }

    struct Naming {
        static std::string ResolvePropertyName(std::string_view name) {
            return name == "LevelTracking" ? "LevelTrackingData" : std::string(name);
        }
    };
    DESCRIBE(MatchThreeLevelsProgressModel, (), LevelTracking, Version, CurrentLevelIndex, Models, EndOfContentReached)
};

}  // namespace Velmora
