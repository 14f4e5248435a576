#pragma once

#include "core/utils/date_time.h"
#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace Velmora {

// Kinds of gestures, as bits of a mask.
enum class GestureType {
    None = 0,
    Hold = 2,
    Pinch = 4,
    Swipe = 8,
    Tap = 16,
    Drag = 32,
    LongTap = 64,
    All = Hold | Pinch | Swipe | Tap | Drag | LongTap,
};
constexpr GestureType operator|(GestureType a, GestureType b) {
    return static_cast<GestureType>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr GestureType operator&(GestureType a, GestureType b) {
    return static_cast<GestureType>(static_cast<int>(a) & static_cast<int>(b));
}
constexpr GestureType operator~(GestureType a) { return static_cast<GestureType>(~static_cast<int>(a)); }
DESCRIBE_ENUM(GestureType, None, Hold, Pinch, Swipe, Tap, Drag, LongTap, All)

// Base of everything that recognises one kind of gesture. It sees all touches; recognisers don't know of each other,
// so one finger can tap, hold and drag at once, and the feature decides which of them counts.
class Gesture : public engine::Tracked {
public:
    virtual GestureType GetGestureType() const { return GestureType::None; }
    // Once a frame, after the frame's touches.
    virtual void Update() {}
    virtual void OnTouchBegan(int /*touchIndex*/, const DateTime& /*timeStamp*/, engine::Vec2 /*position*/) {}
    virtual void OnTouchEnded(int /*touchIndex*/, const DateTime& /*timeStamp*/, engine::Vec2 /*position*/) {}
    virtual void OnTouchMoved(int /*touchIndex*/, const DateTime& /*timeStamp*/, engine::Vec2 /*position*/) {}
    virtual void OnTouchStationary(int /*touchIndex*/, const DateTime& /*timeStamp*/, engine::Vec2 /*position*/) {}
    // Drops whatever is being followed.
    virtual void Cancel() {}

    // Whether a drag or pinch is under way.
    bool GetIsActive() const { return m_isActive; }
    void SetIsActive(bool isActive) { m_isActive = isActive; }

protected:
    static constexpr int k_noTouch = -1;

    // How far a finger may wander while it is meant to stay: an eighth of an inch, squared, in pixels.
    static float DefaultDisplacementSquared();
    static float SquaredDistance(engine::Vec2 a, engine::Vec2 b) {
        const engine::Vec2 way = b - a;
        return way.x * way.x + way.y * way.y;
    }

private:
    bool m_isActive = false;
};

}  // namespace Velmora
