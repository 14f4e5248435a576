/*
 * Works out the task list from what the player last saw, kept in CachedTaskManagerView, and from
 * what TaskManager reports now. The constructor restores the old view and queue, queues tasks that
 * have appeared since, and plans which ones leave and enter. The Try and All methods then carry
 * out that plan id by id, and CopyCurrentViewDataToCache stores the result. Completions must be
 * taken before introductions, since free places are counted as if the completed tasks had already
 * gone.
 */
#include "world/story/task_list_view_model.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "world/story/task_manager.h"

namespace Velmora {

namespace {

bool Contains(const std::vector<std::string>& list, const std::string& taskID) {
    return std::ranges::find(list, taskID) != list.end();
}

std::optional<std::string> TakeFirst(std::vector<std::string>& list) {
    if (list.empty()) return std::nullopt;
    std::string first = std::move(list.front());
    list.erase(list.begin());
    return first;
}

}  // namespace

TaskListViewModel::TaskListViewModel(TaskManager& taskManager) : m_taskManager(taskManager) {
    // Must run first, because new tasks are found by comparing the active ones with the restored
    // view.
    LoadPreviousTaskViewInformation();
    ProcessUnseenTaskViewInformation();
}

void TaskListViewModel::LoadPreviousTaskViewInformation() {
    const CachedTaskManagerView& seen = m_taskManager.GetCachedTaskManagerView();
    // The story may have moved on since.
    const auto exists = [this](const std::string& taskID) { return m_taskManager.TaskLibrary.DoesTaskExist(taskID); };
    const auto canWait = [&](const std::string& taskID) {
        return exists(taskID) && m_taskManager.ShouldDisplayTask(taskID);
    };
    // Completed tasks stay in the view here, since they still have to leave it through
    // TryGetNextTaskToComplete. The queue is stricter and drops what shouldn't be displayed any
    // more.
    std::ranges::copy_if(seen.TaskOrder, std::back_inserter(m_currentTaskViewIDs), exists);
    std::ranges::copy_if(seen.AwaitingTasksViews, std::back_inserter(m_prioritisedTaskIDsBuffer), canWait);
}

void TaskListViewModel::ProcessUnseenTaskViewInformation() {
    std::vector<std::string> newTaskIDs;
    for (const std::string& taskID : m_taskManager.GetActiveAndPurchasedTaskIDs()) {
        if (!Contains(m_currentTaskViewIDs, taskID)) newTaskIDs.push_back(taskID);
    }
    AddNewTasksToBuffer(newTaskIDs);
    m_newCompletedTasksIDs = m_taskManager.GetUnseenCompletedTaskIDs();
    TaskHaveUnseenChanges = !m_newCompletedTasksIDs.empty() || !newTaskIDs.empty();

    // The first look fills the list; later ones introduce what takes a free place.
    if (m_currentTaskViewIDs.empty()) return PopulateTaskListFromBuffer();
    // Only completions that stand in the view free a place. With A, B and C in it and A completed,
    // leaving is 1, staying is 2 and one id is popped; a completed D outside the view doesn't
    // count.
    const auto leaving = std::ranges::count_if(
        m_newCompletedTasksIDs, [this](const std::string& taskID) { return Contains(m_currentTaskViewIDs, taskID); });
    const int staying = static_cast<int>(m_currentTaskViewIDs.size()) - static_cast<int>(leaving);
    for (int place = staying; place < k_maxTaskToDisplay; ++place) {
        if (auto taskID = TryPopTaskIDFromBuffer()) m_newTasksToIntroduce.push_back(std::move(*taskID));
    }
}

void TaskListViewModel::AddNewTasksToBuffer(const std::vector<std::string>& taskIDs) {
    for (const std::string& taskID : taskIDs) {
        if (!Contains(m_prioritisedTaskIDsBuffer, taskID)) m_prioritisedTaskIDsBuffer.push_back(taskID);
    }
    // The whole queue is sorted again, so a new High task overtakes Low ones that were already
    // waiting.
    m_taskManager.OrderTaskIDListByPriority(m_prioritisedTaskIDsBuffer);
}

void TaskListViewModel::PopulateTaskListFromBuffer() {
    m_isDirty = true;
    for (int place = 0; place < k_maxTaskToDisplay; ++place) {
        if (const auto taskID = TryPopTaskIDFromBuffer()) AddTaskToViewModel(*taskID);
    }
}

std::optional<std::string> TaskListViewModel::TryPopTaskIDFromBuffer() { return TakeFirst(m_prioritisedTaskIDsBuffer); }

void TaskListViewModel::AddTaskToViewModel(const std::string& taskID) {
    if (Contains(m_currentTaskViewIDs, taskID)) {
        LogUtils::WarningLog("Attempted to add view that already exists Task");
        return;
    }
    m_currentTaskViewIDs.push_back(taskID);
}

std::optional<std::string> TaskListViewModel::TryGetNextTaskToComplete() {
    m_isDirty = true;
    auto taskID = TakeFirst(m_newCompletedTasksIDs);
    // A completed task that wasn't in the view is still returned; the erase then simply finds
    // nothing.
    if (taskID) std::erase(m_currentTaskViewIDs, *taskID);
    return taskID;
}

std::optional<std::string> TaskListViewModel::TryGetNewNextTaskToIntroduce() {
    m_isDirty = true;
    auto taskID = TakeFirst(m_newTasksToIntroduce);
    // The id left the queue in the constructor. If the view is saved before it is introduced, the
    // next model finds it again among the active tasks that the view lacks.
    if (taskID) AddTaskToViewModel(*taskID);
    return taskID;
}

std::vector<std::string> TaskListViewModel::MarkAllTaskCompleteAndIDGetList() {
    std::vector<std::string> taskIDs;
    while (auto taskID = TryGetNextTaskToComplete()) taskIDs.push_back(std::move(*taskID));
    return taskIDs;
}

std::vector<std::string> TaskListViewModel::IntroduceAllPendingNewTasksAndGetIDList() {
    std::vector<std::string> taskIDs;
    while (auto taskID = TryGetNewNextTaskToIntroduce()) taskIDs.push_back(std::move(*taskID));
    return taskIDs;
}

void TaskListViewModel::CopyCurrentViewDataToCache() {
    if (!m_isDirty) return;
    CachedTaskManagerView& seen = m_taskManager.GetCachedTaskManagerView();
    seen.TaskOrder = m_currentTaskViewIDs;
    seen.AwaitingTasksViews = m_prioritisedTaskIDsBuffer;
    // Comes after both lists are filled in, because this call marks the save data dirty and renews
    // the progress snapshot that completions are compared with.
    m_taskManager.UpdatePlayerSeenCachedTaskList();
    m_isDirty = false;
}

bool TaskListViewModel::AnyNewUnseenTasks(const TaskManager& taskManager) {
    const CachedTaskManagerView& seen = taskManager.GetCachedTaskManagerView();
    // A full view without unseen completions has no place to offer, so three standing tasks and a
    // waiting fourth give false.
    const bool hasRoom = seen.TaskOrder.size() < k_maxTaskToDisplay || !taskManager.GetUnseenCompletedTaskIDs().empty();
    if (!hasRoom) return false;
    return !seen.AwaitingTasksViews.empty() ||
           std::ranges::any_of(taskManager.GetActiveAndPurchasedTaskIDs(),
                               [&seen](const std::string& taskID) { return !Contains(seen.TaskOrder, taskID); });
}

void TaskListViewModel::DebugResetTaskListView(TaskManager& taskManager) {
    CachedTaskManagerView& seen = taskManager.GetCachedTaskManagerView();
    seen.TaskOrder.clear();
    seen.AwaitingTasksViews.clear();
    // With the view empty and present completions counted as seen, the next model fills the list
    // from scratch.
    taskManager.UpdatePlayerSeenCachedTaskList();
}

}  // namespace Velmora
