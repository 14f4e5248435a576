#pragma once

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// A quick stroke of one finger, told when it is lifted. Which direction it had is for the listener to say.
class SwipeGesture : public Gesture {
public:
    struct SwipeInfo {
        engine::Vec2 position;  // where the stroke began
        engine::Vec2 displacementFromStart;
        engine::Vec2 velocity;  // pixels per millisecond
    };
    engine::Event<SwipeGesture&, const SwipeInfo&> OnSwipeEvent;

    GestureType GetGestureType() const override { return GestureType::Swipe; }
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    int m_numTouches = 0;
    engine::Vec2 m_startPosition;
    DateTime m_startTime;
    int m_touchIndex = k_noTouch;
};

}  // namespace Velmora
