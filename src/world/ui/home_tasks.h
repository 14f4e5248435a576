#pragma once

#include "core/popups/popup_manager.h"
#include "economy/player/player.h"
#include "world/story/task_result.h"

namespace Velmora {

class LevelPopupLauncher;
class SceneEntry;
class StoryProgressionManager;
class TaskManager;
class WorldBuilderTaskController;
class WorldBuilderUIController;
struct TaskContext;
struct WorldBuilderSessionState;

// What the player does with his stars: opens the list of tasks, takes the price, has the task played, and lets the
// story move on when a chapter has ended.
class HomeTasks : public engine::Tracked {
public:
    HomeTasks(WorldBuilderUIController& ui, WorldBuilderTaskController& taskController, TaskManager& tasks,
              StoryProgressionManager& story, LevelPopupLauncher& levelPopups, PlayerProvider& playerProvider,
              SceneEntry& sceneEntry, WorldBuilderSessionState& session);

    void PresentTaskList();

private:
    void OnTaskChosen(const std::string& taskID);
    void OnTaskCompleted(const TaskContext& context);
    void OnTaskActivationFailed(TaskResult result);
    void MoveStoryOn();
    void GiveProgressRewards();

    WorldBuilderUIController& m_ui;
    WorldBuilderTaskController& m_taskController;
    TaskManager& m_tasks;
    StoryProgressionManager& m_story;
    LevelPopupLauncher& m_levelPopups;
    PlayerProvider& m_playerProvider;
    SceneEntry& m_sceneEntry;
    WorldBuilderSessionState& m_session;
    engine::Inject<PopupManager> m_popupManager;
};

}  // namespace Velmora
