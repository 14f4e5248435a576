/*
 * Turns finger gestures into camera movement and into events that carry world positions. The
 * constructor connects its handlers to five gesture objects and hands those to the gesture
 * service; from then on drags and pinches steer the camera, while taps, holds and long taps are
 * passed on to listeners. Gliding is switched off while the fingers steer and on again when they
 * let go.
 */
#include "world/camera/world_camera_input_controller.h"

#include "core/input/gesture_service.h"
#include "world/view/world_stage.h"

namespace Velmora {

WorldCameraInputController::WorldCameraInputController(GestureService& gestureService, WorldStage& stage)
    : m_gestureService(gestureService), m_cameraController(&stage.Camera()) {
    // The handlers are connected before the service gets the gestures, so no gesture can report
    // before somebody listens.
    ListenToDrag();
    ListenToPinch();
    ListenToPresses();
    for (Gesture* gesture :
         {static_cast<Gesture*>(&m_drag), static_cast<Gesture*>(&m_pinch), static_cast<Gesture*>(&m_tap),
          static_cast<Gesture*>(&m_hold), static_cast<Gesture*>(&m_longTap)}) {
        m_gestureService.AddGesture(*gesture);
    }
}

void WorldCameraInputController::ShutDown() {
    // The destructor calls this too, so after an explicit ShutDown the second call must do
    // nothing. The service was given references to members, which therefore have to be removed
    // before they are destroyed.
    if (!std::exchange(m_isListening, false)) return;
    m_gestureService.RemoveGesture(m_drag);
    m_gestureService.RemoveGesture(m_pinch);
    m_gestureService.RemoveGesture(m_tap);
    m_gestureService.RemoveGesture(m_hold);
    m_gestureService.RemoveGesture(m_longTap);
}

// An owner may have subscribed to several events; a new public event needs its line here, or its
// listeners stay behind.
void WorldCameraInputController::RemoveListener(const void* owner) {
    OnTappedEvent.RemoveAll(owner);
    OnHoldStartedEvent.RemoveAll(owner);
    OnHoldCompletedEvent.RemoveAll(owner);
    OnHoldCancelledEvent.RemoveAll(owner);
    OnHoldUpdatedEvent.RemoveAll(owner);
    OnLongTapStartedEvent.RemoveAll(owner);
    OnLongTapCompletedEvent.RemoveAll(owner);
    OnLongTapCancelledEvent.RemoveAll(owner);
}

void WorldCameraInputController::ListenToDrag() {
    m_drag.OnDragBeganEvent.Add(this, [this](DragGesture&, const DragGesture::DragInfo&) { m_longTap.Cancel(); });
    m_drag.OnDragMovedEvent.Add(this, [this](DragGesture&, const DragGesture::DragInfo& drag) {
        if (!m_cameraController) return;
        // Speed left from an earlier glide would otherwise take over again when the drag ends.
        m_cameraController->ResetVelocityValues();
        m_cameraController->ApplyVelocity = false;
        // The camera goes against the finger, so that the world seems to follow it: a finger
        // moving 10 to the right moves the view 10 to the left.
        m_cameraController->TranslateFromScreenDisplacement(-drag.delta);
    });
    m_drag.OnDragEndedEvent.Add(this, [this](DragGesture& gesture, const DragGesture::DragInfo& drag) {
        if (!m_cameraController) return;
        m_cameraController->ApplyVelocity = true;
        // A tap ends here too, and has moved nothing.
        if (gesture.GetIsActive()) m_cameraController->TranslateFromScreenDisplacement(-drag.delta);
    });
}

void WorldCameraInputController::ListenToPinch() {
    m_pinch.OnPinchBeganEvent.Add(this, [this](PinchGesture&, const PinchGesture::PinchInfo& pinch) {
        if (!m_cameraController) return;
        // Each later step is worked out from this size, not from the current one, so that the
        // scale isn't applied on top of itself.
        m_sizeAtPinchStart = m_cameraController->GetCameraOrthographicSize();
        m_lastPinchPosition = pinch.position;
    });
    m_pinch.OnPinchMovedEvent.Add(this, [this](PinchGesture&, const PinchGesture::PinchInfo& pinch) {
        if (!m_cameraController) return;
        m_cameraController->ApplyVelocity = false;
        // A larger scale gives a smaller size, which shows less of the world: from size 10, scale
        // 1.5 gives 5 and scale 0.5 gives 15.
        m_cameraController->ZoomTowardsPoint(m_sizeAtPinchStart * (2 - pinch.scale), pinch.position, true);
        // Last minus current is the negative movement, the same direction as in a drag, so two
        // fingers can pan while they zoom.
        m_cameraController->TranslateFromScreenDisplacement(m_lastPinchPosition - pinch.position);
        m_lastPinchPosition = pinch.position;
    });
    m_pinch.OnPinchEndedEvent.Add(this, [this](PinchGesture&, const PinchGesture::PinchInfo&) {
        if (m_cameraController) m_cameraController->ApplyVelocity = true;
    });
}

void WorldCameraInputController::ListenToPresses() {
    m_tap.OnTappedEvent.Add(this, [this](TapGesture&, engine::Vec2 position) {
        // A touch stops a world that is still gliding.
        if (m_cameraController) m_cameraController->ResetVelocityValues();
        OnTappedEvent(ToWorld(position));
    });
    // Holds and long taps report where the finger first came down, not where it has drifted to
    // since.
    m_hold.OnHoldStartedEvent.Add(this,
                                  [this](HoldGesture& hold) { OnHoldStartedEvent(ToWorld(hold.BeginPosition())); });
    m_hold.OnHoldCompletedEvent.Add(this,
                                    [this](HoldGesture& hold) { OnHoldCompletedEvent(ToWorld(hold.BeginPosition())); });
    m_hold.OnHoldUpdatedEvent.Add(this, [this](HoldGesture& hold) { OnHoldUpdatedEvent(hold.GetHoldPercentage()); });
    m_hold.OnHoldCancelledEvent.Add(this, [this](HoldGesture&) { OnHoldCancelledEvent(); });

    m_longTap.OnLongTapStartedEvent.Add(
        this, [this](LongTapGesture& press) { OnLongTapStartedEvent(ToWorld(press.BeginPosition())); });
    m_longTap.OnLongTapCompletedEvent.Add(
        this, [this](LongTapGesture& press) { OnLongTapCompletedEvent(ToWorld(press.BeginPosition())); });
    m_longTap.OnLongTapCancelledEvent.Add(this, [this](LongTapGesture&) { OnLongTapCancelledEvent(); });
}

// Without a camera the result is the origin, and the events are still sent with it.
engine::Vec3 WorldCameraInputController::ToWorld(engine::Vec2 screenPoint) const {
    const auto* camera = m_cameraController ? m_cameraController->Get<engine::Camera>() : nullptr;
    return camera ? engine::Vec3(camera->ScreenToWorld(screenPoint)) : engine::Vec3{};
}

}  // namespace Velmora
