/*
 * Follows one finger from press to release and raises events for the cells it crosses. Update
 * reads the touches of the frame, Begin opens a stroke and MoveTo samples the way since the last
 * point. The final movement is reported before the end of the stroke.
 */
#include "match3/editor/editor_input_listener.h"

#include <cmath>

#include "engine/input/input.h"
#include "engine/input/touch_router.h"

namespace Velmora::LevelEditor {

void EditorInputListener::Update() {
    for (const engine::Touch& touch : engine::Input::Touches()) {
        const bool isOver = touch.phase == engine::TouchPhase::Ended || touch.phase == engine::TouchPhase::Cancelled;
        if (touch.phase == engine::TouchPhase::Began) {
            if (!m_finger && !engine::TouchRouter::IsOnInterface(touch.finger)) Begin(touch.finger, touch.position);
        } else if (touch.finger == m_finger) {
            MoveTo(touch.position);
            if (!isOver) continue;
            m_finger.reset();
            OnTouchEndedEvent.Raise(m_board.HitAt(touch.position));
        }
    }
}

void EditorInputListener::Begin(int finger, engine::Vec2 point) {
    m_finger = finger;
    m_lastPoint = point;
    m_lastHit.reset();
    OnTouchBeganEvent.Raise(finger);
    MoveTo(point);
}

void EditorInputListener::MoveTo(engine::Vec2 point) {
    constexpr float k_step = 12;  // pixels; much less than a cell
    // A move of 30 pixels gives ceil(30 / 12) = 3 samples, at 10, 20 and 30. A resting finger
    // still gets one, so the division below never meets zero.
    const int steps = std::max(1, static_cast<int>(std::ceil((point - m_lastPoint).Length() / k_step)));
    for (int i = 1; i <= steps; ++i) {
        const auto hit =
            m_board.HitAt(m_lastPoint + (point - m_lastPoint) * (static_cast<float>(i) / static_cast<float>(steps)));
        if (hit && hit != m_lastHit) OnTouchMovedEvent.Raise(*hit);
        m_lastHit = hit;
    }
    m_lastPoint = point;
}

}  // namespace Velmora::LevelEditor
