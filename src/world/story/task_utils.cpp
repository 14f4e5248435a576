/*
 * Answers questions about a task by walking through its actions: which kinds of steps it has and
 * where they lead, or whether one type of action is among them. Nothing is stored between calls.
 */
#include "world/story/task_utils.h"

#include <algorithm>

#include "world/story/task_managers.h"

namespace Velmora {

// Kinds keep the order of the actions and their repeats, while sources are a set. PlayDialogue
// followed by LaunchHOGSceneWithDialogue gives the kinds Dialogue, Dialogue, Hog and the one
// source Narrative.
TaskUtils::TaskTypes TaskUtils::GetTaskTypes(const TaskLibrary::Actions& actions) {
    TaskTypes types;
    const auto add = [&types](std::initializer_list<const char*> kinds, const char* source) {
        types.kinds.insert(types.kinds.end(), kinds.begin(), kinds.end());
        types.sources.insert(source);
    };
    for (const auto& action : actions) {
        switch (action->ActionType()) {
            case TaskActionType::ConcurrentReplaceRemoveEntity:
            case TaskActionType::ReplaceEntity: add({"Place"}, "WorldBuilder"); break;
            case TaskActionType::CreateEntityFromOptions: add({"Choice"}, "WorldBuilder"); break;
            case TaskActionType::RemoveEntities:
            case TaskActionType::RemoveEntity: add({"Remove"}, "WorldBuilder"); break;
            case TaskActionType::LaunchHOGScene: add({"Hog"}, "Narrative"); break;
            case TaskActionType::LaunchHOGSceneWithDialogue: add({"Dialogue", "Hog"}, "Narrative"); break;
            case TaskActionType::PlayDialogue: add({"Dialogue"}, "Narrative"); break;
            // Other types, such as ShowCinematic, add neither kind nor source, so both can end up
            // empty.
            default: break;
        }
    }
    return types;
}

// An unknown task gives false, just like a task without such an action.
bool TaskUtils::DoesContainTaskAction(const std::string& taskID, const ITaskManager& taskManager, TaskActionType type) {
    const auto* actions = taskManager.GetTaskActions(taskID);
    return actions &&
           std::ranges::any_of(*actions, [type](const auto& action) { return action->ActionType() == type; });
}

}  // namespace Velmora
