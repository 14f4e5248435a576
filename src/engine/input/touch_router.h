#pragma once

#include <map>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ref.h"

namespace engine {

class Component;
class Object;

// What a control hears of the finger that touches it. Points are in the world.
class ITouchTarget {
public:
    virtual ~ITouchTarget() = default;
    virtual void OnTouchDown(Vec2) {}
    // Lifted, or taken away by a drag of something around it.
    virtual void OnTouchUp(Vec2) {}
    // Pressed and lifted over the same control.
    virtual void OnClick(Vec2) {}
    // The finger left the control or came back while it is held.
    virtual void OnTouchInside(bool) {}

    // Scroll views, sliders and other things that follow the finger.
    virtual bool TakesDrags() const { return false; }
    virtual void OnDragBegan(Vec2) {}
    virtual void OnDragged(Vec2 /* point */, Vec2 /* since the last frame */) {}
    virtual void OnDragEnded(Vec2) {}
    virtual void OnWheel(float) {}
};

// Brings touches to the control that lies in front under the finger, and tells the game which touches the interface
// took.
class TouchRouter {
public:
    // Off while a ceremony or a transition runs; touches in progress end then.
    static void SetEnabled(bool isEnabled);
    static bool IsEnabled();
    // The finger went down on the interface, so the world behind must not react.
    static bool IsOnInterface(int finger);
    static bool IsInterfaceAt(Vec2 screenPoint);

    static Object* Selected();
    static void Select(Object* object);

    // For the main loop.
    static void Update();
    static void Reset();
};

}  // namespace engine
