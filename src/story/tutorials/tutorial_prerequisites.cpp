/*
 * Judges the conditions of tutorials against the present state of the game. IsMet mostly resolves
 * a service from the context at each call and asks it, so nothing is cached between calls. Two
 * conditions can't be answered that way, because they are about something that happened: entering
 * a scene and receiving a notice. They start listening in OnPopulated, note what they hear in
 * their own members, and IsMet reads those. AddTutorialPrerequisites makes all of them known to
 * the provider.
 */
#include "story/tutorials/tutorial_prerequisites.h"

#include "core/scenes/scene_loading_service.h"
#include "core/scenes/transition_service.h"
#include "progression/prerequisite_provider.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_events.h"
#include "story/tutorials/tutorial_progress_data_store.h"
#include "story/tutorials/tutorial_state_providers.h"

namespace Velmora {

namespace {

// Null when there is no store. Loading a save replaces the model, so the pointer is used within
// one IsMet and never kept.
const TutorialProgressModel* ProgressIn(const PrerequisiteEvaluationService& context) {
    const auto* store = context.Resolve<TutorialProgressDataStore>();
    return store ? &store->GetTutorialProgressModel() : nullptr;
}

// Without a controller nothing counts as playing, so the "not playing" condition then holds.
bool IsPlaying(const PrerequisiteEvaluationService& context, const std::string& tutorialID) {
    const auto* controller = context.Resolve<Tutorial::TutorialController>();
    return controller && controller->IsTutorialActive(tutorialID);
}

// A notice's value beside one of the data: the same type and the same value.
bool IsSame(const std::any& value, const engine::JsonValue& wanted) {
    // The pointer form of any_cast gives null for another type instead of throwing, so the types
    // are tried in turn. Only exact types match: a notice that carries a const char* or a float
    // falls through to false.
    if (const auto* text = std::any_cast<std::string>(&value)) return wanted.is_string() && wanted == *text;
    if (const auto* flag = std::any_cast<bool>(&value)) return wanted.is_boolean() && wanted == *flag;
    // The kind of number is checked before the value: an int 3 in the notice matches 3 in the
    // data, but not 3.0.
    if (const auto* number = std::any_cast<int>(&value)) return wanted.is_number_integer() && wanted == *number;
    if (const auto* number = std::any_cast<std::int64_t>(&value))
        return wanted.is_number_integer() && wanted == *number;
    if (const auto* number = std::any_cast<double>(&value)) return wanted.is_number_float() && wanted == *number;
    return false;
}

}  // namespace

// Listening is needed only for MustTransition; otherwise IsMet asks for the current scene.
void TutorialPrerequisiteEnteredScene::OnPopulated() {
    if (MustTransition && m_eventNotifier)
        m_eventNotifier->AddListener(this, &TutorialPrerequisiteEnteredScene::OnEvent);
}

void TutorialPrerequisiteEnteredScene::OnEvent(const EventNotifierArgs& args) {
    if (args.EventID == "OnWaitForNextTutorial") {
        // Each new search starts from nothing, so an arrival noted during the last one can't meet
        // the condition again.
        m_enteredScene.clear();
        m_isSearching = true;
        TransitionService* transitions = TransitionServiceProvider().GetTransitionService();
        if (!transitions) return;
        // The notice can come many times. Without this removal each one would add another
        // subscription.
        transitions->TransitionCompleteEvent.RemoveAll(this);
        transitions->TransitionCompleteEvent.Add(this, [this](const std::string& scene) {
            // The subscription outlives the search, so arrivals after "OnFoundNextTutorial" have
            // to be filtered out here.
            if (m_isSearching) m_enteredScene = scene;
        });
    } else if (args.EventID == "OnFoundNextTutorial") {
        m_isSearching = false;
    }
}

bool TutorialPrerequisiteEnteredScene::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* loading = context.Resolve<SceneLoadingService>();
    // Applies to both forms: even a scene already noted as entered doesn't count while a scene is
    // loading.
    if (loading && loading->IsLoadingScene()) return false;
    // With SceneName "Map": the search starts, a transition to "Map" completes, and this holds
    // until another arrival during the search replaces it or the next search clears it.
    if (MustTransition) return m_enteredScene == SceneName;
    const auto* transitions = context.Resolve<TransitionService>();
    return transitions && transitions->CurrentSceneName() == SceneName;
}

