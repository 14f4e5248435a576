/*
 * Holds the saved shape of hidden-object progress: a record for each level with its replay state,
 * scores and used items, and a queue of changes still to be shown to the player. The DESCRIBE
 * lists name the fields for the serializer, while the queue and its variant have JSON converters
 * of their own, declared at the end.
 */
#pragma once

#include <deque>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"

// The player's progress in hidden-object levels, as it stands in the save.

namespace Velmora {

enum class ReplayState { Hidden, Revealed, Unlocked, Mastered };
DESCRIBE_ENUM(ReplayState, Hidden, Revealed, Unlocked, Mastered)

struct HiddenObjectLevelProgressModel {
    // Orders a record against an id by plain string comparison: negative when LevelID sorts first,
    // 0 when they are equal. With LevelID "a" and levelId "b" the result is negative.
    int CompareTo(const std::string& levelId) const { return LevelID.compare(levelId); }

    SavedVersion<1> Version;
    std::string LevelID;
    int MasteryScore = 0;
    int MasteryLevel = 0;
    ReplayState State = ReplayState::Hidden;
    int NumAttempts = 0, NumWins = 0, NumFails = 0, NumRetries = 0, NumQuits = 0;
    // A set, so an item picked twice is kept once.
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
    // The converter knows this kind by its member ToState, and a ScoreChange by ToScore. Renaming
    // either means changing the converter too, and saves written before would no longer be
    // recognised.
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

    // Also written into the save by the converter, under the same name.
    bool IsEmpty() const { return UnseenProgressQueue.empty(); }
    DESCRIBE(HOGUnseenProgressModel, (), UnseenProgressQueue)
};

}  // namespace Velmora

// The specialisations have to be declared before anything converts these types; otherwise the
// general converter would be instantiated first.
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
