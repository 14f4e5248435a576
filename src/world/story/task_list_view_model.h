#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Velmora {

class TaskManager;

// Decides which tasks stand in the task list, at most three, and what is new since the player looked last: completed
// ones that leave it, and waiting ones that take their places. Made anew each time the list opens:
//
//     TaskListViewModel model(taskManager);
//     for (auto& id : model.MarkAllTaskCompleteAndIDGetList()) ...          // their ceremonies
//     for (auto& id : model.IntroduceAllPendingNewTasksAndGetIDList()) ...  // and theirs
//     model.CopyCurrentViewDataToCache();                                   // the player has seen it
class TaskListViewModel {
public:
    static constexpr int k_maxTaskToDisplay = 3;

    explicit TaskListViewModel(TaskManager& taskManager);

    bool TaskHaveUnseenChanges = false;

    const std::vector<std::string>& CurrentTaskIDViewOrder() const { return m_currentTaskViewIDs; }
    const std::vector<std::string>& GetPendingNewTaskIDs() const { return m_newTasksToIntroduce; }
    bool TasksToComplete() const { return !m_newCompletedTasksIDs.empty(); }
    bool TasksToIntroduce() const { return !m_newTasksToIntroduce.empty(); }
    bool BufferedTasksWaiting() const { return !m_prioritisedTaskIDsBuffer.empty(); }

    // Each takes one task off the list, or puts one on it. None when there are no more.
    std::optional<std::string> TryGetNextTaskToComplete();
    std::optional<std::string> TryGetNewNextTaskToIntroduce();
    std::vector<std::string> MarkAllTaskCompleteAndIDGetList();
    std::vector<std::string> IntroduceAllPendingNewTasksAndGetIDList();

    // What the list shows now counts as seen, if anything changed.
    void CopyCurrentViewDataToCache();

    // Whether there would be something new to see, without opening the list.
    static bool AnyNewUnseenTasks(const TaskManager& taskManager);
    static void DebugResetTaskListView(TaskManager& taskManager);

private:
    void LoadPreviousTaskViewInformation();
    void ProcessUnseenTaskViewInformation();
    void AddNewTasksToBuffer(const std::vector<std::string>& taskIDs);
    void PopulateTaskListFromBuffer();
    std::optional<std::string> TryPopTaskIDFromBuffer();
    void AddTaskToViewModel(const std::string& taskID);

    TaskManager& m_taskManager;
    bool m_isDirty = false;
    std::vector<std::string> m_currentTaskViewIDs;
    std::vector<std::string> m_prioritisedTaskIDsBuffer;
    std::vector<std::string> m_newCompletedTasksIDs;
    std::vector<std::string> m_newTasksToIntroduce;
};

}  // namespace Velmora
