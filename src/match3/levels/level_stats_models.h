#pragma once

#include <string>

#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"

// What happened in match-three levels, as it stands in the save.

namespace Velmora {

// What happened in one level, for deciding when to make it easier.
struct Match3LevelStatsData {
    int NumberFails = 0;
    DateTime FirstPlayTime;
    engine::OrderedMap<int, int> NumberDifficultyBreakersApplied;  // by tier

    DESCRIBE(Match3LevelStatsData, (), NumberFails, FirstPlayTime, NumberDifficultyBreakersApplied)
};
using Match3LevelStatsMap = engine::OrderedMap<std::string, Match3LevelStatsData>;     // by level
using LevelModeToLevelListMap = engine::OrderedMap<std::string, Match3LevelStatsMap>;  // by level mode

struct Match3LevelStatsDataModel : DataModel<Match3LevelStatsDataModel> {
    int DifficultyBreakersAppliedAllLevels = 0;
    LevelModeToLevelListMap Map;
    SavedVersion<1> Version;

    DESCRIBE(Match3LevelStatsDataModel, (), DifficultyBreakersAppliedAllLevels, Map, Version)
};

// The backgrounds chosen last for match-three levels, by the kind of task that led to them.
struct MatchBackgroundModel : DataModel<MatchBackgroundModel> {
    engine::OrderedMap<std::string, std::string> MapBackgroundsToEvent;
    SavedVersion<1> Version;
    std::string BackgroundFileName;  // for tasks of the main story

    DESCRIBE(MatchBackgroundModel, (), MapBackgroundsToEvent, Version, BackgroundFileName)
};

}  // namespace Velmora
