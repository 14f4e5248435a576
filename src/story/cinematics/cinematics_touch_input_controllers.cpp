/*
 * Turns taps into steps of the cinematic player beside it. The base's OnCreated hears the sequence
 * start, notes the time and registers one tap gesture; taps that come late enough reach the
 * OnTapped of the subclass, which moves the player on.
 */
#include "story/cinematics/cinematics_touch_input_controllers.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicPlayerInputController);
REGISTER_COMPONENT(CinematicPredictablePlayerInputController);

void BaseCinematicsTouchInputController::OnCreated() {
    m_cinematicPlayer = Get<CinematicPlayer>();
    if (m_cinematicPlayer)
        m_cinematicPlayer->OnSequenceStarted.Add(this, [this] { m_startedAt = engine::Time::Now(); });
    auto tap = std::make_unique<TapGesture>();
    tap->OnTappedEvent.Add(this, [this](TapGesture& gesture, engine::Vec2 position) {
        // m_startedAt is set anew by each sequence start: started at 10, a tap at 10.9 is dropped
        // and one at 11 counts.
        if (engine::Time::Now() >= m_startedAt + k_gracePeriod) OnTapped(gesture, position);
    });
    RegisterGesture(std::move(tap));
}

void BaseCinematicsTouchInputController::RegisterGesture(std::unique_ptr<Gesture> gesture) {
    if (m_gestureService) m_gestureService->AddGesture(*gesture);
    m_registeredGestures.push_back(std::move(gesture));
}

// Gestures leave their service by themselves when they end.
void BaseCinematicsTouchInputController::OnDestroyed() { m_registeredGestures.clear(); }

void CinematicPlayerInputController::OnTapped(TapGesture&, engine::Vec2) {
    if (IsWorking() && m_cinematicPlayer) m_cinematicPlayer->SwitchToNext();
}

void CinematicPredictablePlayerInputController::OnTapped(TapGesture&, engine::Vec2) {
    if (!IsWorking() || !m_cinematicPlayer) return;
    // Of three clips, index 2 is the last; there the tap becomes a skip signal.
    if (m_cinematicPlayer->IsLastClipPlaying()) m_cinematicPlayer->SendSkipSignal();
    else m_cinematicPlayer->SwitchToNext();
}

}  // namespace Velmora::CinematicEngine
