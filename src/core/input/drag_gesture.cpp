/*
 * Follows the first finger down and raises events once it has moved far enough. CurrentPosition is
 * updated after each event, so the delta is measured from the previous position. A second finger
 * drops the drag without an end event, and neither finger is followed from then on.
 */
#include "core/input/drag_gesture.h"

namespace Velmora {

void DragGesture::OnTouchBegan(int touchIndex, const DateTime&, engine::Vec2 position) {
    const bool isSecondFinger = m_numTouches != 0;
    if (isSecondFinger) Cancel();
    m_numTouches = 1;
    if (isSecondFinger) return;
    m_touchIndex = touchIndex;
    m_startPosition = CurrentPosition = position;
}

void DragGesture::OnTouchMoved(int touchIndex, const DateTime&, engine::Vec2 position) {
    if (touchIndex != m_touchIndex) return;
    const DragInfo info = InfoAt(position);
    if (!GetIsActive() && SquaredDistance(m_startPosition, position) >= MinDisplacementSquared) {
        // The move that crosses the threshold raises both began and moved, with the same info.
        OnDragBeganEvent.Raise(*this, info);
        SetIsActive(true);
    }
    if (GetIsActive()) OnDragMovedEvent.Raise(*this, info);
    CurrentPosition = position;
}

void DragGesture::OnTouchEnded(int touchIndex, const DateTime&, engine::Vec2 position) {
    if (touchIndex == m_touchIndex) {
        OnDragEndedEvent.Raise(*this, InfoAt(position));
        CurrentPosition = position;
    }
    // Cancel comes after the event, so handlers still see whether a drag was active.
    if (m_numTouches >= 1 && --m_numTouches == 0) Cancel();
}

void DragGesture::Cancel() {
    m_startPosition = CurrentPosition = {};
    SetIsActive(false);
    m_touchIndex = k_noTouch;
    m_numTouches = 0;
}

}  // namespace Velmora
