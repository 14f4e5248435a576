/*
 * Plays gestures with a hand that stays over a screen position, even when that position moves.
 * Showing a gesture stores the position's provider, and LateUpdate places the hand there each
 * frame, shifted by m_dragged, which DragLoop changes for a swipe. m_isShown stays true until the
 * dismissing animation ends, so a gesture asked for before that waits for it.
 */
#include "story/tutorials/guidance/tutorial_pointer.h"

#include "engine/scene/camera.h"

namespace Velmora::Tutorial {

REGISTER_COMPONENT(TutorialPointer);

void TutorialPointer::SetPosition(engine::Vec2 screenPosition) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const engine::Vec2 point = camera->ScreenToWorld(screenPosition);
    GetObject().SetWorldPosition({point.x, point.y, GetObject().WorldPosition().z});
}

void TutorialPointer::LateUpdate() {
    if (m_isShown) SetPosition(m_positionProvider.GetPosition() + m_dragged);
}

void TutorialPointer::Show(const char* gesture, DynamicScreenPositionProvider where) {
    // When the callback runs, m_isShown is false and the repeated call gets past this line.
    if (m_isShown) return Dismiss([this, gesture, where] { Show(gesture, where); });
    m_isShown = true;
    m_positionProvider = where;
    // A shift left from an earlier swipe would put the hand beside its target.
    m_dragged = {};
    SetPosition(m_positionProvider.GetPosition());
    TriggerAnimation(gesture);
}

void TutorialPointer::ShowExampleDrag(DynamicScreenPositionProvider from, DynamicScreenPositionProvider to) {
    if (m_isShown) return Dismiss([this, from, to] { ShowExampleDrag(from, to); });
    m_isShown = true;
    m_positionProvider = from;
    StartRoutine(DragLoop(to));
}

engine::Routine TutorialPointer::DragLoop(DynamicScreenPositionProvider to) {
    while (m_isShown) {
        m_dragged = {};
        SetPosition(m_positionProvider.GetPosition());
        co_await TriggerAndWaitForAnimation("DragEnter");
        // Measured anew each round. From (100, 200) to (300, 200) it is (200, 0), and a curve
        // value of 0.5 shifts the hand by (100, 0).
        const engine::Vec2 way = to.GetPosition() - m_positionProvider.GetPosition();
        for (float time = 0; time < m_dragAnimationCurve.Duration(); time += engine::Time::Delta()) {
            m_dragged = way * m_dragAnimationCurve.At(time);
            co_await engine::NextFrame();
        }
        // Frame steps rarely hit the curve's end exactly, so the full way is set here.
        m_dragged = way;
        co_await TriggerAndWaitForAnimation("DragExit");
    }
}

void TutorialPointer::Dismiss(AnimationCallback onComplete) {
    StopRoutines();
    // Must come before the trigger below, which brings a new callback.
    ClearCallbacks();
    TriggerAnimation("Dismiss", [this, onComplete = std::move(onComplete)] {
        m_isShown = false;
        if (onComplete) onComplete();
    });
}

}  // namespace Velmora::Tutorial
