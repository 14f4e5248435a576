#pragma once

#include <vector>

#include "core/persistence/serialization/data_model.h"
#include "core/scenes/task_context.h"

namespace Velmora {

// Where bought tasks go on that have led the player into another scene. Who closes the game after a search, but before
// the task's end, need not search again.
struct TaskStepsModel : DataModel<TaskStepsModel> {
    SavedVersion<1> Version;
    std::vector<TaskContext> Tasks;

    void GoOnAt(const TaskContext& task);
    void Forget(const TaskContext& task);
    // 0 for a task that begins at its beginning.
    int NextStepOf(const TaskContext& task) const;

    DESCRIBE(TaskStepsModel, (), Version, Tasks)
};

}  // namespace Velmora
