#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Velmora {

// Whose tasks: the story's, or those of an event.
enum class TaskSourceType { Main, SeasonPassEvent };
DESCRIBE_ENUM(TaskSourceType, Main, SeasonPassEvent)

// A story task that is being played, and the action it has come to. It travels as the scene parameter "taskContext"
// when a task leads into another scene, so that it goes on at its next action when the player comes home.
struct TaskContext {
    static constexpr const char* k_sceneParameter = "taskContext";

    TaskSourceType SourceType = TaskSourceType::Main;
    std::string TaskManagerKey;  // empty for the story
    int Step = 0;
    std::string Key;  // the task's id

    bool operator==(const TaskContext&) const = default;
    DESCRIBE(TaskContext, (), SourceType, TaskManagerKey, Step, Key)
};

}  // namespace Velmora
