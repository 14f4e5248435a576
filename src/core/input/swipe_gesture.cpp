/*
 * Judges a stroke when its finger is lifted, by the way and the time since the press. Moves in
 * between leave no trace. A second finger spoils the stroke, and the count of fingers keeps a new
 * one from starting until all are lifted.
 */
#include "core/input/swipe_gesture.h"

#include "core/utils/math_utils.h"

namespace Velmora {

namespace {

constexpr float k_minDisplacement = 20;
constexpr float k_minDisplacementSquared = k_minDisplacement * k_minDisplacement;
// Compared with the squared speed.
constexpr float k_minVelocityMagnitude = 0.5f;

float SquaredLength(engine::Vec2 v) { return v.x * v.x + v.y * v.y; }

}  // namespace

void SwipeGesture::OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (m_numTouches != 0) {
        // Forgets the tracked finger but not the count, so its lift no longer matches.
        Cancel();
        ++m_numTouches;
        return;
    }
    m_touchIndex = touchIndex;
    m_startPosition = position;
    m_startTime = timeStamp;
    m_numTouches = 1;
}

void SwipeGesture::OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) {
    if (touchIndex == m_touchIndex) {
        const engine::Vec2 displacement = position - m_startPosition;
        const auto milliseconds = static_cast<float>(TotalSeconds(timeStamp - m_startTime) * 1000);
        const engine::Vec2 velocity = displacement * MathExtensions::Reciprocal(milliseconds);
        // Both limits are for squares: 400 stands for 20 pixels, and 0.5 for a speed of about 0.71
        // pixels per millisecond. So 100 pixels in 100 ms pass, but in 200 ms they don't, as 0.5
        // squared is 0.25.
        if (SquaredLength(displacement) >= k_minDisplacementSquared &&
            SquaredLength(velocity) >= k_minVelocityMagnitude) {
            OnSwipeEvent.Raise(*this, {m_startPosition, displacement, velocity});
        }
    }
    if (m_numTouches >= 1 && --m_numTouches == 0) Cancel();
}

void SwipeGesture::Cancel() {
    m_startPosition = {};
    m_touchIndex = k_noTouch;
    m_startTime = DateTime::k_min;
}

}  // namespace Velmora
