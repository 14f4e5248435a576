#pragma once

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// A finger held still for a while, with progress. Lifting it always ends in OnHoldCancelledEvent, completed or not.
class HoldGesture : public Gesture {
public:
    float MaxDisplacementSquared = DefaultDisplacementSquared();
    TimeSpan HoldStartedTimeThreshold = std::chrono::milliseconds(250);
    TimeSpan HoldCompletedTimeThreshold = std::chrono::milliseconds(750);

    engine::Event<HoldGesture&> OnHoldStartedEvent;
    engine::Event<HoldGesture&> OnHoldCompletedEvent;
    engine::Event<HoldGesture&> OnHoldUpdatedEvent;
    engine::Event<HoldGesture&> OnHoldCancelledEvent;

    engine::Vec2 BeginPosition() const { return m_beginPosition; }
    // 0 when the hold starts, 1 when it completes, and more if the finger stays.
    float GetHoldPercentage() const;

    void BeginHold(int touchIndex, const DateTime& timeStamp, engine::Vec2 position);
    void Reset();

    GestureType GetGestureType() const override { return GestureType::Hold; }
    void Update() override;
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchMoved(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    int m_touchIndex = k_noTouch;
    DateTime m_holdBeginTime;
    engine::Vec2 m_beginPosition;
    bool m_holdBegan = false;
    bool m_holdStarted = false;
    bool m_holdComplete = false;
    int m_numTouches = 0;
    DateTime m_now;
};

}  // namespace Velmora
