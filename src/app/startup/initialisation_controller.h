#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "analytics/loading_monitor.h"
#include "app/startup/startup_steps.h"
#include "app/startup/task_sequencer.h"
#include "core/persistence/conflicts/conflict_resolution_initilisation.h"
#include "core/utils/startup_work.h"
#include "engine/base/event.h"

namespace Velmora::Core::Initialisation {

// Brings the game up: hands the steps of a start to the sequencer, each with the work that the parts of the game have
// supplied for it. The scenes on the way complete its triggers: the launcher when the save is chosen, the consent scene
// when the player has agreed, the title when he presses Play.
class InitialisationController : public engine::Tracked {
public:
    static constexpr const char* k_initPhaseConflictResolutionComplete = "ConflictResolutionComplete";
    static constexpr const char* k_initPhaseGdprConfirmComplete = "GdprConfirmComplete";
    static constexpr const char* k_initPhaseSocialLoginComplete = "SocialLoginComplete";

    InitialisationController(Initialisation::TaskSequencer& taskSequencer, StartupWork& work, LoadingMonitor& loads)
        : m_taskSequencer(taskSequencer), m_work(work), m_loads(loads) {}

    // A run of steps begins; the loading screen moves its bar from now on.
    engine::Event<> OnInitStartedEvent;
    Initialisation::TaskSequencer& TaskSequencer() { return m_taskSequencer; }

    // Lets the log tell how long a part of the start took.
    void EndLoad(const std::string& name);

    // The launcher hands over who decides between saves.
    void Setup(ConflictResolutionInitilisation& conflictResolution) { m_conflictResolution = &conflictResolution; }
    void BeginConflictResolution();

    void BeginInitialisationSequence();
    // After the player has changed accounts: only what belongs to the player is loaded again.
    void BeginNewUserSequence();
    // For those who work on levels: the start-up ends in this level instead of the story's hub, and asks nothing.
    void StartWithLevel(int level) { m_startLevel = level; }
    const std::optional<int>& StartLevel() const { return m_startLevel; }
    // The same for a scene that needs a started game.
    void StartWithScene(std::string path) { m_startScene = std::move(path); }
    const std::string& StartScene() const { return m_startScene; }
    // Such a start has no tutorials unless they are what is to be seen.
    void StartWithTutorials() { m_hasTutorials = true; }
    bool HasTutorials() const { return m_hasTutorials; }
    // The start leads into the home as it will be, whatever the player has seen of the opening.
    void ForceNoHeadless() { m_forceNoHeadless = true; }
    bool IsHeadlessForbidden() const { return m_forceNoHeadless; }
    bool IsForDevelopers() const { return m_startLevel || !m_startScene.empty(); }
    // Where nobody is there to press Play, the start-up leads past the title.
    void SetHasTitle(bool hasTitle) { m_hasTitle = hasTitle; }
    bool HasTitle() const { return m_hasTitle && !IsForDevelopers(); }

    // From here on another player means that the game begins again.
    void OnGameStarted() { m_isGameStarted = true; }
    bool IsGameStarted() const { return m_isGameStarted; }

private:
    void Begin(const std::vector<StartupStep>& steps);
    void Add(const std::vector<StartupStep>& steps);
    bool HasWork(const StartupStep& step) const;
    engine::Task<> RunStep(StartupStep step);

    Initialisation::TaskSequencer& m_taskSequencer;
    StartupWork& m_work;
    LoadingMonitor& m_loads;
    // Steps that nobody has work for cost no frame: whoever waits for one waits for its prerequisites instead.
    std::map<std::string, std::vector<std::string>> m_leftOut;
    engine::Ref<ConflictResolutionInitilisation> m_conflictResolution;
    std::optional<int> m_startLevel;
    std::string m_startScene;
    bool m_hasTutorials = false;
    bool m_hasTitle = true;
    bool m_isGameStarted = false;
    bool m_forceNoHeadless = false;
};

}  // namespace Velmora::Core::Initialisation
