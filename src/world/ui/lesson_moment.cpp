/*
 * Tells the rest of the game when a lesson may interrupt the player at home. The entry sequencer
 * asks for a plan, and a due lesson gets a task there whose only effect is to open the turn. From
 * then on the frame update measures how long the player has been undisturbed, and reports through
 * the notifier when the moment becomes safe or stops being so. The turn ends when a tutorial
 * starts in a safe moment.
 */
#include "world/ui/lesson_moment.h"

#include "core/scenes/transition_service.h"
#include "engine/base/frame_time.h"
#include "engine/scene/scene.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// Long enough to look around, and longer than the pause between two gifts.
static constexpr float k_timeToLookAround = 2.5f;

LessonMoment::LessonMoment(UpdateController& updateController, EventNotifier& eventNotifier,
                           const TransitionService& transitions, WorldBuilderUIController& ui,
                           SceneEntrySequencer& sequencer, const Tutorial::TutorialController& tutorials,
                           GlobalFlags& flags)
    : m_updateController(&updateController),
      m_eventNotifier(eventNotifier),
      m_transitions(transitions),
      m_ui(ui),
      m_tutorials(tutorials),
      m_flags(flags) {
    sequencer.PlanningEvent.Add(this, &LessonMoment::PlanStep);
    updateController.RegisterCallback({this, &LessonMoment::Update});
    // Lessons look for their moment every frame, too, and might be first.
    ui.OnUIModeChanged.Add(this, &LessonMoment::Update);
}

void LessonMoment::Dispose() {
    // The cleared reference marks the disposal as done, so the destructor may call this again
    // after an explicit call.
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &LessonMoment::Update});
    m_updateController = nullptr;
    SetSafe(false);
}

void LessonMoment::PlanStep(SceneEntryPlan& plan) {
    if (!IsLessonDue()) return;
    plan.Add({.type = SequenceTaskType::Lesson,
              .body =
                  [this](const SceneEntryTask::Pointer& task) {
                      // The task completes at once, so the sequence doesn't wait for the lesson;
                      // Update takes over from here.
                      m_isLessonsTurn = true;
                      task->Complete();
                  },
              .waitsForTransition = true,
              .isPopup = true,
              .canWait = true});
}

// It would begin if this were the moment.
bool LessonMoment::IsLessonDue() {
    using enum GlobalFlags::Flags;
    // The flag is up only while the question is asked, so that lessons which depend on it count as
    // due. No notification goes out for it.
    m_flags.SetFlag(SafeForTransientIconTutorial, true);
    const bool isDue = m_tutorials.IsAnyDue();
    m_flags.SetFlag(SafeForTransientIconTutorial, false);
    return isDue;
}

bool LessonMoment::IsPlayerFree() const {
    // None any more when the scene ends.
    const auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
    return popups && popups->HasNoActivePopup() && m_ui.CurrentUIModeIsTopLevel() && !m_ui.UIIsUpdating() &&
           !m_transitions.IsTransitioning();
}

void LessonMoment::Update() {
    if (!m_isLessonsTurn) return;
    if (m_isSafe && m_tutorials.HasActiveTutorial()) {
        m_isLessonsTurn = false;
        return SetSafe(false);
    }
    // Any disturbance starts the count again: after 2.4 quiet seconds and a popup, the full 2.5
    // are needed once more.
    m_undisturbedFor = IsPlayerFree() ? m_undisturbedFor + engine::Time::Delta() : 0;
    SetSafe(m_undisturbedFor >= k_timeToLookAround);
}

void LessonMoment::SetSafe(bool isSafe) {
    // Listeners hear of changes only, although Update calls this every frame during a turn.
    if (std::exchange(m_isSafe, isSafe) == isSafe) return;
    m_eventNotifier.NotifyListeners(isSafe ? "OnSafeForTransientIconTutorial"
                                           : "OnBecomesUnsafeForTransientIconTutorial");
}

}  // namespace Velmora
