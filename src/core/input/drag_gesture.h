#pragma once

#include "core/input/gesture.h"
#include "engine/base/event.h"

namespace Velmora {

// One finger that moves, told from the moment it has moved far enough. Every lift ends in OnDragEndedEvent, a plain
// tap's too: GetIsActive tells during that event whether there was a drag.
class DragGesture : public Gesture {
public:
    struct DragInfo {
        engine::Vec2 startPosition;
        engine::Vec2 displacementFromStart;
        engine::Vec2 delta;  // since the last event
    };
    engine::Event<DragGesture&, const DragInfo&> OnDragBeganEvent;
    engine::Event<DragGesture&, const DragInfo&> OnDragMovedEvent;
    engine::Event<DragGesture&, const DragInfo&> OnDragEndedEvent;

    float MinDisplacementSquared = DefaultDisplacementSquared();
    // Where the finger was seen last.
    engine::Vec2 CurrentPosition;

    GestureType GetGestureType() const override { return GestureType::Drag; }
    void OnTouchBegan(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchMoved(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void OnTouchEnded(int touchIndex, const DateTime& timeStamp, engine::Vec2 position) override;
    void Cancel() override;

private:
    DragInfo InfoAt(engine::Vec2 position) const {
        return {m_startPosition, position - m_startPosition, position - CurrentPosition};
    }

    int m_numTouches = 0;
    engine::Vec2 m_startPosition;
    int m_touchIndex = k_noTouch;
};

}  // namespace Velmora
