#include "world/ui/lesson_moment.h"

#include "core/scenes/transition_service.h"
#include "engine/base/frame_time.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {

// Long enough to look around, and longer than the pause between two gifts.
static constexpr float k_timeToLookAround = 2.5f;

LessonMoment::LessonMoment(UpdateController& updateController, EventNotifier& eventNotifier,
                           const TransitionService& transitions, WorldBuilderUIController& ui)
    : m_updateController(&updateController), m_eventNotifier(eventNotifier), m_transitions(transitions), m_ui(ui) {
    updateController.RegisterCallback({this, &LessonMoment::Update});
    // Lessons look for their moment every frame, too, and might be first.
    ui.OnUIModeChanged.Add(this, &LessonMoment::Update);
}

void LessonMoment::Dispose() {
    if (!m_updateController) return;
    m_updateController->RemoveCallback({this, &LessonMoment::Update});
    m_updateController = nullptr;
    SetSafe(false);
}

bool LessonMoment::IsPlayerFree() const {
    return m_isHome && m_popups && m_popups->HasNoActivePopup() && m_ui.CurrentUIModeIsTopLevel() &&
           !m_ui.UIIsUpdating() && !m_transitions.IsTransitioning();
}

void LessonMoment::Update() {
    if (!m_isHome || !m_popups) return;
    m_undisturbedFor = IsPlayerFree() ? m_undisturbedFor + engine::Time::Delta() : 0;
    SetSafe(m_undisturbedFor >= k_timeToLookAround);
}

void LessonMoment::SetSafe(bool isSafe) {
    if (std::exchange(m_isSafe, isSafe) == isSafe) return;
    m_eventNotifier.NotifyListeners(isSafe ? "OnSafeForTransientIconTutorial"
                                           : "OnBecomesUnsafeForTransientIconTutorial");
}

}  // namespace Velmora
