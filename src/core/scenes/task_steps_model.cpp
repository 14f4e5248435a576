/*
 * Remembers at which step a task goes on. GoOnAt drops the task's old entry before it adds the new
 * one, so the latest step replaces the earlier.
 */
#include "core/scenes/task_steps_model.h"

#include <algorithm>

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(TaskStepsModel);

static auto IsSameTask(const TaskContext& task) {
    // Step is left out, so an entry matches whatever step it holds. The predicate refers to the
    // task and must not outlive it.
    return [&task](const TaskContext& other) {
        return other.SourceType == task.SourceType && other.TaskManagerKey == task.TaskManagerKey &&
               other.Key == task.Key;
    };
}

void TaskStepsModel::GoOnAt(const TaskContext& task) {
    Forget(task);
    Tasks.push_back(task);
}

void TaskStepsModel::Forget(const TaskContext& task) { std::erase_if(Tasks, IsSameTask(task)); }

int TaskStepsModel::NextStepOf(const TaskContext& task) const {
    const auto found = std::ranges::find_if(Tasks, IsSameTask(task));
    return found == Tasks.end() ? 0 : found->Step;
}

}  // namespace Velmora
