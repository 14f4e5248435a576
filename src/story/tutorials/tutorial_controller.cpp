/*
 * Plays tutorials as runs, each of which remembers its step and its routine between frames. Update
 * first moves the runs on and then starts what is due, and Start plays the first steps at once. A
 * run leaves by itself through Continue and OnEnded, or from outside through Stop, whose callers
 * do the rest of the bookkeeping. Since steps and listeners can call back into the controller at
 * any point, loops go over copies, and state is set before the call that may need it.
 */
#include "story/tutorials/tutorial_controller.h"

#include <algorithm>

#include "autotest/hooks/game_hooks.h"
#include "core/utils/log_utils.h"
#include "engine/scene/scene.h"

namespace Velmora::Tutorial {

TutorialController::TutorialController(UpdateController& updateController, TutorialProgressDataStore& progress,
                                       EventNotifier& eventNotifier,
                                       KZRPrerequisiteEvaluationService& prerequisiteEvaluation,
                                       TutorialRestraints& restraints)
    : m_updateController(&updateController),
      m_progress(progress),
      m_eventNotifier(eventNotifier),
      m_prerequisiteEvaluation(prerequisiteEvaluation),
      m_restraints(restraints) {
    updateController.RegisterCallback({this, &TutorialController::Update});
    eventNotifier.AddListener(this, &TutorialController::OnEvent);
    engine::Scenes::LoadedEvent().Add(this, &TutorialController::OnSceneLoaded);
}

void TutorialController::Dispose() {
    // The pointer also marks that this has been done: the destructor calls it again, and the
    // second call must do nothing.
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &TutorialController::Update});
    m_updateController = nullptr;
    m_eventNotifier.RemoveListener(this, &TutorialController::OnEvent);
    engine::Scenes::LoadedEvent().RemoveAll(this);
    // These runs don't pass through OnEnded, so none is marked complete and no event is raised.
    m_runs.clear();
}

void TutorialController::Update() {
    // A copy, because Continue takes ended runs out of m_runs and steps may start or stop others.
    // Runs go on even while Disabled is set or the library is gone; only starting needs both.
    for (const RunPointer& run : std::vector<RunPointer>(m_runs)) Continue(run);
    if (!m_library || Disabled) return;
    PlayPersistentTutorials();
    if (m_currentTutorial.empty()) FindAndPlayNextTutorial();
}

// --- which one is due

bool TutorialController::AreAllPrerequisitesMet(const TutorialModel& tutorial) const {
    return std::ranges::all_of(tutorial.Prerequisites, [this](const PrerequisitePointer& prerequisite) {
        return prerequisite->IsMet(m_prerequisiteEvaluation);
    });
}

bool TutorialController::IsTutorialUnderWay(const std::string& tutorialID) const {
    return m_tutorialIDsExpectingLevelWin.contains(tutorialID) ||
           std::ranges::any_of(m_runs, [&](const RunPointer& run) { return run->tutorial->TutorialID == tutorialID; });
}

bool TutorialController::CouldTutorialStart(const std::string& tutorialID) const {
    const TutorialModel* tutorial = m_library ? m_library->TryGet(tutorialID) : nullptr;
    return tutorial && AreAllPrerequisitesMet(*tutorial);
}

void TutorialController::PlayPersistentTutorials() {
    // All are judged before the first one starts, since its steps run at once and could change the
    // conditions of the rest.
    std::vector<std::string> valid;
    for (const TutorialModel& tutorial : *m_library) {
        const std::string& id = tutorial.TutorialID;
        if (!tutorial.Options.isPersistent || m_currentPersistentTutorials.contains(id)) continue;
        if (m_steppedAside.contains(id)) continue;
        if (tutorial.Options.onlyRunOnce && m_persistentTutorialIDsPlayed.contains(id)) continue;
        if (AreAllPrerequisitesMet(tutorial)) valid.push_back(id);
    }
    for (const std::string& id : valid) {
        auto tutorial = m_library->Share(id);
        if (!tutorial) continue;
        // Must come before Start: a tutorial whose steps all finish at once reaches OnEnded in
        // there, which takes the id out again. Put in afterwards, it would count as running for
        // good.
        m_currentPersistentTutorials.insert(id);
        Start(std::move(tutorial));
    }
}

