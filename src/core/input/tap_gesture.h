#pragma once

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// Quick taps, single or several in a row. Moving in between does not matter, only where the finger is lifted.
class TapGesture : public Gesture {
public:
    engine::Event<TapGesture&, engine::Vec2> OnTappedEvent;

    float MaxDisplacementSquared = DefaultDisplacementSquared();
    TimeSpan MaxIntertapTime = std::chrono::milliseconds(500);
    TimeSpan MaxTapTime = std::chrono::milliseconds(500);
    int RequiredTaps = 1;

    GestureType GetGestureType() const override { return GestureType::Tap; }
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    int m_numTaps = 0;
    int m_touchIndex = k_noTouch;
    engine::Vec2 m_startPosition;
    DateTime m_tapStartTime;
    DateTime m_tapEndTime;
};

}  // namespace Velmora
