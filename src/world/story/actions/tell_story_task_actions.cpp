/*
 * Plays the parts of a task that cover or leave the world: dialogues, little films and
 * hidden-object levels. Actions with a dialogue or a film first pass the content gate in
 * TaskActionGatedBase and do their work in PostGateAsync, while the plain level launch runs
 * straight from Invoke. Each sets TaskResult as its last step, so an action whose gated stay
 * doesn't begin sets none here.
 */
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/dialogue_scene_info.h"
#include "world/scene/world_builder_scene.h"
#include "world/scene/world_builder_ui.h"
#include "world/story/actions/world_task_action.h"
#include "world/story/task_loader_utils.h"
#include "world/story/world_builder_task_controller.h"

namespace Velmora {

namespace {

// For a look at what the task has just built, before somebody's words cover it.
constexpr double k_secondsToLook = 1;

// The dialogue is taken by value because the routine outlives the call: the copy stays in its
// frame while it waits. The ui is only referred to and has to live until the routine ends.
engine::Routine PlayDialogue(IWorldBuilderUI& ui, DialogueSystem::DialogueSceneInfo dialogue, bool destroyOnComplete) {
    co_await engine::Seconds(k_secondsToLook);
    // The UI gets done as the callback that ends the wait, so the task stands still here until the
    // UI calls it.
    co_await engine::UntilDone([&](auto done) { ui.PresentDialogue(dialogue, destroyOnComplete, done); });
}

class PlayDialogueTaskAction
    : public TaskAction<PlayDialogueTaskAction, TaskActionType::PlayDialogue, TaskActionGatedBase> {
public:
    MentionedNames Mentions() const override { return {{NamedThing::Dialogue, m_dialogueInfo.NormalisedPath()}}; }

protected:
    // The base asks for this name before PostGateAsync runs, so it may depend only on data that
    // the action has from the start.
    std::string CreateDependency() const override { return m_dialogueInfo.ContentDependency(); }
    engine::Routine PostGateAsync() override {
        co_await PlayDialogue(*m_scene.ui, m_dialogueInfo, true);
        TaskResult = Velmora::TaskResult::Success;
    }

private:
    DialogueSystem::DialogueSceneInfo m_dialogueInfo;
    DESCRIBE(PlayDialogueTaskAction, (), m_dialogueInfo)
};
REGISTER_TASK_ACTION(PlayDialogueTaskAction);

// The task ends here for now and goes on at its next action when the player is back.
TaskResult GoToHiddenObjectLevel(const WorldBuilderSceneParameters& scene, const std::string& levelID,
                                 const std::string& difficulty) {
    auto parameters = std::make_shared<GenericSceneParameters>();
    // The task's context travels in the parameters, so it has to be put in before they are moved
    // into the scene change. Without a context the entry is left out and the level is opened all
    // the same.
    if (const auto context = scene.taskController->LeaveSceneWithTask())
        parameters->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter, *context);
    parameters->SetParameterOfType<std::string>("hiddenObjectGameplayType", "Task");
    parameters->SetParameterOfType<std::string>("DifficultyOverrideKey", difficulty);
    // A scene that isn't there must not hold up the story.
    return scene.sceneController->GoToHiddenObjectLevel(levelID, std::move(parameters)) ? TaskResult::CancelledByUser
                                                                                        : TaskResult::Success;
}

// Leads into a hidden-object scene.
class LaunchHiddenObjectGameAction
    : public TaskAction<LaunchHiddenObjectGameAction, TaskActionType::LaunchHOGScene, WorldTaskAction> {
public:
    engine::Routine Invoke() override {
        // CancelledByUser means here that the change to the level was accepted, not that the
        // player refused. Success means that it was not, and the task needn't wait for a return.
        TaskResult = GoToHiddenObjectLevel(m_scene, m_levelID, m_levelDifficultyOverride);
        // Nothing is awaited in this body, so co_return is what makes it a coroutine; without it
        // the function would have to return a Routine itself.
        co_return;
    }
    MentionedNames Mentions() const override { return {{NamedThing::HiddenObjectLevel, m_levelID}}; }

private:
    std::string m_levelID;
    std::string m_levelDifficultyOverride;
    DESCRIBE(LaunchHiddenObjectGameAction, (), m_levelID, m_levelDifficultyOverride)
};
REGISTER_TASK_ACTION(LaunchHiddenObjectGameAction);

// The same, after somebody has said what there is to look for. He stays in the picture until the scene changes.
class LaunchHiddenObjectGameWithDialogueAction
    : public TaskAction<LaunchHiddenObjectGameWithDialogueAction, TaskActionType::LaunchHOGSceneWithDialogue,
                        TaskActionGatedBase> {
public:
    MentionedNames Mentions() const override {
        return {{NamedThing::Dialogue, m_dialogueInfo.NormalisedPath()}, {NamedThing::HiddenObjectLevel, m_levelID}};
    }

protected:
    std::string CreateDependency() const override { return m_dialogueInfo.ContentDependency(); }
    engine::Routine PostGateAsync() override {
        co_await PlayDialogue(*m_scene.ui, m_dialogueInfo, false);
        TaskResult = GoToHiddenObjectLevel(m_scene, m_levelID, m_levelDifficultyOverride);
    }

private:
    DialogueSystem::DialogueSceneInfo m_dialogueInfo;
    std::string m_levelID;
    std::string m_levelDifficultyOverride;
    DESCRIBE(LaunchHiddenObjectGameWithDialogueAction, (), m_dialogueInfo, m_levelID, m_levelDifficultyOverride)
};
REGISTER_TASK_ACTION(LaunchHiddenObjectGameWithDialogueAction);

// Shows a little film in place of the world, between closing and opening curtains.
class ShowCinematicTaskAction
    : public TaskAction<ShowCinematicTaskAction, TaskActionType::ShowCinematic, TaskActionGatedBase> {
public:
    MentionedNames Mentions() const override { return {{NamedThing::Cinematic, Path}}; }

protected:
    std::string CreateDependency() const override { return CinematicEngine::ContentDependencyOf(Path); }
    engine::Routine PostGateAsync() override {
        co_await m_scene.sceneController->ShowThenHideAnimatedTransition();
        // The film is asked for only when the transition's routine has ended. Its own routine is
        // awaited too, so success is not reported while it still runs.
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
