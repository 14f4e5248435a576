#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/savemodels/story_progress_models.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"

// The player's progress in played levels, as it stands in the save.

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

    LevelTrackingData LevelTracking;
    SavedVersion<1> Version;
    int CurrentLevelIndex = 1;                                        // of the level to play next
    std::optional<std::vector<MatchThreeLevelProgressModel>> Models;  // only while an older save is read
    bool EndOfContentReached = false;                                 // the last level there is was won

    // Older saves hold a record of every finished level instead of the two sums.
    void AfterRead() {
        if (Models && !Models->empty()) LevelTracking = {Models->back().LevelID, static_cast<int>(Models->size())};
        Models.reset();
    }

    struct Naming {
        static std::string ResolvePropertyName(std::string_view name) {
            return name == "LevelTracking" ? "LevelTrackingData" : std::string(name);
        }
    };
    DESCRIBE(MatchThreeLevelsProgressModel, (), LevelTracking, Version, CurrentLevelIndex, Models, EndOfContentReached)
};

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

struct HiddenObjectLevelProgressModel {
    int CompareTo(const std::string& levelId) const { return LevelID.compare(levelId); }

    SavedVersion<1> Version;
    std::string LevelID;
    int MasteryScore = 0;
    int MasteryLevel = 0;
    ReplayState State = ReplayState::Hidden;
    int NumAttempts = 0, NumWins = 0, NumFails = 0, NumRetries = 0, NumQuits = 0;
    std::set<std::string> UsedItems;

    DESCRIBE(HiddenObjectLevelProgressModel, (), Version, LevelID, MasteryScore, MasteryLevel, State, NumAttempts,
             NumWins, NumFails, NumRetries, NumQuits, UsedItems)
};

struct HiddenObjectLevelsProgressModel : DataModel<HiddenObjectLevelsProgressModel> {
    // More levels to show in the level browser.
    struct AdditionalHiddenObjectUnlocks {
        std::string VirtualPathToLibrary;
        std::vector<std::string> IDsToShowInBrowser;

        DESCRIBE(AdditionalHiddenObjectUnlocks, (), VirtualPathToLibrary, IDsToShowInBrowser)
    };

    SavedVersion<1> Version;
    SavedLibrary<HiddenObjectLevelProgressModel> Models;
    std::vector<AdditionalHiddenObjectUnlocks> Unlocks;

    DESCRIBE(HiddenObjectLevelsProgressModel, (), Version, Models, Unlocks)
};

// Changes of hidden-object levels that the player has not been shown yet, in the order in which they happened.
struct HOGUnseenProgressModel : DataModel<HOGUnseenProgressModel> {
    struct ReplayStateChange {
        ReplayState FromState = ReplayState::Hidden, ToState = ReplayState::Hidden;
        DESCRIBE(ReplayStateChange, (), FromState, ToState)
    };
    struct ScoreChange {
        int FromScore = 0, ToScore = 0;
        DESCRIBE(ScoreChange, (), FromScore, ToScore)
    };
    using State = std::variant<std::monostate, ReplayStateChange, ScoreChange>;
    struct StateEntry {
        std::string id;
        State to;
        DESCRIBE(StateEntry, (), id, to)
    };

    std::deque<StateEntry> UnseenProgressQueue;

    bool IsEmpty() const { return UnseenProgressQueue.empty(); }
    DESCRIBE(HOGUnseenProgressModel, (), UnseenProgressQueue)
};

}  // namespace Velmora

template <>
struct engine::JsonConverter<Velmora::HOGUnseenProgressModel::State> {
    static void Read(Velmora::HOGUnseenProgressModel::State& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::HOGUnseenProgressModel::State& value, JsonValue& json, JsonWriter& writer);
};
// Also written, for those who read saves elsewhere: IsEmpty.
template <>
struct engine::JsonConverter<Velmora::HOGUnseenProgressModel> {
    static void Read(Velmora::HOGUnseenProgressModel& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::HOGUnseenProgressModel& value, JsonValue& json, JsonWriter& writer);
};
