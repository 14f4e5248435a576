#pragma once

#include <string>

#include "core/scenes/world_builder_session_state.h"
#include "engine/base/container.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class GameDataModelProvider;
class StoryProgressionManager;
class TransitionService;
class WorldBuilderController;
class WorldBuilderPendingChoicesUIController;
class WorldBuilderUIController;

// Coming home: decides what the player is shown, and has it shown as soon as he can see it. Who comes back in the
// middle of a task goes on with that and sees nothing else.
class SceneEntry : public engine::Tracked {
public:
    SceneEntry(SceneEntrySequencer& sequencer, WorldBuilderSessionState& session, TransitionService& transitions,
               WorldBuilderUIController& ui, StoryProgressionManager& story, GameDataModelProvider& models);

    void SetupSceneEntrySequence();

    // --- what the scene that was left says
    // "M3", "HOG", or empty.
    const std::string& TransitionedFromScene() const { return m_transitionedFromScene; }
    bool IsTaskActiveOnSceneEntry() const;
    bool ShouldOpenTaskList() const;
    // Answers once.
    bool ShouldOpenHogList();

private:
    void ProcessTransitionParameters();
    bool IsThereAHome() const;
    void PlanOwnSteps(SceneEntryPlan& plan);
    void RestoreDefaultMode(const SceneEntryTask::Pointer& task);
    void RunWhenVisible(bool waitsForTransition);

    SceneEntrySequencer& m_sequencer;
    WorldBuilderSessionState& m_session;
    TransitionService& m_transitions;
    WorldBuilderUIController& m_ui;
    StoryProgressionManager& m_story;
    GameDataModelProvider& m_models;
    engine::Inject<WorldBuilderController> m_worldBuilderController;
    engine::Inject<WorldBuilderPendingChoicesUIController> m_pendingChoices;
    std::string m_transitionedFromScene;
    bool m_wasHogCrossFeatureSelected = false;
    bool m_wasMatchCrossFeatureSelected = false;
};

}  // namespace Velmora