bool TutorialPrerequisiteIsActionCompleted::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* progress = ProgressIn(context);
    return progress && progress->IsActionComplete(ActionID);
}

bool TutorialPrerequisiteIsActionNotCompleted::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* progress = ProgressIn(context);
    // Not the plain opposite of the condition above: without progress data both are false, so no
    // tutorial starts on a guess.
    return progress && !progress->IsActionComplete(ActionID);
}

bool TutorialPrerequisiteIsTutorialCompleted::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* progress = ProgressIn(context);
    return progress && progress->IsTutorialComplete(TutorialID);
}

bool TutorialPrerequisiteIsTutorialNotCompleted::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* progress = ProgressIn(context);
    return progress && !progress->IsTutorialComplete(TutorialID);
}

bool TutorialPrerequisiteIsTutorialPlaying::IsMet(const PrerequisiteEvaluationService& context) {
    return IsPlaying(context, TutorialID);
}

bool TutorialPrerequisiteIsTutorialNotPlaying::IsMet(const PrerequisiteEvaluationService& context) {
    // Here the plain opposite will do, so a missing controller makes this true.
    return !IsPlaying(context, TutorialID);
}

bool TutorialPrerequisiteIsTaskPlaying::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* tasks = context.Resolve<TutorialTaskStateProvider>();
    // The check for an empty ID keeps a condition without a TaskID from matching when no task
    // runs.
    return tasks && !tasks->CurrentTaskID.empty() && tasks->CurrentTaskID == TaskID;
}

bool TutorialPrerequisiteNoActiveTransitions::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* transitions = context.Resolve<TransitionService>();
    return transitions && transitions->IsAvailableToStartTransition();
}

void TutorialPrerequisiteWaitForEvent::OnPopulated() {
    // Notices sent before this point are missed; the condition knows only what comes after it was
    // populated.
    if (m_eventNotifier) m_eventNotifier->AddListener(this, &TutorialPrerequisiteWaitForEvent::OnEvent);
}

void TutorialPrerequisiteWaitForEvent::OnEvent(const EventNotifierArgs& args) {
    if (args.EventID != EventID) return;
    const std::any* value = args.Parameters.Find(paramKey);
    // With paramKey "Count" and param 3, a notice must carry an integer 3 under "Count". If the
    // data leaves out either of them, the event's ID alone decides. The flag is only ever set, so
    // a later notice that doesn't match changes nothing.
    if (param.is_null() || paramKey.empty() || (value && IsSame(*value, param))) m_wasReceived = true;
}

bool TutorialPrerequisiteEventState::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* events = context.Resolve<Tutorial::ITutorialEvents>();
    // An empty optional equals no string, not even an empty one, so a missing event never meets
    // the condition.
    return events && events->GetState(EventType) == RequiredState;
}

bool TutorialPrerequisiteCheckFlag::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* flags = context.Resolve<GlobalFlags>();
    const auto flag = GlobalFlags::TryConvertIdentifierToFlag(FlagID);
    // A FlagID that names no flag gives nothing to dereference, so flag is tested before it is
    // used.
    return flags && flag && flags->HasFlag(*flag);
}

// A new condition class of this file has to be added to the group, or the group can't make it. The
// provider takes ownership of the group.
void AddTutorialPrerequisites(PrerequisiteProvider& provider) {
    auto group = std::make_unique<PrerequisiteGroup>();
    group->Add<TutorialPrerequisiteEnteredScene>()
        .Add<TutorialPrerequisiteIsActionCompleted>()
        .Add<TutorialPrerequisiteIsActionNotCompleted>()
        .Add<TutorialPrerequisiteIsTutorialCompleted>()
        .Add<TutorialPrerequisiteIsTutorialNotCompleted>()
        .Add<TutorialPrerequisiteIsTutorialPlaying>()
        .Add<TutorialPrerequisiteIsTutorialNotPlaying>()
        .Add<TutorialPrerequisiteIsTaskPlaying>()
        .Add<TutorialPrerequisiteNoActiveTransitions>()
        .Add<TutorialPrerequisiteWaitForEvent>()
        .Add<TutorialPrerequisiteEventState>()
        .Add<TutorialPrerequisiteCheckFlag>();
    provider.AddProvider(std::move(group));
}

}  // namespace Velmora
