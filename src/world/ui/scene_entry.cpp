/*
 * Decides what the player is shown on arriving in the world, and starts it once the screen allows.
 * SetupSceneEntrySequence stops the old sequence, reads the scene parameters into members, lets
 * other services and then PlanOwnSteps fill one SceneEntryPlan, thins the plan out and hands what
 * is left to the sequencer. The order of showing comes from Order(), not from the order of
 * planning. The two flags about the scene that was left are set by ProcessTransitionParameters and
 * used up by ShouldOpenHogList, so whatever else reads them has to do so in between.
 */
#include "world/ui/scene_entry.h"

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/serialization/saved_models.h"
#include "core/scenes/task_context.h"
#include "core/scenes/transition_service.h"
#include "world/choices/world_builder_controller.h"
#include "world/choices/world_builder_pending_choices_ui_controller.h"
#include "world/story/story_progression_manager.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

namespace {

// Rewards come before what is asked of the player, and last of all the buttons are his.
const std::vector<SequenceTaskType>& Order() {
    using enum SequenceTaskType;
    // Each value of SequenceTaskType has its place here. RestoreDefaultUIMode must stay behind
    // OpenTaskList and OpenHOGReplay, because those two switch off the flag that it reads.
    static const std::vector<SequenceTaskType> order{LatePurchases,
                                                     MatchThreeRewardPopup,
                                                     PendingChoiceToApply,
                                                     SeasonPass,
                                                     LeagueOfMasteryPopup,
                                                     TokenAndShopEventPopup,
                                                     SignInRewards,
                                                     RateUs,
                                                     SpecialOfferPopups,
                                                     VaultPopups,
                                                     TaskNotifications,
                                                     OpenCrossPromo,
                                                     OpenTaskList,
                                                     OpenHOGReplay,
                                                     DailyReward,
                                                     VaultTransientIconCeremony,
                                                     SeasonPassTransientIconCeremony,
                                                     RestoreDefaultUIMode,
                                                     Lesson};
    return order;
}

}  // namespace

REGISTER_SAVED_MODEL(HomecomingModel, SavedAs::Trace);

SceneEntry::SceneEntry(SceneEntrySequencer& sequencer, WorldBuilderSessionState& session,
                       TransitionService& transitions, WorldBuilderUIController& ui, StoryProgressionManager& story,
                       GameDataModelProvider& models)
    : m_sequencer(sequencer),
      m_session(session),
      m_transitions(transitions),
      m_ui(ui),
      m_story(story),
      m_models(models) {}

// --- what the scene that was left says

void SceneEntry::ProcessTransitionParameters() {
    // Cleared before the early return, so that an arrival without parameters doesn't inherit the
    // answers of the one before.
    m_transitionedFromScene.clear();
    m_wasHogCrossFeatureSelected = m_wasMatchCrossFeatureSelected = false;
    const auto& parameters = m_transitions.SceneParameters;
    if (!parameters) return;
    // Only the presence of the parameter counts, not the bool in it. With both parameters present
    // the match flag stays false, so the two are never true together.
    m_wasHogCrossFeatureSelected =
        parameters->TryGetParameterOfType<bool>("hiddenObjectCrossFeatureSelected").has_value();
    m_wasMatchCrossFeatureSelected =
        !m_wasHogCrossFeatureSelected && parameters->TryGetParameterOfType<bool>("match3FeatureSelected").has_value();
    m_transitionedFromScene = parameters->GetParameterOfType<std::string>("fromScene");
}

bool SceneEntry::IsTaskActiveOnSceneEntry() const {
    const auto& parameters = m_transitions.SceneParameters;
    return parameters && parameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter).has_value();
}

// Until the opening has brought him home, the player only passes through; gifts wait for him.
bool SceneEntry::IsThereAHome() const {
    return m_worldBuilderController->LaunchParameters().ContentMode != WorldBuilderContentMode::Headless;
}

bool SceneEntry::ShouldOpenTaskList() const {
    // A chapter's end may be left over from a game that was closed in the middle of it.
    return m_session.RequestPresentTaskList || m_story.AreRewardsPending() || m_story.HasChapterToEnd() ||
           (m_wasHogCrossFeatureSelected && !m_wasMatchCrossFeatureSelected);
}

