#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/scenes/tutorial_watch.h"
#include "core/services/update_controller.h"
#include "core/utils/event_notifier.h"
#include "progression/prerequisite_evaluation_service.h"
#include "story/tutorials/tutorial_library.h"
#include "story/tutorials/tutorial_progress_data_store.h"

namespace Velmora::Tutorial {

// Looks every frame which tutorials are due, plays their steps one after the other, across scene changes too, and
// remembers what the player has behind him.
// One usual tutorial runs at a time, the first of the library whose conditions hold, and never again once it is
// complete. Persistent ones run beside it whenever theirs hold.
// One that can't go on steps aside until the game is started again, and gives back all it has taken from the player.
class TutorialController : public ITutorialWatch, public engine::Tracked, public engine::IDisposable {
public:
    TutorialController(UpdateController& updateController, TutorialProgressDataStore& progress,
                       EventNotifier& eventNotifier, KZRPrerequisiteEvaluationService& prerequisiteEvaluation,
                       TutorialRestraints& restraints);
    ~TutorialController() override { Dispose(); }
    void Dispose() override;

    // Raised when one has ended that isn't persistent. One that was broken off and begins anew has not.
    engine::Event<const std::string& /* its id */> OnTutorialComplete;

    // None are started without a library. What runs goes on when it is replaced.
    void SetTutorialLibrary(std::shared_ptr<TutorialLibrary> library) { m_library = std::move(library); }
    const TutorialLibrary* Library() const { return m_library.get(); }
    // While it is set, none are started.
    bool Disabled = false;
    void DisableTutorials() { Disabled = true; }

    bool HasActiveTutorial() const override { return !m_currentTutorial.empty(); }
    bool HasActivePersistentTutorial() const { return !m_currentPersistentTutorials.empty(); }
    const std::string& ActiveTutorialName() const { return m_currentTutorial; }
    // Started and not forgotten since: also while it waits for the level to be won.
    bool IsTutorialActive(const std::string& tutorialID) const { return m_activeTutorials.contains(tutorialID); }
    // Its end may still come: it is being played, or waits for the level to be won.
    bool IsTutorialUnderWay(const std::string& tutorialID) const;
    bool IsTutorialComplete(const std::string& tutorialID) const {
        return m_progress.GetTutorialProgressModel().IsTutorialComplete(tutorialID);
    }
    bool CouldTutorialStart(const std::string& tutorialID) const;
    // One that isn't persistent would begin now.
    bool IsAnyDue() const { return m_library && !Disabled && !GetNextActiveTutorial().empty(); }

    void Update();
    void PlayTutorial(const std::string& tutorialID);
    // It counts only when the level that is played is won.
    void SetTutorialExpectLevelWin(const std::string& tutorialID) { m_tutorialIDsExpectingLevelWin.insert(tutorialID); }
    void OnLevelWon();
    void OnLevelQuit() { m_tutorialIDsExpectingLevelWin.clear(); }

    void ForceNonCurrentTutorialToComplete(const std::string& tutorialID);
    void MarkTrackedActiveComplete(const std::string& actionID);
    bool IsActionComplete(const std::string& actionID) const {
        return m_progress.GetTutorialProgressModel().IsActionComplete(actionID);
    }

private:
    // How long a step may be hindered before its tutorial steps aside, in seconds.
    static constexpr float k_patience = 8;

    // A tutorial that is played.
    struct Run {
        std::shared_ptr<TutorialModel> tutorial;
        std::size_t step = 0;
        bool hasBegunStep = false;
        engine::Routine routine;
        std::uint64_t lastFrame = 0;
        float hinderedFor = 0;
        bool isAboutLevel = false;  // that is played at the moment
        bool isStepping = false;
        bool isStopped = false;
    };
    using RunPointer = std::shared_ptr<Run>;
    enum class Outcome { GoesOn, Ended, Interrupted, StepsAside };

    void OnEvent(const EventNotifierArgs& args);
    void OnSceneLoaded();
    bool AreAllPrerequisitesMet(const TutorialModel& tutorial) const;
    void PlayPersistentTutorials();
    void FindAndPlayNextTutorial();
    std::string GetNextActiveTutorial() const;

    void Start(std::shared_ptr<TutorialModel> tutorial);
    void Continue(const RunPointer& run);
    Outcome PlayActions(Run& run);
    bool IsHinderedForLong(Run& run, const ITutorialAction& action) const;
    void Stop(const std::string& tutorialID);
    void Interrupt(const std::function<bool(const Run&)>& isOver);
    void Forget(const Run* run);
    void OnEnded(const TutorialModel& tutorial, Outcome outcome);
    void MarkTutorialAsComplete(const std::string& tutorialID);

    engine::Ref<UpdateController> m_updateController;
    TutorialProgressDataStore& m_progress;
    EventNotifier& m_eventNotifier;
    KZRPrerequisiteEvaluationService& m_prerequisiteEvaluation;
    TutorialRestraints& m_restraints;
    std::shared_ptr<TutorialLibrary> m_library;

    std::string m_currentTutorial;
    bool m_isWaitingForNextTutorial = false;
    bool m_isLevelPlayed = false;
    std::set<std::string> m_tutorialIDsExpectingLevelWin;
    std::set<std::string> m_currentPersistentTutorials;
    std::set<std::string> m_persistentTutorialIDsPlayed;
    std::set<std::string> m_activeTutorials;
    std::set<std::string> m_steppedAside;
    std::vector<RunPointer> m_runs;
};

}  // namespace Velmora::Tutorial
