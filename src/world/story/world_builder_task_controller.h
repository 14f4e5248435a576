#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/scenes/task_context.h"
#include "core/utils/event_notifier.h"
#include "engine/base/container.h"
#include "world/story/task_action.h"

namespace Velmora {

class IWorldBuilderUI;
class TaskManager;
class TaskManagerProvider;
struct TaskStepsModel;

// Plays tasks: takes the price, then lets one action after the other have its time. A task that leads into another
// scene stops there and goes on at its next action when the player comes home. Until the last action is done a task
// stays bought: whatever ends the game in between, it can be played again.
class WorldBuilderTaskController : public engine::Tracked {
public:
    using Callback = std::function<void()>;

    WorldBuilderTaskController(EventNotifier& eventNotifier, TaskManagerProvider& taskManagerProvider,
                               GameDataModelProvider& gameData)
        : m_eventNotifier(eventNotifier), m_taskManagerProvider(taskManagerProvider), m_gameData(gameData) {}

    engine::Event<ITaskAction&, const TaskContext&> OnTaskActionStarted;
    // The task's id, and the action that has ended, however it did.
    engine::Event<const std::string&, ITaskAction&> OnTaskChanged;
    engine::Event<const TaskContext&> OnTaskCompleted;
    // It can't be paid, or an action ended without success. A bought task stays bought.
    engine::Event<TaskResult> OnTaskFailed;

    // Empty when no task was played yet; after a failure it still names the task.
    std::string ActiveTask() const { return m_activeTaskContext ? m_activeTaskContext->Key : std::string(); }
    const TaskContext* ActiveTaskContext() const { return m_activeTaskContext ? &*m_activeTaskContext : nullptr; }
    int CurrentStep() const { return m_activeTaskContext ? m_activeTaskContext->Step : 0; }
    bool HasActiveTask() const { return !m_currentTaskActions.empty(); }
    bool HasNoActiveTask() const { return !HasActiveTask(); }

    // From its first action, or behind the search that it has led to. The chapter is for those who listen to the start.
    void StartActionsForTasks(TaskSourceType sourceType, const std::string& taskManagerKey, const std::string& taskID,
                              const std::string& chapterID, Callback onComplete = {});
    // From the context's step on.
    void TryStartActionsForIncompleteTask(TaskContext context, Callback onComplete = {});

    // False when the player can't pay; nothing is taken then.
    bool TryPayCostForTask(const std::string& taskID, TaskManager& taskManager);

    // For an action that leads out of the scene: what the actions before it have left for the end is done now, and the
    // context says where the task goes on. None when no task is played.
    std::optional<TaskContext> LeaveSceneWithTask();

private:
    engine::Routine InvokeActionsFromTask(TaskContext context, Callback onComplete);
    void CompletePlayedActions();
    void Fail(TaskResult result);
    void NotifyOfTaskEvent(const char* eventID, TaskSourceType sourceType, const std::string& taskID,
                           const std::string& chapterID);
    TaskStepsModel& Steps() const;
    void SaveNow();

    EventNotifier& m_eventNotifier;
    TaskManagerProvider& m_taskManagerProvider;
    GameDataModelProvider& m_gameData;
    engine::Inject<IWorldBuilderUI> m_ui;
    std::optional<TaskContext> m_activeTaskContext;
    std::vector<std::shared_ptr<ITaskAction>> m_currentTaskActions;
};

}  // namespace Velmora
