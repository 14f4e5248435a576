#include "world/ui/home_tasks.h"

#include "core/scenes/task_context.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/plain_task_list_popup.h"
#include "world/ui/scene_entry.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

HomeTasks::HomeTasks(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController, TaskManager& tasks,
                     StoryProgressionManager& story, LevelPopupLauncher& levelPopups, PlayerProvider& playerProvider,
                     SceneEntry& sceneEntry, WorldBuilderSessionState& session)
    : m_ui(ui),
      m_taskController(taskController),
      m_tasks(tasks),
      m_story(story),
      m_levelPopups(levelPopups),
      m_playerProvider(playerProvider),
      m_sceneEntry(sceneEntry),
      m_session(session) {
    ui.OnTaskListRequested.Add(this, &HomeTasks::PresentTaskList);
    taskController.OnTaskCompleted.Add(this, &HomeTasks::OnTaskCompleted);
    taskController.OnTaskFailed.Add(this, &HomeTasks::OnTaskActivationFailed);
}

// --- the list

void HomeTasks::PresentTaskList() {
    if (!m_popupManager->HasNoActivePopup() || m_taskController.HasActiveTask()) return;
    MoveStoryOn();
    auto* popup = m_popupManager->Enqueue<PlainTaskListPopup>([this](PlainTaskListPopup& list) {
        list.OnTaskChosen.Add(this, &HomeTasks::OnTaskChosen);
        list.OnPopupClosed.Add(this, [this] { m_ui.PopUIMode(WorldBuilderUIMode::TaskListMode, false); });
    });
    if (!popup) return;
    m_ui.PushUIMode(WorldBuilderUIMode::TaskListMode, true);
    m_session.RequestPresentTaskList = false;
}

void HomeTasks::OnTaskChosen(const std::string& taskID) {
    auto* list = dynamic_cast<PlainTaskListPopup*>(m_popupManager->CurrentPopup());
    if (!list || list->IsDismissing()) return;
    if (!m_tasks.IsTaskPurchased(taskID) && !m_taskController.TryPayCostForTask(taskID, m_tasks)) return;
    m_playerProvider.Player().Inventory().SyncAllViewsWithInventory();
    list->OnPopupClosed.Add(this, [this, taskID] {
        m_taskController.StartActionsForTasks(TaskSourceType::Main, {}, taskID, m_story.CurrentChapter());
    });
    list->Dismiss();
}

void HomeTasks::OnTaskActivationFailed(TaskResult result) {
    if (result != TaskResult::CannotAfford) return;
    if (AbstractPopupController* list = m_popupManager->CurrentPopup()) list->Dismiss();
    m_levelPopups.TryLaunchOutOfStarsPopup();
}

// --- the story

void HomeTasks::OnTaskCompleted(const TaskContext& context) {
    if (context.SourceType == TaskSourceType::Main && m_sceneEntry.ShouldOpenTaskList()) PresentTaskList();
}

// The ceremonies are to come; until then every end counts as seen as soon as the player looks.
void HomeTasks::MoveStoryOn() {
    GiveProgressRewards();
    if (m_story.IsCurrentEpisodeComplete()) m_story.OnEpisodeCompleteSeenByUser();
    else if (m_story.IsCurrentChapterComplete()) m_story.OnChapterCompleteSeenByUser();
    m_story.CheckForNewContentAndProgressToNextChapterOrEpisode();
    m_story.RequestWriteProgressSaveDataToExternal(false);
}

// First given and then marked as seen: a game that ends in between gives them once more instead of never.
void HomeTasks::GiveProgressRewards() {
    const float progress = m_story.GetCurrentChapterProgress();
    const auto rewards = m_story.GetRewardsForCompletionInterval(m_story.ChapterProgressionSeenByUser, progress);
    for (const ProgressRewardModel& reward : rewards)
        m_playerProvider.Player().AddRewards(reward.StandardRewards(), false);
    m_story.UpdateProgressionSeenByUserToChapterProgression();
    if (rewards.empty()) return;
    m_playerProvider.Player().Inventory().SyncAllViewsWithInventory();
    m_story.RequestWriteProgressSaveDataToExternal(true);
}

}  // namespace Velmora
