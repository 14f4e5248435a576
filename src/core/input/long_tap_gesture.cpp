/*
 * Follows a press from touch to release. Update raises the start once and then an update every
 * frame, until the finger is lifted or a second one cancels. A press released before the next
 * Update is told as completed without a start.
 */
#include "core/input/long_tap_gesture.h"

namespace Velmora {

void LongTapGesture::BeginLongTap(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    // A call during a running press cancels that one and begins none.
    if (m_holdBegan) return Cancel();
    m_touchIndex = touchIndex;
    m_holdBeginTime = timeStamp;
    m_beginPosition = position;
    m_holdBegan = true;
}

void LongTapGesture::Reset() {
    m_numTouches = 0;
    m_holdBegan = m_holdStarted = m_holdComplete = false;
    m_touchIndex = k_noTouch;
}

void LongTapGesture::Update() {
    if (!m_holdBegan) return;
    if (!m_holdStarted) {
        m_holdStarted = true;
        OnLongTapStartedEvent.Raise(*this);
    }
    OnLongTapUpdatedEvent.Raise(*this);
}

void LongTapGesture::OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (m_numTouches++ > 0) return Cancel();
    BeginLongTap(touchIndex, timeStamp, position);
}

void LongTapGesture::OnTouchEnded(int, const DateTime&, engine::Vec2) {
    // The count is already zero if a second finger cancelled the press.
    if (m_numTouches > 0) --m_numTouches;
    if (!m_holdBegan) return;
    m_holdComplete = true;
    OnLongTapCompletedEvent.Raise(*this);
    m_holdBegan = m_holdStarted = false;
}

void LongTapGesture::Cancel() {
    OnLongTapCancelledEvent.Raise(*this);
    Reset();
}

}  // namespace Velmora
