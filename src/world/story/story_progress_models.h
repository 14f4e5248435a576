#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"

// How far the player has come in the story, as it stands in the save: the fields' names and the enumerations' numbers
// are its format.

namespace Velmora {

// Older saves leave out members that are 0, so records read from them start at 0 and not at a new record's state.

enum class TaskState { Complete, Incomplete, Purchased };
DESCRIBE_ENUM(TaskState, Complete, Incomplete, Purchased)

struct TaskStateModel {
    TaskStateModel() = default;
    explicit TaskStateModel(std::string identifier, TaskState state = TaskState::Incomplete)
        : Identifier(std::move(identifier)), State(state) {}
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    TaskState State = TaskState::Complete;

    DESCRIBE(TaskStateModel, (), Identifier, State)
};

// The states of the main story's tasks.
struct TaskProgressModel : DataModel<TaskProgressModel> {
    SavedLibrary<TaskStateModel> Tasks;

    DESCRIBE(TaskProgressModel, (), Tasks)
};

enum class ChapterState { Complete, InProgress, ToDo };
DESCRIBE_ENUM(ChapterState, Complete, InProgress, ToDo)

struct ChapterStateModel {
    ChapterStateModel() = default;
    explicit ChapterStateModel(std::string identifier) : Identifier(std::move(identifier)), State(ChapterState::ToDo) {}
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    ChapterState State = ChapterState::Complete;

    DESCRIBE(ChapterStateModel, (), Identifier, State)
};

struct ChapterProgressModel : DataModel<ChapterProgressModel> {
    SavedVersion<1> Version;
    SavedLibrary<ChapterStateModel> Chapters;

    DESCRIBE(ChapterProgressModel, (), Version, Chapters)
};

enum class EpisodeState { Complete, InProgress, ToDo };
DESCRIBE_ENUM(EpisodeState, Complete, InProgress, ToDo)

struct EpisodeStateModel {
    EpisodeStateModel() = default;
    explicit EpisodeStateModel(std::string identifier) : Identifier(std::move(identifier)), State(EpisodeState::ToDo) {}
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    EpisodeState State = EpisodeState::Complete;

    DESCRIBE(EpisodeStateModel, (), Identifier, State)
};

struct EpisodeProgressModel : DataModel<EpisodeProgressModel> {
    std::string LastEpisodeIntroShown;
    SavedVersion<1> Version;
    SavedLibrary<EpisodeStateModel> Episodes;

    DESCRIBE(EpisodeProgressModel, (), LastEpisodeIntroShown, Version, Episodes)
};

// How much of the current chapter's and episode's progress the player has been shown.
struct SeenByUserProgressModel : DataModel<SeenByUserProgressModel> {
    SavedVersion<1> Version;
    std::string CurrentChapter;  // that the rest is about
    float ChapterProgressionSeenByUser = 0;
    bool ChapterCompleteSeenByUser = false;
    bool EpisodeCompleteSeenByUser = false;
    // The rewards that he had, by their ids. Older saves have none and tell it by the progress that he has seen.
    std::optional<std::set<std::string>> GivenRewards;

    DESCRIBE(SeenByUserProgressModel, (), Version, CurrentChapter, ChapterProgressionSeenByUser,
             ChapterCompleteSeenByUser, EpisodeCompleteSeenByUser, GivenRewards)
};

// The task list as the player saw it last; all lists hold task ids.
struct CachedTaskManagerView : DataModel<CachedTaskManagerView> {
    SavedVersion<1> Version;
    std::vector<std::string> AwaitingTasksViews;  // whose appearance is still to be shown
    std::vector<std::string> TaskOrder;
    std::vector<std::string> SeenTaskNotifications;

    DESCRIBE(CachedTaskManagerView, (), Version, AwaitingTasksViews, TaskOrder, SeenTaskNotifications)
};

}  // namespace Velmora