bool SceneEntry::ShouldOpenHogList() {
    // Both flags are taken before the result is worked out; inside the condition, short-circuiting
    // could leave one set. Coming from a hidden-object scene rules the list out even when the
    // session has asked for it.
    const bool isFromHog = std::exchange(m_wasHogCrossFeatureSelected, false);
    const bool isFromMatch = std::exchange(m_wasMatchCrossFeatureSelected, false);
    return !isFromHog && (m_session.RequestPresentHogList || isFromMatch);
}

// --- what is shown

void SceneEntry::SetupSceneEntrySequence() {
    m_sequencer.Reset();
    m_sequencer.SetTaskOrder(Order());
    ProcessTransitionParameters();
    m_ui.PushUIMode(WorldBuilderUIMode::Default, false, true);
    // Leaves before the services are asked and before HomecomingModel is touched, so such a visit
    // neither uses up a waiting popup nor counts as one in vain.
    if (!IsThereAHome() || IsTaskActiveOnSceneEntry()) return m_sequencer.ResetSequencedTasks();
    SceneEntryPlan plan;
    m_sequencer.PlanningEvent.Raise(plan);
    PlanOwnSteps(plan);
    // Needs the complete plan, since steps are weighed against each other. It also changes the
    // model's queue and counter, hence the write requested right after it.
    plan.DropWhatGivesWay(m_models.GetOrRegisterForCurrentPlayer<HomecomingModel>());
    m_models.RequestWriteProgressSaveDataToExternal("Homecoming");
    for (const SceneEntryPlan::Step& step : plan.Steps())
        m_sequencer.SequenceTask(step.type, step.body, step.waitsForEndOfFrame);
    RunWhenVisible(plan.WaitsForTransition());
}

void SceneEntry::PlanOwnSteps(SceneEntryPlan& plan) {
    if (m_pendingChoices && m_pendingChoices->AreItemsQueuedForWorldBuilder()) {
        plan.Add({.type = SequenceTaskType::PendingChoiceToApply,
                  .body =
                      [this](const SceneEntryTask::Pointer& task) {
                          task->MarkPopupShown();
                          // The routine belongs to the sequencer, so Reset stops it too. The steps
                          // behind this one wait until the callback completes the task.
                          m_sequencer.StartChildRoutine(
                              m_pendingChoices->ProcessAllQueuedWorldBuilderItems([task] { task->Complete(); }));
                      },
                  .waitsForTransition = true,
                  .isPopup = true});
    }
    // Wraps a call that opens a list. The flag is cleared so that RestoreDefaultMode, which runs
    // later, doesn't push the default mode over the open list. The step completes as soon as the
    // list is presented, without waiting for it to be closed.
    const auto show = [](std::function<void()> present) {
        return [present](const SceneEntryTask::Pointer& task) {
            task->SharedTaskData().ShouldRestoreDefaultMode = false;
            present();
            task->Complete();
        };
    };
    // Has to be asked before ShouldOpenHogList: after a hidden-object scene that call clears the
    // flag which opens the task list here.
    if (ShouldOpenTaskList())
        plan.Add({.type = SequenceTaskType::OpenTaskList,
                  .body = show([this] { m_ui.PresentTaskList(); }),
                  .isPopup = true});
    if (ShouldOpenHogList())
        plan.Add({.type = SequenceTaskType::OpenHOGReplay,
                  .body = show([this] { m_ui.PresentHOGList(); }),
                  .isPopup = true});
    plan.Add({.type = SequenceTaskType::RestoreDefaultUIMode,
              .body = [this](const auto& task) { RestoreDefaultMode(task); }});
}

void SceneEntry::RestoreDefaultMode(const SceneEntryTask::Pointer& task) {
    if (task->SharedTaskData().ShouldRestoreDefaultMode) m_ui.PushUIMode(WorldBuilderUIMode::Default, false, true);
    task->Complete();
}

void SceneEntry::RunWhenVisible(bool waitsForTransition) {
    if (!waitsForTransition || !m_transitions.IsTransitioning()) return m_sequencer.RunSequencedTasks();
    // The handler removes itself on its first call; otherwise each later transition would start
    // the sequence again.
    m_transitions.TransitionCompleteEvent.Add(this, [this](const std::string&) {
        m_transitions.TransitionCompleteEvent.RemoveAll(this);
        m_sequencer.RunSequencedTasks();
    });
}

}  // namespace Velmora
