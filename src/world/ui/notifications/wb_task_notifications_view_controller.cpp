/*
 * Announces new tasks with cards, one after another, either as a step of the scene entry or after
 * a completed task. Both ways end in PresentNotifications, which shows the pending tasks that
 * aren't in the saved list of seen ones. Each card presented is added to that list and a save is
 * requested. A change of the UI mode cancels the run, and the button's call to action is kept
 * hidden meanwhile.
 */
#include "world/ui/notifications/wb_task_notifications_view_controller.h"

#include <algorithm>

#include "world/story/story_progression_data_store.h"
#include "world/story/task_list_view_model.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/notifications/task_unlocked_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(TaskNotificationAnimator);
REGISTER_COMPONENT(WBTaskNotificationsViewController);

void WBTaskNotificationsViewController::OnCreated() {
    m_sequencer->PlanningEvent.Add(this, [this](SceneEntryPlan& plan) {
        // Without cards to show no step is planned at all. The ids are gathered again when the
        // step runs.
        if (!ShouldShowTaskNotifications()) return;
        plan.Add({.type = SequenceTaskType::TaskNotifications,
                  .body = [this](const auto& task) { StartRoutine(PresentNotifications(task)); },
                  .waitsForTransition = true});
    });
    m_taskController->OnTaskCompleted.Add(this, [this](const TaskContext&) { StartRoutine(PresentBehindTask()); });
}

bool WBTaskNotificationsViewController::ShouldShowTaskNotifications() const {
    return m_levels->CurrentLevel() >= k_firstLevel && !(m_tutorials && m_tutorials->HasActiveTutorial()) &&
           !GetTaskIDsToShow().empty();
}

// The interface comes back first. When the list opens instead, that tells it all.
engine::Routine WBTaskNotificationsViewController::PresentBehindTask() {
    // Held from before the first wait until the cards are through, so the call to action can't
    // show in between. PresentNotifications takes a second hold within this one.
    const QuietButton quiet(*this);
    co_await engine::NextFrame();
    const auto untilBack = engine::Until([this] { return !m_ui->UIIsUpdating(); });
    co_await untilBack;
    if (m_ui->CurrentUIModeIsTopLevel() && ShouldShowTaskNotifications()) co_await PresentNotifications(nullptr);
}

void WBTaskNotificationsViewController::KeepButtonQuiet(bool isQuiet) {
    if (!m_callToAction) return;
    // Only the first hold saves the earlier state, since later ones would read the hiding done
    // here. With two nested holds the count goes 1, 2, 1, 0, and at 0 the saved state returns.
    if (isQuiet && m_reasonsForQuiet == 0) m_wasQuietBefore = m_callToAction->ForceHideCTA();
    m_reasonsForQuiet += isQuiet ? 1 : -1;
    m_callToAction->SetForceHideCTA(m_reasonsForQuiet > 0 || m_wasQuietBefore);
}

std::vector<std::string> WBTaskNotificationsViewController::GetTaskIDsToShow() const {
    std::vector<std::string> taskIDs = TaskListViewModel(*m_taskManager).GetPendingNewTaskIDs();
    const std::vector<std::string>& seen = m_taskManager->GetCachedTaskManagerView().SeenTaskNotifications;
    std::erase_if(taskIDs, [&](const std::string& id) { return std::ranges::find(seen, id) != seen.end(); });
    return taskIDs;
}

engine::Routine WBTaskNotificationsViewController::PresentNotifications(SceneEntryTask::Pointer task) {
    m_cancelled = false;
    m_ui->OnUIModeChanged.Add(this, [this] { m_cancelled = true; });
    {
        // The inner block ends before the task completes, so this hold on the button is released
        // before the sequence moves on.
        const QuietButton quiet(*this);
        const Impatience impatience(*m_input);
        for (const std::string& taskID : GetTaskIDsToShow()) {
            // Tasks not reached yet aren't marked as seen, so they stay due for the next occasion.
            if (m_cancelled) break;
            co_await PresentCard(taskID, impatience);
        }
    }
    m_ui->OnUIModeChanged.RemoveAll(this);
    if (task) task->Complete();
}

// The id is taken by value because the routine lives across frames. The reference to impatience
// holds since the caller waits for this routine.
engine::Routine WBTaskNotificationsViewController::PresentCard(std::string taskID, const Impatience& impatience) {
    engine::Object& object = m_card.Instantiate(GetObject().Parent());
    const engine::Ref<TaskNotificationAnimator> card = object.Get<TaskNotificationAnimator>();
    if (!card) co_return;
    if (auto* view = object.GetInChildren<TaskUnlockedViewController>()) view->Initialise(taskID);
    card->ImpactEvent.Add(this, [this] {
        if (m_taskButtonAnimator) m_taskButtonAnimator->SetTrigger("Punch");
    });
    // Shared with the animation's callback, which may still come after a cancelled routine has
    // ended.
    const auto isOver = std::make_shared<bool>(false);
    std::function<void()> onPresented = [isOver] { *isOver = true; };
    card->TriggerAnimation("Present", std::move(onPresented));
    constexpr float k_hurriedSpeed = 3;
    while (!*isOver && !m_cancelled) {
        if (card && impatience.HasTapped()) card->Get<engine::Animator>()->SetSpeed(k_hurriedSpeed);
        co_await engine::NextFrame();
    }
    if (card) card->GetObject().Destroy();
    // A card cut short by a change of mode counts as seen too; one without its animator component
    // returned earlier and doesn't.
    MarkNotificationAsSeen(taskID);
}

void WBTaskNotificationsViewController::MarkNotificationAsSeen(const std::string& taskID) {
    m_taskManager->GetCachedTaskManagerView().SeenTaskNotifications.push_back(taskID);
    m_dataStore->MarkSaveDataDirty();
    m_dataStore->RequestWriteProgressSaveDataToExternal(false);
}

}  // namespace Velmora