void TutorialController::FindAndPlayNextTutorial() {
    // The flag makes this notice go out once for each wait and not every frame.
    if (!std::exchange(m_isWaitingForNextTutorial, true)) m_eventNotifier.NotifyListeners("OnWaitForNextTutorial");
    const std::string next = GetNextActiveTutorial();
    if (next.empty()) return;
    m_isWaitingForNextTutorial = false;
    m_eventNotifier.NotifyListeners("OnFoundNextTutorial");
    PlayTutorial(next);
}

// The order of the library decides: the first that fits is taken. One that expects a win is passed
// over although its steps may be over, or it would be played again before the level ends.
std::string TutorialController::GetNextActiveTutorial() const {
    const TutorialProgressModel& progress = m_progress.GetTutorialProgressModel();
    for (const TutorialModel& tutorial : *m_library) {
        const std::string& id = tutorial.TutorialID;
        if (tutorial.Options.isPersistent || m_tutorialIDsExpectingLevelWin.contains(id)) continue;
        if (m_steppedAside.contains(id) || progress.IsTutorialComplete(id)) continue;
        if (AreAllPrerequisitesMet(tutorial)) return id;
    }
    return {};
}

void TutorialController::PlayTutorial(const std::string& tutorialID) {
    auto tutorial = m_library ? m_library->Share(tutorialID) : nullptr;
    if (!tutorial) return;
    // Set before Start, as OnEnded may clear it in there already. Conditions aren't checked here;
    // FindAndPlayNextTutorial has done that before it calls.
    m_currentTutorial = tutorialID;
    Start(std::move(tutorial));
}

// --- playing it

void TutorialController::Start(std::shared_ptr<TutorialModel> tutorial) {
    const std::string id = tutorial->TutorialID;
    const auto run = std::make_shared<Run>();
    run->tutorial = std::move(tutorial);
    // Settled at the start: a run that began before the level did is not broken off with it.
    run->isAboutLevel = m_isLevelPlayed;
    m_runs.push_back(run);
    TELL_TESTS(Rivet::RivetEventDefs::Tutorial::TutorialStarted{.TutorialID = id});
    Continue(run);
    m_activeTutorials.insert(id);
}

void TutorialController::Continue(const RunPointer& run) {
    // A routine's wait for the next frame must not end in this one.
    const std::uint64_t frame = engine::Time::Frame() + 1;
    // Lets a run move once a frame, so one started late in Update isn't moved twice. The number
    // kept is one above the frame's, which tells frame 0 from the initial 0. isStepping turns away
    // a step that leads back here.
    if (run->isStopped || run->isStepping || std::exchange(run->lastFrame, frame) == frame) return;
    run->isStepping = true;
    const Outcome outcome = PlayActions(*run);
    run->isStepping = false;
    // Stop has left the routine alone because it was still executing; now it can be destroyed.
    // Stop has also forgotten the run and released its restraints, so OnEnded is not called.
    if (run->isStopped) run->routine = engine::Routine();
    else if (outcome != Outcome::GoesOn) {
        // Forgotten first, so that listeners called by OnEnded no longer find it among the runs.
        Forget(run.get());
        OnEnded(*run->tutorial, outcome);
    }
}

