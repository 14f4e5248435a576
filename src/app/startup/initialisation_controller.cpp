/*
 * Turns a list of start-up steps into tasks and triggers of the sequencer. Begin clears what an
 * earlier run left and adds the first steps; the "FinishLauncher" step adds the exit steps while
 * the sequence is running. Steps without work are left out, and their prerequisites pass to
 * whoever waits for them.
 */
#include "app/startup/initialisation_controller.h"

#include "core/utils/log_utils.h"

namespace Velmora::Core::Initialisation {

namespace {

constexpr const char* k_initFinishLauncherScene = "FinishLauncher";

}  // namespace

void InitialisationController::BeginInitialisationSequence() { Begin(ColdStartSteps()); }
void InitialisationController::BeginNewUserSequence() { Begin(NewUserSteps()); }

void InitialisationController::BeginConflictResolution() {
    // With nobody to decide between saves, the trigger is completed at once, so that the steps
    // behind it don't wait forever.
    if (m_conflictResolution) m_conflictResolution->Begin();
    else m_taskSequencer.TryComplete(k_initPhaseConflictResolutionComplete);
}

void InitialisationController::Begin(const std::vector<StartupStep>& steps) {
    // The launcher may be entered again; steps of an earlier start must not count for this one.
    m_taskSequencer.Reset();
    m_leftOut.clear();
    OnInitStartedEvent.Raise();
    Add(steps);
}

bool InitialisationController::HasWork(const StartupStep& step) const {
    if (step.name == k_initFinishLauncherScene) return true;
    // Nobody would ever complete a trigger that no step leads to.
    return m_work.HasWorkAt(step.isTrigger ? step.prerequisites.front() : step.name);
}

// The step is taken by value, since the coroutine needs it after the caller's copy may be gone.
engine::Task<> InitialisationController::RunStep(StartupStep step) {
    if (!step.load.empty()) m_loads.LoadStarted(step.load);
    const engine::Task<> running = m_work.Run(step.name);
    co_await running;
    EndLoad(step.load);
}

void InitialisationController::EndLoad(const std::string& name) {
    if (const auto seconds = m_loads.LoadEnded(name))
        LogUtils::DebugLog(fmt::format("{} took {:.2f} s", name, *seconds));
}

// A step has to come after those it names, or a left-out one isn't recognised. Example: B waits
// for A, C for B, and A for X. If A and B have no work, both are stored with {X}, and C waits for
// X directly.
void InitialisationController::Add(const std::vector<StartupStep>& steps) {
    for (const StartupStep& step : steps) {
        std::vector<std::string> prerequisites;
        for (const std::string& name : step.prerequisites) {
            const auto leftOut = m_leftOut.find(name);
            if (leftOut == m_leftOut.end()) prerequisites.push_back(name);
            else prerequisites.insert(prerequisites.end(), leftOut->second.begin(), leftOut->second.end());
        }
        if (!HasWork(step)) m_leftOut[step.name] = std::move(prerequisites);
        else if (step.isTrigger) m_taskSequencer.AddWaitForTriggerEvent(step.name, std::move(prerequisites));
        else if (step.name == k_initFinishLauncherScene) {
            m_taskSequencer.Add(
                step.name,
                [this]() -> engine::Task<> {
                    OnInitStartedEvent.Raise();
                    // m_leftOut is still filled here, so exit steps may also name launcher steps
                    // that were left out.
                    Add(ExitSteps());
                    co_return;
                },
                std::move(prerequisites));
        } else {
            m_taskSequencer.Add(
                step.name, [this, step] { return RunStep(step); }, std::move(prerequisites));
        }
    }
}

}  // namespace Velmora::Core::Initialisation
