/*
 * Counts quick presses of one finger until RequiredTaps is reached. The tap is then reported if
 * the last lift is near the first press. Cancel starts the count afresh, after a full series as
 * well as after another finger.
 */
#include "core/input/tap_gesture.h"

namespace Velmora {

void TapGesture::OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (m_numTaps > 0) {
        if (touchIndex != m_touchIndex) return Cancel();
        m_tapStartTime = timeStamp;
        if (timeStamp - m_tapEndTime < MaxIntertapTime) return;
        // Too late for the series, so this press becomes the first of a new one.
        Cancel();
    }
    m_touchIndex = touchIndex;
    m_tapStartTime = timeStamp;
    m_startPosition = position;
}

void TapGesture::OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (touchIndex != m_touchIndex) return Cancel();
    m_tapEndTime = timeStamp;
    // A press that is too long isn't counted, but leaves the taps before it standing.
    if (timeStamp - m_tapStartTime >= MaxTapTime) return;
    if (++m_numTaps != RequiredTaps) return;
    if (SquaredDistance(m_startPosition, position) < MaxDisplacementSquared) OnTappedEvent.Raise(*this, position);
    Cancel();
}

void TapGesture::Cancel() {
    m_numTaps = 0;
    m_touchIndex = k_noTouch;
    m_tapStartTime = DateTime::k_min;
}

}  // namespace Velmora