TutorialController::Outcome TutorialController::PlayActions(Run& run) {
    const auto& actions = run.tutorial->Actions;
    try {
        // Goes on until a step has to wait. With two SYNC steps before an ASYNC one, all three
        // begin in the same frame; later frames come back with step at 2 and hasBegunStep set, and
        // only move the routine.
        for (; run.step < actions.size(); ++run.step) {
            ITutorialAction& action = *actions[run.step];
            // Set anew for each step, because all runs share the restraints and another may have
            // been the holder in between. ReleaseAllOf later finds them by this id.
            m_restraints.SetHolder(run.tutorial->TutorialID);
            if (!std::exchange(run.hasBegunStep, true)) {
                run.hinderedFor = 0;
                if (action.InvocationMethod() != TutorialInvocationMethod::ASYNC) action.InvokeSync();
                // The step may have stopped its own tutorial. GoesOn is right even so, since
                // Continue looks at isStopped first.
                if (run.isStopped) return Outcome::GoesOn;
                if (action.InvocationMethod() != TutorialInvocationMethod::SYNC) run.routine = action.InvokeAsync();
            }
            if (run.routine.Step()) {
                if (run.isStopped) return Outcome::GoesOn;
                // Counts as a full end, so a usual tutorial is marked complete and doesn't come
                // back.
                if (action.Break() == TutorialBreak::PlayerKnowsBetter) return Outcome::Ended;
                if (action.Break() == TutorialBreak::StageIsGone) return Outcome::Interrupted;
                return IsHinderedForLong(run, action) ? Outcome::StepsAside : Outcome::GoesOn;
            }
            if (run.isStopped) return Outcome::GoesOn;
            run.routine = engine::Routine();
            run.hasBegunStep = false;
        }
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, "Tutorial " + run.tutorial->TutorialID);
        // A step that throws would likely do so again, so the tutorial isn't started anew by this
        // controller.
        return Outcome::StepsAside;
    }
    return Outcome::Ended;
}

bool TutorialController::IsHinderedForLong(Run& run, const ITutorialAction& action) const {
    const std::string& id = run.tutorial->TutorialID;
    // One that waits beside the game and keeps nothing from the player may wait for ever.
    const bool isHarmless = run.tutorial->Options.isPersistent && !m_restraints.HoldsAnythingFor(id);
    const std::string hindrance = isHarmless ? "" : action.Hindrance();
    // Only an unbroken hindrance adds up. At 0.5 seconds a frame, the 16th hindered frame in a row
    // reaches 8 and ends the patience; a single free frame sets it back to 0.
    run.hinderedFor = hindrance.empty() ? 0 : run.hinderedFor + engine::Time::Delta();
    if (run.hinderedFor < k_patience) return false;
    LogUtils::WarningLog(fmt::format("Tutorial {} steps aside at step {}, {}: {}", id, run.step + 1,
                                     NameOf(action.ActionType()), hindrance));
    return true;
}

void TutorialController::Forget(const Run* run) {
    std::erase_if(m_runs, [run](const RunPointer& other) { return other.get() == run; });
}

// --- its end

void TutorialController::OnEnded(const TutorialModel& tutorial, Outcome outcome) {
    const std::string id = tutorial.TutorialID;
    // Comes before the events, so listeners find the player's restraints already lifted.
    m_restraints.ReleaseAllOf(id);
    if (outcome == Outcome::StepsAside) m_steppedAside.insert(id);
    // One that was broken off has not been played: it begins anew when its conditions hold again.
    const bool wasInterrupted = outcome == Outcome::Interrupted;
    if (wasInterrupted) m_activeTutorials.erase(id);
    // A persistent tutorial that isn't in the set, such as one begun by PlayTutorial, is treated
    // like a usual one from here on.
    if (tutorial.Options.isPersistent && m_currentPersistentTutorials.erase(id) > 0) {
        if (!wasInterrupted) m_persistentTutorialIDsPlayed.insert(id);
        return;
    }
    // One that expects a win stays unmarked until OnLevelWon, but still makes room for the next
    // tutorial below.
    if (outcome == Outcome::Ended && !m_tutorialIDsExpectingLevelWin.contains(id)) MarkTutorialAsComplete(id);
    if (m_currentTutorial == id) m_currentTutorial.clear();
    if (!wasInterrupted) OnTutorialComplete.Raise(id);
    // Raised for a tutorial that was broken off too, unlike the event above.
    TutorialCompleteEvent.Raise();
}

