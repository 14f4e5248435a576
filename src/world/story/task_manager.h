#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "world/story/task_managers.h"

namespace engine {
class SignalBus;
}

namespace Velmora {

class PlayerProvider;
class StoryProgressionDataStore;

// Answers every question about the story's tasks: which there are now, which the player sees, what they cost. And it
// takes the price.
class TaskManager : public ITaskManager {
public:
    TaskManager(PlayerProvider& playerProvider, StoryProgressionDataStore& storyProgressionDataStore,
                const WorldBuilderSceneParamProvider& parameterProvider, engine::SignalBus& signalBus);
    ~TaskManager() override;

    // After every SetTaskState: the task's id and its state, also when it is the old one.
    engine::Event<const std::string&, Velmora::TaskState> OnTaskStateChangedEvent;

    Velmora::TaskLibrary TaskLibrary;  // the tasks of the active chapters

    TaskSourceType SourceType() const override { return TaskSourceType::Main; }
    std::string TaskManagerKey() const override { return {}; }
    const TaskLibrary::Actions* GetTaskActions(const std::string& taskID) const override {
        return TaskLibrary.TryGetActions(taskID);
    }
    void SetTaskState(const std::string& taskID, TaskState state) override;
    void SetWorldBuilderSceneParameters(const WorldBuilderSceneParameters&) override {}  // it made its own

    // --- states; a task about which nothing is saved is incomplete
    TaskState GetTaskState(const std::string& taskID) const;
    bool IsTaskStateComplete(const std::string& taskID) const { return GetTaskState(taskID) == TaskState::Complete; }
    bool IsTaskPurchased(const std::string& taskID) const { return GetTaskState(taskID) == TaskState::Purchased; }
    std::vector<std::string> GetPurchasedTasksIDs() const;
    int GetNumCompletedTasks() const;
    // From 0 to 1; 1 when there are no tasks.
    float GetProgressThroughCurrentTasks() const;
    int Count() const { return TaskLibrary.Count(); }
    const TaskProgressModel& GetTaskProgressModel() const;

    // --- what the player is shown
    bool ShouldDisplayTask(const std::string& taskID) const {
        return ShouldDisplayTaskFromProgressModel(taskID, GetTaskProgressModel());
    }
    bool ShouldDisplayTaskFromProgressModel(const std::string& taskID, const TaskProgressModel& progress) const;
    // As far as the player saw the tasks' progress last.
    bool ShouldDisplayTaskFromCache(const std::string& taskID) const;
    std::vector<std::string> GetActiveAndPurchasedTaskIDs() const;
    // Those with which the player can do something now.
    std::vector<std::string> GetPurchasedAndAffordableTasks() const;

    // --- prices
    bool CanAffordTask(const std::string& taskID) const;
    bool PlayerCanAffordCosts(const TaskLibrary::Costs& costs) const;
    // Takes the whole price or nothing; false when it was nothing.
    bool TryPayCostsForTask(const std::string& taskID);
    bool TryPlayerSpendCosts(const TaskLibrary::Costs& costs);
    void LogTaskPurchase(const std::string& taskID);

    // --- what the player has seen
    // None before the task list was first open.
    const TaskProgressModel* GetCachedTaskProgressModel() const;
    CachedTaskManagerView& GetCachedTaskManagerView() const;
    bool IsTaskPresentInCache(const std::string& taskID) const;
    bool IsTaskStateCompleteInCache(const std::string& taskID) const;
    bool IsTaskStateIncompleteInCache(const std::string& taskID) const;
    // Complete by now, which the task list has not shown yet.
    bool IsUnseenCompletedTask(const std::string& taskID) const;
    std::vector<std::string> GetUnseenCompletedTaskIDs() const;
    // What stands now counts as seen.
    void UpdatePlayerSeenCachedTaskList();
    bool AnyUnseenNewTasks() const;

    // --- the order in which tasks come into the list
    // Below 0 when the first comes first: by priority, then by the library's order.
    int CompareTaskPriority(const std::string& a, const std::string& b) const;
    void OrderTaskIDListByPriority(std::vector<std::string>& taskIDs) const;

    void CreateAndAddTasksFromRawTaskProperties(const RawTaskProperties& properties);
    void RemoveTasksFromLibrary(const std::vector<std::string>& taskIDs);

private:
    template <class Condition>
    std::vector<std::string> TasksWhere(Condition condition) const;

    PlayerProvider& m_playerProvider;
    StoryProgressionDataStore& m_storyProgressionDataStore;
    std::unique_ptr<WorldBuilderSceneParameters> m_sceneParameters;
    engine::SignalBus& m_signalBus;
};

}  // namespace Velmora
