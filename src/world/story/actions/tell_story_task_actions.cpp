#include "engine/base/resources.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/expected_pictures.h"
#include "story/dialogue/dialogue_scene_info.h"
#include "world/scene/world_builder_scene.h"
#include "world/scene/world_builder_ui.h"
#include "world/story/actions/world_task_action.h"
#include "world/story/task_loader_utils.h"
#include "world/story/world_builder_task_controller.h"

namespace Velmora {

namespace {

// Which dialogue, as a task's file names it.
struct DialogueInfo {
    std::string scenePath;
    DESCRIBE(DialogueInfo, (), scenePath)
};

// For a look at what the task has just built, before somebody's words cover it.
constexpr double k_secondsToLook = 1;

// The place where they speak, and everybody who may.
std::vector<engine::SpriteRef> ExpectPicturesOfDialogue(const std::string& scenePath) {
    std::set<std::string> names = engine::PictureNamesIn(engine::Resources::Json(scenePath).value_or(nullptr));
    for (std::string& name : engine::PictureLibrary::List("cast")) names.insert(std::move(name));
    return engine::ExpectPictures(names);
}

engine::Routine PlayDialogue(IWorldBuilderUI& ui, std::string scenePath, bool destroyOnComplete) {
    // Workers read them first: nobody appears with a hitch.
    const auto pictures = ExpectPicturesOfDialogue(scenePath);
    co_await engine::Seconds(k_secondsToLook);
    const auto untilTheyAreRead = engine::Until([&pictures] { return engine::AreRead(pictures); });
    co_await untilTheyAreRead;
    co_await engine::UntilDone([&](auto done) { ui.PresentDialogue({scenePath}, destroyOnComplete, done); });
}

class PlayDialogueTaskAction
    : public TaskAction<PlayDialogueTaskAction, TaskActionType::PlayDialogue, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        co_await PlayDialogue(*m_scene.ui, m_dialogueInfo.scenePath, true);
        TaskResult = Velmora::TaskResult::Success;
    }

private:
    DialogueInfo m_dialogueInfo;
    DESCRIBE(PlayDialogueTaskAction, (), m_dialogueInfo)
};
REGISTER_TASK_ACTION(PlayDialogueTaskAction);

// Leads into a hidden-object scene. The task ends here for now and goes on at its next action when the player is back.
class LaunchHiddenObjectGameAction
    : public TaskAction<LaunchHiddenObjectGameAction, TaskActionType::LaunchHOGScene, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        Leave();
        co_return;
    }

protected:
    void Leave() {
        auto parameters = std::make_shared<GenericSceneParameters>();
        if (const auto context = m_scene.taskController->LeaveSceneWithTask())
            parameters->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter, *context);
        parameters->SetParameterOfType<std::string>("hiddenObjectGameplayType", "Task");
        parameters->SetParameterOfType<std::string>("DifficultyOverrideKey", m_levelDifficultyOverride);
        // A scene that isn't there must not hold up the story.
        if (!m_scene.sceneController->GoToHiddenObjectLevel(m_levelID, std::move(parameters)))
            TaskResult = Velmora::TaskResult::Success;
    }

private:
    std::string m_levelID;
    std::string m_levelDifficultyOverride;
    DESCRIBE(LaunchHiddenObjectGameAction, (), m_levelID, m_levelDifficultyOverride)
};
REGISTER_TASK_ACTION(LaunchHiddenObjectGameAction);

// The same, after somebody has said what there is to look for. He stays in the picture until the scene changes.
class LaunchHiddenObjectGameWithDialogueAction
    : public TaskAction<LaunchHiddenObjectGameWithDialogueAction, TaskActionType::LaunchHOGSceneWithDialogue,
                        LaunchHiddenObjectGameAction> {
public:
    engine::Routine Invoke() override {
        co_await PlayDialogue(*m_scene.ui, m_dialogueInfo.scenePath, false);
        Leave();
    }

private:
    DialogueInfo m_dialogueInfo;
    DESCRIBE(LaunchHiddenObjectGameWithDialogueAction, (LaunchHiddenObjectGameAction), m_dialogueInfo)
};
REGISTER_TASK_ACTION(LaunchHiddenObjectGameWithDialogueAction);

// Shows a little film in place of the world, between closing and opening curtains.
class ShowCinematicTaskAction
    : public TaskAction<ShowCinematicTaskAction, TaskActionType::ShowCinematic, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        co_await m_scene.sceneController->ShowThenHideAnimatedTransition();
        co_await m_scene.sceneController->PlayCinematic(Path);
        TaskResult = Velmora::TaskResult::Success;
    }

private:
    std::string Path;
    DESCRIBE(ShowCinematicTaskAction, (), Path)
};
REGISTER_TASK_ACTION(ShowCinematicTaskAction);

}  // namespace

}  // namespace Velmora