void TutorialController::MarkTutorialAsComplete(const std::string& tutorialID) {
    m_activeTutorials.erase(tutorialID);
    m_progress.GetTutorialProgressModel().MarkTutorialComplete(tutorialID);
    m_progress.Save();
}

void TutorialController::Stop(const std::string& tutorialID) {
    for (const RunPointer& run : std::vector<RunPointer>(m_runs)) {
        if (run->tutorial->TutorialID != tutorialID) continue;
        // The flag reaches those who still hold the run: a copied list, or a Continue further up
        // the stack.
        run->isStopped = true;
        // One that is in the middle of a step ends with it.
        if (!run->isStepping) run->routine = engine::Routine();
        Forget(run.get());
    }
    m_restraints.ReleaseAllOf(tutorialID);
}

void TutorialController::OnLevelWon() {
    // The set is emptied before the loop, so an id that is added meanwhile waits for the next win.
    for (const std::string& id : std::exchange(m_tutorialIDsExpectingLevelWin, {})) {
        Stop(id);
        MarkTutorialAsComplete(id);
        if (m_currentTutorial != id) continue;
        m_currentTutorial.clear();
        TutorialCompleteEvent.Raise();
    }
}

void TutorialController::Interrupt(const std::function<bool(const Run&)>& isOver) {
    for (const RunPointer& run : std::vector<RunPointer>(m_runs)) {
        if (run->isStopped || !isOver(*run)) continue;
        // Sets isStopped before OnEnded, so that a Continue in progress doesn't end the same run a
        // second time.
        Stop(run->tutorial->TutorialID);
        OnEnded(*run->tutorial, Outcome::Interrupted);
    }
}

void TutorialController::OnEvent(const EventNotifierArgs& args) {
    // Start reads this to tell which runs belong to the level.
    if (args.EventID == "OnMatchGameGameplayBegan") m_isLevelPlayed = true;
    else if (args.EventID == "OnMatchThreeLevelWon") OnLevelWon();
    else if (args.EventID == "OnLevelQuit") OnLevelQuit();
    else if (args.EventID != "OnSceneChanged") return;
    // A win, a quit and a change of scene go on below. OnLevelWon has by then completed the
    // tutorials that expected the win, so they aren't broken off with the others.
    if (args.EventID == "OnMatchGameGameplayBegan") return;
    // Whatever they still wait for would come in another level, or never.
    m_isLevelPlayed = false;
    Interrupt([](const Run& run) { return run.isAboutLevel; });
    // The others go on, unless they would leave the next scene in the dark.
    if (args.EventID == "OnSceneChanged")
        Interrupt([this](const Run& run) { return m_restraints.IsDarkFor(run.tutorial->TutorialID); });
}

void TutorialController::OnSceneLoaded() {
    if (!m_library) return;
    for (const TutorialModel& tutorial : *m_library) {
        const std::string id = tutorial.TutorialID;
        if (!tutorial.Options.restartAndRevaluatePreRequisitesOnSceneChange) continue;
        // Only persistent tutorials that are running are concerned; the option does nothing for
        // others.
        if (m_currentPersistentTutorials.erase(id) == 0) continue;
        // OnEnded is left out, so the id isn't noted as played and onlyRunOnce doesn't keep it
        // from starting again. The next Update judges its conditions afresh.
        Stop(id);
        m_activeTutorials.erase(id);
    }
}

// --- what steps ask for

void TutorialController::ForceNonCurrentTutorialToComplete(const std::string& tutorialID) {
    // The current one is marked by its own end. For another, only the record changes: a run of it
    // isn't stopped and no event is raised.
    if (tutorialID == m_currentTutorial) return;
    m_progress.GetTutorialProgressModel().MarkTutorialComplete(tutorialID);
    m_progress.Save();
}

// Stays noted even if the tutorial around it is broken off and begins anew.
void TutorialController::MarkTrackedActiveComplete(const std::string& actionID) {
    m_progress.GetTutorialProgressModel().SetActionComplete(actionID);
    m_progress.Save();
}

}  // namespace Velmora::Tutorial
