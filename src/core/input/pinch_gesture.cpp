/*
 * Turns moving fingers into a pinch with a centre, a scale and an angle. Touches are listed as
 * they begin; once enough of them have moved far enough, TryStart makes them active and starts the
 * pinch, and further moves recompute the values. Lifting an active finger pauses it with the last
 * values kept, so that TryStart can resume from them. Cancel ends it and forgets both fingers and
 * values.
 */
#include "core/input/pinch_gesture.h"

#include <algorithm>
#include <cmath>

#include "core/utils/math_utils.h"

namespace Velmora {

PinchGesture::TouchInfo* PinchGesture::FindTouch(int touchIndex) {
    const auto touch = std::find_if(m_pendingTouches.begin(), m_pendingTouches.end(),
                                    [touchIndex](const TouchInfo& listed) { return listed.touchIndex == touchIndex; });
    return touch == m_pendingTouches.end() ? nullptr : &*touch;
}

void PinchGesture::OnTouchBegan(int touchIndex, const DateTime&, engine::Vec2 position) {
    // One finger too many ends it all: the list is emptied and this finger isn't added, so those
    // on the screen are ignored until pressed again.
    if (static_cast<int>(m_pendingTouches.size()) >= RequiredPointerCount) return Cancel();
    m_pendingTouches.push_back({touchIndex, position, position});
}

void PinchGesture::OnTouchMoved(int touchIndex, const DateTime&, engine::Vec2 position) {
    TouchInfo* touch = FindTouch(touchIndex);
    if (!touch) return;
    touch->currentPosition = position;
    // Measured from where the finger was pressed, and not taken back if it returns there.
    if (SquaredDistance(touch->initialPosition, position) > MinDisplacementSquared) touch->isDrag = true;

    if (!GetIsActive() || m_isPaused) return TryStart();
    if (!touch->isActive) return;
    m_currentPinchInfo.position = CalculatePosition();
    m_currentPinchInfo.scale = CalculateScale();
    m_currentPinchInfo.currentAngle = CalculateAngle();
    OnPinchMovedEvent.Raise(*this, m_currentPinchInfo);
}

void PinchGesture::TryStart() {
    if (std::count_if(m_pendingTouches.begin(), m_pendingTouches.end(),
                      [](const TouchInfo& touch) { return touch.isDrag; }) < RequiredPointerCount) {
        return;
    }
    // On resuming, the finger that stayed is still active and fills one of the places.
    auto taking = std::count_if(m_pendingTouches.begin(), m_pendingTouches.end(),
                                [](const TouchInfo& touch) { return touch.isActive; });
    for (TouchInfo& touch : m_pendingTouches) {
        if (!touch.isDrag || touch.isActive || taking >= RequiredPointerCount) continue;
        touch.isActive = true;
        ++taking;
    }
    // Must come before the calculations, since position and distance come out as zero while the
    // pinch is paused.
    m_isPaused = false;

    if (!GetIsActive()) {
        SetIsActive(true);
        m_initialDistance = CalculateDistance();
        const float angle = CalculateAngle();
        m_currentPinchInfo = {CalculatePosition(), CalculateScale(), angle, angle};
        OnPinchBeganEvent.Raise(*this, m_currentPinchInfo);
        return;
    }
    // The scale goes on from where it stopped.
    m_initialDistance = CalculateDistance() * MathExtensions::Reciprocal(m_currentPinchInfo.scale);
    // If the scale was 1.5 and the fingers are now 300 apart, the initial distance has become 200,
    // and 300 / 200 gives 1.5 again. The angle waits for the next move.
    m_currentPinchInfo.position = CalculatePosition();
    m_currentPinchInfo.scale = CalculateScale();
    OnPinchMovedEvent.Raise(*this, m_currentPinchInfo);
}

void PinchGesture::OnTouchEnded(int touchIndex, const DateTime&, engine::Vec2) {
    if (m_pendingTouches.empty()) return;
    if (const TouchInfo* touch = FindTouch(touchIndex)) {
        if (touch->isActive) m_isPaused = true;
        m_pendingTouches.erase(m_pendingTouches.begin() + (touch - m_pendingTouches.data()));
    }
    if (m_pendingTouches.empty()) Cancel();
}

void PinchGesture::Cancel() {
    m_pendingTouches.clear();
    SetIsActive(false);
    m_isPaused = false;
    // Raised before the values are wiped, so listeners get the last ones of the pinch.
    OnPinchEndedEvent.Raise(*this, m_currentPinchInfo);
    m_currentPinchInfo = {};
}

engine::Vec2 PinchGesture::CalculatePosition() const {
    if (!IsPinching()) return {};
    engine::Vec2 sum;
    for (const TouchInfo& touch : m_pendingTouches) {
        if (touch.isActive) sum += touch.currentPosition;
    }
    // While a pinch runs all listed fingers are active, so the size of the list is the number
    // summed, as long as RequiredPointerCount isn't changed meanwhile.
    return sum / static_cast<float>(m_pendingTouches.size());
}

float PinchGesture::CalculateDistance() const {
    if (!IsPinching()) return 0;
    const TouchInfo* first = nullptr;
    for (const TouchInfo& touch : m_pendingTouches) {
        if (!touch.isActive) continue;
        if (first) return (touch.currentPosition - first->currentPosition).Length();
        first = &touch;
    }
    return 0;
}

float PinchGesture::CalculateScale() const {
    return CalculateDistance() * MathExtensions::Reciprocal(m_initialDistance);
}

float PinchGesture::CalculateAngle() const {
    if (m_pendingTouches.size() < 2) return 0;
    // Runs from the finger pressed earlier to the later one, so (100, 100) to (200, 200) gives
    // about 0.785.
    const engine::Vec2 way = m_pendingTouches[1].currentPosition - m_pendingTouches[0].currentPosition;
    // Fingers exactly above one another count as level.
    return way.x == 0 ? 0 : std::atan2(way.y, way.x);
}

}  // namespace Velmora
