/*
 * Recognises one resting finger by comparing the clock with the moment of the press. Touch events
 * begin or break off the hold, while Update alone raises its start, progress and completion.
 * Completing leaves the hold begun, which is why the later lift still cancels it.
 */
#include "core/input/hold_gesture.h"

namespace Velmora {

float HoldGesture::GetHoldPercentage() const {
    if (!m_holdStarted) return 0;
    // With the default thresholds of 250 and 750 ms, a finger held for 500 ms gives 250 / 500 =
    // 0.5. The time is that of the last Update, and the two thresholds must differ.
    const double held = TotalSeconds(m_now - (m_holdBeginTime + HoldStartedTimeThreshold));
    return static_cast<float>(held / TotalSeconds(HoldCompletedTimeThreshold - HoldStartedTimeThreshold));
}

void HoldGesture::BeginHold(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    m_touchIndex = touchIndex;
    m_holdBeginTime = timeStamp;
    m_beginPosition = position;
    m_holdBegan = true;
}

void HoldGesture::Reset() {
    m_numTouches = 0;
    m_holdBegan = m_holdStarted = m_holdComplete = false;
    m_touchIndex = k_noTouch;
}

void HoldGesture::Update() {
    m_now = DateTime::UtcNow();
    if (!m_holdBegan) return;
    const TimeSpan held = m_now - m_holdBeginTime;
    if (!m_holdStarted && held >= HoldStartedTimeThreshold) {
        m_holdStarted = true;
        OnHoldStartedEvent.Raise(*this);
    }
    if (m_holdComplete) return;
    OnHoldUpdatedEvent.Raise(*this);
    if (held < HoldCompletedTimeThreshold) return;
    m_holdComplete = true;
    OnHoldCompletedEvent.Raise(*this);
}

void HoldGesture::OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (m_numTouches++ > 0) return Cancel();
    BeginHold(touchIndex, timeStamp, position);
}

void HoldGesture::OnTouchMoved(int, const DateTime&, engine::Vec2 position) {
    if (m_holdBegan && SquaredDistance(m_beginPosition, position) >= MaxDisplacementSquared) Cancel();
}

void HoldGesture::OnTouchEnded(int, const DateTime&, engine::Vec2) {
    // Cancel sets the count to zero with fingers still down, so their ends must not take it below
    // that.
    if (m_numTouches > 0) --m_numTouches;
    if (m_holdBegan) Cancel();
}

void HoldGesture::Cancel() {
    // Raised before Reset, so that listeners can still read GetHoldPercentage.
    OnHoldCancelledEvent.Raise(*this);
    Reset();
}

}  // namespace Velmora
