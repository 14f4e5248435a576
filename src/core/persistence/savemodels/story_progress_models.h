#pragma once

#include <deque>
#include <set>
#include <string>
#include <vector>

#include "core/persistence/savemodels/saved_library.h"
#include "core/persistence/serialization/data_model.h"
#include "engine/base/ordered_map.h"

// The player's progress in the story, as it stands in the save: the fields' names and the enumerations' numbers are
// its format.

namespace Velmora {

// What one place of the story world shows, and which choice put it there.
struct ResourceDeltaEntry {
    std::string ResourceDataID;
    std::string NodeGroupID;
    std::string ChoiceID;

    DESCRIBE(ResourceDeltaEntry, (), ResourceDataID, NodeGroupID, ChoiceID)
};

// The choices that the player bought for the story world, and those that are shown; by the places' ids.
struct WorldBuilderProgressModel : DataModel<WorldBuilderProgressModel> {
    SavedVersion<1> Version;
    int DataVersionNumber = 0;  // of the world's data when this was saved
    engine::OrderedMap<std::string, ResourceDeltaEntry> CurrentSelected;
    engine::OrderedMap<std::string, std::set<std::string>> PurchasedChoices;
    std::set<std::string> DataOverrideIDApplied;

    DESCRIBE(WorldBuilderProgressModel, (), Version, DataVersionNumber, CurrentSelected, PurchasedChoices,
             DataOverrideIDApplied)
};

struct NodeGroupChoicePair {
    std::string NodeGroupID;
    std::string ChoiceID;

    DESCRIBE(NodeGroupChoicePair, (), NodeGroupID, ChoiceID)
};

// Choices of one purchase that wait until the player is back in the story world.
struct WorldBuilderPendingChoicesSet {
    std::vector<NodeGroupChoicePair> AvaiableItems;
    std::vector<NodeGroupChoicePair> UnavaiableItems;  // those whose place is not open yet
    engine::JsonValue DesiredCameraPosition;

    DESCRIBE(WorldBuilderPendingChoicesSet, (), AvaiableItems, UnavaiableItems, DesiredCameraPosition)
};

struct WorldBuilderPendingChoicesModel : DataModel<WorldBuilderPendingChoicesModel> {
    static constexpr const char* k_typeName = "Velmora.WorldBuilder.WorldBuilderPendingChoicesModel";

    SavedVersion<1> Version;
    std::deque<WorldBuilderPendingChoicesSet> PendingChoices;  // the oldest first

    DESCRIBE(WorldBuilderPendingChoicesModel, (), Version, PendingChoices)
};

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

enum class ReplayState { Hidden, Revealed, Unlocked, Mastered };
DESCRIBE_ENUM(ReplayState, Hidden, Revealed, Unlocked, Mastered)

enum class CaseState { Locked, Unlocked, Complete, Claimed };
DESCRIBE_ENUM(CaseState, Locked, Unlocked, Complete, Claimed)

// One case of the story, twice: as the player saw it last, and as it stands now. Where the two differ, there is news.
struct CaseUserDataModel {
    struct Frame {
        CaseState State = CaseState::Locked;
        float NarrativeProgress = 0;
        float RestorationProgress = 0;
        bool RestorationEditEnabled = false;
        float HiddenObjectMasteryProgress = 0;
        engine::OrderedMap<std::string, ReplayState> HiddenObjectSceneState;
        engine::OrderedMap<std::string, std::string> ClueTask;

        bool operator==(const Frame&) const = default;
        DESCRIBE(Frame, (), State, NarrativeProgress, RestorationProgress, RestorationEditEnabled,
                 HiddenObjectMasteryProgress, HiddenObjectSceneState, ClueTask)
    };
    int CompareTo(const std::string& id) const { return ID.compare(id); }

    std::string ID;
    Frame Shown;
    Frame Pending;

    DESCRIBE(CaseUserDataModel, (), ID, Shown, Pending)
};

struct CaseProgressModel : DataModel<CaseProgressModel> {
    SavedLibrary<CaseUserDataModel> Cases;
    SavedVersion<1> Version;

    DESCRIBE(CaseProgressModel, (), Cases, Version)
};

enum class TutorialState { Incomplete, Complete };
DESCRIBE_ENUM(TutorialState, Incomplete, Complete)

struct TutorialStateModel {
    int CompareTo(const std::string& identifier) const { return Identifier.compare(identifier); }

    std::string Identifier;
    TutorialState State = TutorialState::Incomplete;

    DESCRIBE(TutorialStateModel, (), Identifier, State)
};

struct TutorialProgressModel : DataModel<TutorialProgressModel> {
    SavedVersion<1> Version;
    SavedLibrary<TutorialStateModel> Tutorials;
    std::set<std::string> Actions;  // ids of the tutorial actions that were performed

    DESCRIBE(TutorialProgressModel, (), Version, Tutorials, Actions)
};

// How much of the current chapter's and episode's progress the player has been shown.
struct SeenByUserProgressModel : DataModel<SeenByUserProgressModel> {
    SavedVersion<1> Version;
    float ChapterProgressionSeenByUser = 0;
    bool ChapterCompleteSeenByUser = false;
    bool EpisodeCompleteSeenByUser = false;

    DESCRIBE(SeenByUserProgressModel, (), Version, ChapterProgressionSeenByUser, ChapterCompleteSeenByUser,
             EpisodeCompleteSeenByUser)
};

// The task list as the player saw it last; all lists hold task ids.
struct CachedTaskManagerView : DataModel<CachedTaskManagerView> {
    SavedVersion<1> Version;
    std::vector<std::string> AwaitingTasksViews;  // whose appearance is still to be shown
    std::vector<std::string> TaskOrder;
    std::vector<std::string> SeenTaskNotifications;

    DESCRIBE(CachedTaskManagerView, (), Version, AwaitingTasksViews, TaskOrder, SeenTaskNotifications)
};

// Snapshots of other models, one of each type, to compare the present with what the player saw last.
class CachedProgressModelProvider : public DataModel<CachedProgressModelProvider> {
public:
    using Models = engine::OrderedMap<std::string, std::shared_ptr<const IDataModel>>;  // by the models' saved names

    void CacheProgressModel(const IDataModel& model) { m_cachedProgressModels[model.SavedName()] = model.Clone(); }
    // None when there is no snapshot of exactly this type.
    template <class Model>
    const Model* TryGet() const {
        const auto* model = m_cachedProgressModels.Find(engine::TypeName<Model>());
        return model ? static_cast<const Model*>(model->get()) : nullptr;
    }
    const Models& CachedProgressModels() const { return m_cachedProgressModels; }

private:
    Models m_cachedProgressModels;
};

// The unlockables that the player owns, by their ids.
struct UnlockableDataModel : DataModel<UnlockableDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Serialization.UnlockableDataModel";

    std::set<std::string> OwnedUnlockables;
    SavedVersion<1> Version;

    DESCRIBE(UnlockableDataModel, (), OwnedUnlockables, Version)
};

}  // namespace Velmora
