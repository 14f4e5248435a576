#pragma once

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// A press of any length, told frame by frame until it is released. Moving does not matter, a second finger cancels it.
class LongTapGesture : public Gesture {
public:
    engine::Event<LongTapGesture&> OnLongTapStartedEvent;
    engine::Event<LongTapGesture&> OnLongTapCompletedEvent;
    engine::Event<LongTapGesture&> OnLongTapUpdatedEvent;
    engine::Event<LongTapGesture&> OnLongTapCancelledEvent;

    engine::Vec2 BeginPosition() const { return m_beginPosition; }

    void BeginLongTap(int touchIndex, const DateTime& timeStamp, engine::Vec2 position);
    void Reset();

    GestureType GetGestureType() const override { return GestureType::LongTap; }
    void Update() override;
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    int m_touchIndex = k_noTouch;
    DateTime m_holdBeginTime;
    engine::Vec2 m_beginPosition;
    bool m_holdBegan = false;
    bool m_holdStarted = false;
    bool m_holdComplete = false;
    int m_numTouches = 0;
};

}  // namespace Velmora
