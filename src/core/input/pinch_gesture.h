#pragma once

#include <vector>

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// Two fingers that pinch, spread or turn. Lifting one of them pauses the pinch, and a new second finger takes it up
// again. Every touch ends in OnPinchEndedEvent, that of a single finger too, with all values zero.
class PinchGesture : public Gesture {
public:
    struct PinchInfo {
        engine::Vec2 position;   // between the fingers
        float scale = 0;         // 1 where the pinch began
        float initialAngle = 0;  // in radians
        float currentAngle = 0;
    };
    int RequiredPointerCount = 2;
    engine::Event<PinchGesture&, const PinchInfo&> OnPinchBeganEvent;
    engine::Event<PinchGesture&, const PinchInfo&> OnPinchMovedEvent;
    engine::Event<PinchGesture&, const PinchInfo&> OnPinchEndedEvent;

    float MinDisplacementSquared = DefaultDisplacementSquared();

    GestureType GetGestureType() const override { return GestureType::Pinch; }
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchMoved(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    // A finger on the screen.
    struct TouchInfo {
        int touchIndex = k_noTouch;
        engine::Vec2 initialPosition;
        engine::Vec2 currentPosition;
        bool isDrag = false;    // has moved far enough to mean it
        bool isActive = false;  // takes part in the pinch
    };

    TouchInfo* FindTouch(int touchIndex);
    void TryStart();
    bool IsPinching() const { return m_pendingTouches.size() >= 2 && GetIsActive() && !m_isPaused; }
    engine::Vec2 CalculatePosition() const;
    float CalculateDistance() const;
    float CalculateScale() const;
    float CalculateAngle() const;

    std::vector<TouchInfo> m_pendingTouches;  // in the order of pressing
    PinchInfo m_currentPinchInfo;
    bool m_isPaused = false;
    float m_initialDistance = 0;
};

}  // namespace Velmora
