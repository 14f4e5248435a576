/*
 * Declares the conditions that tutorial entries can name, one class for each PrerequisiteType.
 * PrerequisiteOf ties a class to its type, and DESCRIBE lists the members that are read from the
 * entry's data; members with the m_ prefix are state of the running game and stay out of it. The
 * order of calls is fixed: the object is made, populated, told so by OnPopulated, and from then on
 * asked through IsMet. The conditions that keep state belong to one tutorial entry each, so they
 * don't share what they have heard.
 */
#pragma once

#include <string>

#include "core/utils/event_notifier.h"
#include "engine/base/container.h"
#include "progression/prerequisite.h"

// The conditions under which tutorials start. Those about levels and tasks lie with their owners.
namespace Velmora {

class PrerequisiteProvider;

// Holds when the player is in a scene or, with MustTransition, has just come into it. The two
// forms take different paths: the first asks the transition service, the second relies on what
// OnEvent has noted.
class TutorialPrerequisiteEnteredScene
    : public PrerequisiteOf<TutorialPrerequisiteEnteredScene, PrerequisiteType::EnteredScene>,
      public engine::Tracked {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    void OnPopulated() override;

private:
    // Follows the notices that open and close the search for the next tutorial, and subscribes to
    // completed transitions when a search opens.
    void OnEvent(const EventNotifierArgs& args);

    // Compared exactly with the scene names that the transition service gives.
    std::string SceneName;
    // Being there already isn't enough: the player must come in while a tutorial is looked for.
    bool MustTransition = false;
    // The last scene entered during a search. Emptied when a search begins, but kept when it ends.
    std::string m_enteredScene;
    // True between "OnWaitForNextTutorial" and "OnFoundNextTutorial"; arrivals outside that span
    // aren't noted.
    bool m_isSearching = false;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(TutorialPrerequisiteEnteredScene, (), SceneName, MustTransition)
};

// Looks the ID up in the saved set of performed actions, so it holds across sessions once the
// progress is saved.
class TutorialPrerequisiteIsActionCompleted
    : public PrerequisiteOf<TutorialPrerequisiteIsActionCompleted, PrerequisiteType::IsActionCompleted> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::string ActionID;
    DESCRIBE(TutorialPrerequisiteIsActionCompleted, (), ActionID)
};

class TutorialPrerequisiteIsActionNotCompleted
    : public PrerequisiteOf<TutorialPrerequisiteIsActionNotCompleted, PrerequisiteType::IsActionNotCompleted> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    // An ID that was never recorded counts as not completed, and so does a misspelt one: this
    // condition then holds whenever there is progress data.
    std::string ActionID;
    DESCRIBE(TutorialPrerequisiteIsActionNotCompleted, (), ActionID)
};

// Needs a saved state of Complete; a tutorial without a record isn't completed.
class TutorialPrerequisiteIsTutorialCompleted
    : public PrerequisiteOf<TutorialPrerequisiteIsTutorialCompleted, PrerequisiteType::IsTutorialCompleted> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    // Gives out the ID with its kind, so that a caller can tell which tutorial the condition
    // depends on without knowing this class.
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    DESCRIBE(TutorialPrerequisiteIsTutorialCompleted, (), TutorialID)
};

// Holds both for a tutorial without a record and for one marked Incomplete.
class TutorialPrerequisiteIsTutorialNotCompleted
    : public PrerequisiteOf<TutorialPrerequisiteIsTutorialNotCompleted, PrerequisiteType::IsTutorialNotCompleted> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    DESCRIBE(TutorialPrerequisiteIsTutorialNotCompleted, (), TutorialID)
};

// About the present moment, not about the save: the controller is asked whether the tutorial is
// active.
class TutorialPrerequisiteIsTutorialPlaying
    : public PrerequisiteOf<TutorialPrerequisiteIsTutorialPlaying, PrerequisiteType::IsTutorialPlaying> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    DESCRIBE(TutorialPrerequisiteIsTutorialPlaying, (), TutorialID)
};

// Says nothing about completion; a tutorial that has never run and one that is finished both count
// as not playing.
class TutorialPrerequisiteIsTutorialNotPlaying
    : public PrerequisiteOf<TutorialPrerequisiteIsTutorialNotPlaying, PrerequisiteType::IsTutorialNotPlaying> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Tutorial, TutorialID}}; }

private:
    std::string TutorialID;
    DESCRIBE(TutorialPrerequisiteIsTutorialNotPlaying, (), TutorialID)
};

// Holds while the task provider's current task has this ID.
class TutorialPrerequisiteIsTaskPlaying
    : public PrerequisiteOf<TutorialPrerequisiteIsTaskPlaying, PrerequisiteType::IsTaskPlaying> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    MentionedNames Mentions() const override { return {{NamedThing::Task, TaskID}}; }

private:
    std::string TaskID;
    DESCRIBE(TutorialPrerequisiteIsTaskPlaying, (), TaskID)
};

// Takes no data. It holds when the transition service is there and could start a transition now.
class TutorialPrerequisiteNoActiveTransitions
    : public PrerequisiteOf<TutorialPrerequisiteNoActiveTransitions, PrerequisiteType::NoActiveTransitions> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TutorialPrerequisiteNoActiveTransitions, ())
};

// Something has happened since the tutorials were loaded.
class TutorialPrerequisiteWaitForEvent
    : public PrerequisiteOf<TutorialPrerequisiteWaitForEvent, PrerequisiteType::WaitForEvent>,
      public engine::Tracked {
public:
    // Once met, it stays met for the life of this object, as nothing sets the flag back.
    bool IsMet(const PrerequisiteEvaluationService&) override { return m_wasReceived; }
    void OnPopulated() override;

private:
    void OnEvent(const EventNotifierArgs& args);

    std::string EventID;
    // The name of the notice's parameter to look at; used only together with param.
    std::string paramKey;
    engine::JsonValue param;  // any notice of that id will do without one
    bool m_wasReceived = false;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(TutorialPrerequisiteWaitForEvent, (), EventID, paramKey, param)
};

// Both strings come from data and are compared exactly, so a difference in case is enough to fail.
class TutorialPrerequisiteEventState
    : public PrerequisiteOf<TutorialPrerequisiteEventState, PrerequisiteType::EventState> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::string EventType;
    std::string RequiredState;
    DESCRIBE(TutorialPrerequisiteEventState, (), EventType, RequiredState)
};

class TutorialPrerequisiteCheckFlag
    : public PrerequisiteOf<TutorialPrerequisiteCheckFlag, PrerequisiteType::GlobalFlagCheck> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    std::string FlagID;
    bool ExpectedState = false;  // older data has it; only set flags count
    // ExpectedState has to stay in this list: the reader refuses unknown members, so older entries
    // would otherwise be complained about. IsMet doesn't read it.
    DESCRIBE(TutorialPrerequisiteCheckFlag, (), FlagID, ExpectedState)
};

// Has to run before a tutorial library is built, since the conditions are made while it is built.
void AddTutorialPrerequisites(PrerequisiteProvider& provider);

}  // namespace Velmora
