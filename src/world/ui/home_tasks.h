#pragma once

#include "core/popups/popup_manager.h"
#include "world/story/task_result.h"
#include "world/ui/hub/tabulated_popup.h"

namespace Velmora {

class ChapterCeremonies;
class LevelPopupLauncher;
class SceneEntry;
class StoryProgressionManager;
class WorldBuilderTaskController;
class WorldBuilderUIController;
struct TaskContext;
struct WorldBuilderSessionState;

// The way from the player's stars to what they change: opens the hub with its list of tasks, has a bought task played,
// and opens the list again when there is something to celebrate.
class HomeTasks : public engine::Tracked {
public:
    HomeTasks(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController, StoryProgressionManager& story,
              ChapterCeremonies& ceremonies, LevelPopupLauncher& levelPopups, SceneEntry& sceneEntry,
              WorldBuilderSessionState& session);

    void PresentTaskList() { PresentHub({"taskList", {}}); }
    // Any tab of the hub. Nothing happens while a popup is open or a task is played.
    void PresentHub(const TabLaunchParameters& parameters);
    // Closes the hub and plays the task, which is bought already.
    void Launch(const std::string& taskID);

private:
    void OnTaskCompleted(const TaskContext& context);
    void OnTaskActivationFailed(TaskResult result);

    WorldBuilderUIController& m_ui;
    WorldBuilderTaskController& m_taskController;
    StoryProgressionManager& m_story;
    ChapterCeremonies& m_ceremonies;
    LevelPopupLauncher& m_levelPopups;
    SceneEntry& m_sceneEntry;
    WorldBuilderSessionState& m_session;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
