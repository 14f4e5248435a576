#include "world/story/world_builder_task_controller.h"

#include "core/scenes/task_steps_model.h"
#include "core/utils/log_utils.h"
#include "engine/base/storage/joint_write.h"
#include "world/scene/held_screen.h"
#include "world/story/task_manager.h"

namespace Velmora {

// --- paying

bool WorldBuilderTaskController::TryPayCostForTask(const std::string& taskID, TaskManager& taskManager) {
    bool isPaid = false;
    {
        // The stars and the task are stored in two places: in both, or in neither.
        const engine::JointWrite together;
        isPaid = taskManager.TryPayCostsForTask(taskID);
        if (isPaid) {
            taskManager.SetTaskState(taskID, TaskState::Purchased);
            SaveNow();
        }
    }
    if (!isPaid) {
        OnTaskFailed.Raise(TaskResult::CannotAfford);
        return false;
    }
    taskManager.LogTaskPurchase(taskID);
    return true;
}

TaskStepsModel& WorldBuilderTaskController::Steps() const {
    return m_gameData.GetOrRegisterForCurrentPlayer<TaskStepsModel>();
}

void WorldBuilderTaskController::SaveNow() { m_gameData.RequestWriteProgressSaveDataToExternal("Story", true); }

// --- playing

void WorldBuilderTaskController::StartActionsForTasks(TaskSourceType sourceType, const std::string& taskManagerKey,
                                                      const std::string& taskID, const std::string& chapterID,
                                                      Callback onComplete) {
    NotifyOfTaskEvent("OnTaskStarted", sourceType, taskID, chapterID);
    TaskContext task{sourceType, taskManagerKey, 0, taskID};
    task.Step = Steps().NextStepOf(task);
    TryStartActionsForIncompleteTask(std::move(task), std::move(onComplete));
}

void WorldBuilderTaskController::TryStartActionsForIncompleteTask(TaskContext context, Callback onComplete) {
    // Two tasks at a time would fight for the camera. The older one stays bought.
    engine::RoutineRunner::StopAll(this);
    CompletePlayedActions();
    engine::RoutineRunner::Start(InvokeActionsFromTask(std::move(context), std::move(onComplete)), this);
}

engine::Routine WorldBuilderTaskController::InvokeActionsFromTask(TaskContext context, Callback onComplete) {
    m_activeTaskContext = context;
    ITaskManager* manager = m_taskManagerProvider.GetTaskManager(context.SourceType, context.TaskManagerKey);
    if (!manager) {
        LogUtils::ErrorLog(fmt::format("Couldn't get TaskManager for TaskSourceType {} taskManagerKey {}",
                                       engine::EnumName(context.SourceType), context.TaskManagerKey));
        co_return;
    }
    const TaskLibrary::Actions* actions = manager->GetTaskActions(context.Key);
    if (!actions) {
        LogUtils::ErrorLog("There are no actions for the task " + context.Key);
        Fail(TaskResult::CancelledByUser);
        co_return;
    }
    // From the first action to the last: buttons that come and go in between would only be in the way.
    HeldScreen screen(m_ui.Find(), WorldBuilderUIMode::UIHiddenMode);
    m_currentTaskActions = *actions;
    for (const auto& action : m_currentTaskActions) action->Reset();
    for (int step = context.Step; step < static_cast<int>(m_currentTaskActions.size()); ++step) {
        const std::shared_ptr<ITaskAction> action = m_currentTaskActions[static_cast<std::size_t>(step)];
        m_activeTaskContext->Step = step;
        OnTaskActionStarted.Raise(*action, *m_activeTaskContext);
        // On its own, so that a broken action ends the task and not the game's telling of it.
        const engine::RoutineHandle playing = engine::RoutineRunner::Start(action->Invoke(), this);
        co_await playing.Ended();
        OnTaskChanged.Raise(context.Key, *action);
        if (action->TaskResult == TaskResult::Success) continue;
        screen.GiveBack();
        Fail(action->TaskResult);
        co_return;
    }
    CompletePlayedActions();
    manager->SetTaskState(context.Key, TaskState::Complete);
    Steps().Forget(context);
    SaveNow();
    screen.GiveBack();
    NotifyOfTaskEvent("OnTaskComplete", context.SourceType, context.Key, {});
    // The next task may begin while others are told of the end of this one.
    const TaskContext completed = *std::exchange(m_activeTaskContext, std::nullopt);
    if (onComplete) onComplete();
    OnTaskCompleted.Raise(completed);
}

// In the order in which they were played. None of it is done twice.
void WorldBuilderTaskController::CompletePlayedActions() {
    const auto actions = std::exchange(m_currentTaskActions, {});
    for (const auto& action : actions) {
        action->OnTaskComplete.Raise();
        action->OnTaskComplete.Clear();
    }
}

std::optional<TaskContext> WorldBuilderTaskController::LeaveSceneWithTask() {
    if (!m_activeTaskContext) return std::nullopt;
    for (const auto& action : m_currentTaskActions) {
        action->OnTaskComplete.Raise();
        action->OnTaskComplete.Clear();
    }
    ++m_activeTaskContext->Step;
    return m_activeTaskContext;
}

void WorldBuilderTaskController::Fail(TaskResult result) {
    // What was left for the end isn't done, but neither does it stay in the way.
    for (const auto& action : std::exchange(m_currentTaskActions, {})) action->OnTaskComplete.Clear();
    OnTaskFailed.Raise(result);
}

void WorldBuilderTaskController::NotifyOfTaskEvent(const char* eventID, TaskSourceType sourceType,
                                                   const std::string& taskID, const std::string& chapterID) {
    m_eventNotifier.NotifyListeners(
        {eventID, {{"TaskSource", static_cast<int>(sourceType)}, {"TaskID", taskID}, {"ChapterID", chapterID}}});
}

}  // namespace Velmora
