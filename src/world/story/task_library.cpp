/*
 * Holds the tasks by id, with a list of ids beside them that serves counting and index lookups.
 * New entries come into being through Get, which keeps the two together, and Remove takes an id
 * out of both. Lookups create nothing: an unknown task or an unset part gives null or nothing.
 */
#include "world/story/task_library.h"

#include <algorithm>

#include "core/utils/list_utils.h"
#include "core/utils/log_utils.h"
#include "world/story/task_action.h"

namespace Velmora {

namespace {

// The pointer leads into the stored task, so it must not be kept beyond that task's removal or
// replacement.
template <class Value>
const Value* PointerTo(const std::optional<Value>& value) {
    return value ? &*value : nullptr;
}

}  // namespace

bool TaskPrerequisiteCompletedTask::IsMet(const TaskProgressModel& progress) const {
    const TaskStateModel* task = progress.Tasks.TryGet(taskID);
    // A task without a saved state counts as not completed.
    return task && task->State == TaskState::Complete;
}

int TaskLibrary::CountBy(const std::function<bool(const std::string&)>& predicate) const {
    return static_cast<int>(std::ranges::count_if(m_identifiers, predicate));
}

int TaskLibrary::IndexOf(const std::string& taskID) const { return ListUtils::FindFirstIndex(m_identifiers, taskID); }

// Called for its side effect of creating the entry if there is none.
void TaskLibrary::AddIdentifier(const std::string& taskID) { Get(taskID); }

bool TaskLibrary::AddTask(const std::string& taskID, bool allowReplace) {
    if (!allowReplace && DoesTaskExist(taskID)) {
        LogUtils::ErrorLog("Trying to add task " + taskID + " when it already exists.");
        return false;
    }
    // The lists are set but empty, so lookups give a pointer to an empty list and not null. A
    // replaced task loses its old parts but keeps its place among the ids.
    Get(taskID) = {Actions{}, Costs{}, Prerequisites{}, std::nullopt, TaskPriority::Low};
    return true;
}

void TaskLibrary::Remove(const std::string& taskID) {
    m_tasks.erase(taskID);
    std::erase(m_identifiers, taskID);
}

const TaskLibrary::Actions* TaskLibrary::TryGetActions(const std::string& taskID) const {
    const Task* task = m_tasks.Find(taskID);
    return task ? PointerTo(task->actions) : nullptr;
}

const TaskLibrary::Costs* TaskLibrary::TryGetCosts(const std::string& taskID) const {
    const Task* task = m_tasks.Find(taskID);
    return task ? PointerTo(task->costs) : nullptr;
}

const TaskLibrary::Prerequisites* TaskLibrary::TryGetPrerequisites(const std::string& taskID) const {
    const Task* task = m_tasks.Find(taskID);
    return task ? PointerTo(task->prerequisites) : nullptr;
}

std::optional<TimeSpan> TaskLibrary::TryGetTimedUnlock(const std::string& taskID) const {
    const Task* task = m_tasks.Find(taskID);
    return task ? task->timedUnlock : std::nullopt;
}

TaskPriority TaskLibrary::GetPriority(const std::string& taskID) const {
    const Task* task = m_tasks.Find(taskID);
    // Low stands both for an unknown task and for one without a priority.
    return task ? task->priority.value_or(TaskPriority::Low) : TaskPriority::Low;
}

TaskLibrary::Task& TaskLibrary::Get(const std::string& taskID) {
    // Checked before the next step creates the entry, so that each id is listed once.
    if (!DoesTaskExist(taskID)) m_identifiers.push_back(taskID);
    return m_tasks[taskID];
}

}  // namespace Velmora
