#pragma once

#include "core/camera/camera_controller.h"
#include "core/input/drag_gesture.h"
#include "core/input/hold_gesture.h"
#include "core/input/long_tap_gesture.h"
#include "core/input/pinch_gesture.h"
#include "core/input/tap_gesture.h"

namespace Velmora {

class GestureService;
class WorldStage;

// Lets the player move the world with one finger and zoom it with two or the wheel, and tells which points of the world
// he touches. Points are those where a look through the screen meets the world.
class WorldCameraInputController : public engine::Tracked {
public:
    WorldCameraInputController(GestureService& gestureService, WorldStage& stage);
    ~WorldCameraInputController() override { ShutDown(); }
    void ShutDown();

    engine::Event<const engine::Vec3&> OnTappedEvent;
    engine::Event<const engine::Vec3&> OnHoldStartedEvent;
    engine::Event<const engine::Vec3&> OnHoldCompletedEvent;
    engine::Event<> OnHoldCancelledEvent;
    engine::Event<float /* the part of its time */> OnHoldUpdatedEvent;
    engine::Event<const engine::Vec3&> OnLongTapStartedEvent;
    engine::Event<const engine::Vec3&> OnLongTapCompletedEvent;
    // Also when the finger begins to move the world: whoever pans over a thing doesn't mean it.
    engine::Event<> OnLongTapCancelledEvent;
    void RemoveListener(const void* owner);

private:
    void ListenToDrag();
    void ListenToPinch();
    void ListenToPresses();
    engine::Vec3 ToWorld(engine::Vec2 screenPoint) const;

    GestureService& m_gestureService;
    engine::Ref<CameraController> m_cameraController;
    bool m_isListening = true;

    DragGesture m_drag;
    PinchGesture m_pinch;
    TapGesture m_tap;
    HoldGesture m_hold;
    LongTapGesture m_longTap;
    float m_sizeAtPinchStart = 0;
    engine::Vec2 m_lastPinchPosition;
};

}  // namespace Velmora
