/*
 * Opens the hub, plays tasks from it, and reacts to how they end. A finished main task and a
 * request from the UI both go through PresentTaskList to PresentHub, whose checks decide whether
 * the hub may open now. The session's RequestPresentTaskList stays set until a hub has been
 * enqueued.
 */
#include "world/ui/home_tasks.h"

#include "core/scenes/task_context.h"
#include "world/scene/held_screen.h"
#include "world/story/story_progression_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/hub/world_builder_hub_popup.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/scene_entry.h"
#include "world/ui/tasks/chapter_ceremonies.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

HomeTasks::HomeTasks(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController,
                     StoryProgressionManager& story, ChapterCeremonies& ceremonies, LevelPopupLauncher& levelPopups,
                     SceneEntry& sceneEntry, WorldBuilderSessionState& session)
    : m_ui(ui),
      m_taskController(taskController),
      m_story(story),
      m_ceremonies(ceremonies),
      m_levelPopups(levelPopups),
      m_sceneEntry(sceneEntry),
      m_session(session) {
    // Subscribing here means that the object must exist before the first of these events.
    ui.OnTaskListRequested.Add(this, &HomeTasks::PresentTaskList);
    taskController.OnTaskCompleted.Add(this, &HomeTasks::OnTaskCompleted);
    taskController.OnTaskFailed.Add(this, &HomeTasks::OnTaskActivationFailed);
}

void HomeTasks::PresentHub(const TabLaunchParameters& parameters) {
    if (!m_popupManager->HasNoActivePopup() || m_taskController.HasActiveTask() || m_ceremonies.IsPlaying()) return;
    if (m_story.CheckForNewContentAndProgressToNextChapterOrEpisode())
        m_story.RequestWriteProgressSaveDataToExternal(false);
    // A ceremony takes the hub's place; the request flag is left alone, since the hub has not been
    // shown.
    if (m_ceremonies.TryBeginAtOnce()) return;
    const auto* popup = m_popupManager->Enqueue<WorldBuilderHubPopup>([&](WorldBuilderHubPopup& hub) {
        hub.SetLaunchParameters(parameters);
        HeldScreen::WhileOpen(hub, m_ui, WorldBuilderUIMode::TaskListMode);
    });
    if (popup) m_session.RequestPresentTaskList = false;
}

void HomeTasks::Launch(const std::string& taskID) {
    // Holds its own copy of taskID, because it may run only after the hub has closed, when the
    // caller's string may be gone. The chapter is read at that time too.
    const auto play = [this, taskID] {
        m_taskController.StartActionsForTasks(TaskSourceType::Main, {}, taskID, m_story.CurrentChapter());
    };
    AbstractPopupController* hub = m_popupManager->CurrentPopup();
    if (!hub) return play();
    hub->DismissAndThen(play);
}

void HomeTasks::OnTaskCompleted(const TaskContext& context) {
    if (context.SourceType != TaskSourceType::Main) return;
    if (m_sceneEntry.ShouldOpenTaskList()) PresentTaskList();
}

void HomeTasks::OnTaskActivationFailed(TaskResult result) {
    // Failures other than a lack of means end here without a word to the player.
    if (result != TaskResult::CannotAfford) return;
    if (AbstractPopupController* hub = m_popupManager->CurrentPopup()) hub->Dismiss();
    m_levelPopups.TellOfMoreStars("out_of_stars");
}

}  // namespace Velmora
