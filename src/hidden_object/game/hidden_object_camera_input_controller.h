#pragma once

#include "core/camera/camera_controller.h"
#include "core/input/drag_gesture.h"
#include "core/input/gesture_service.h"
#include "core/input/pinch_gesture.h"
#include "core/utils/event_notifier.h"

namespace Velmora::HiddenObject {

// Lets the player's fingers move and zoom the picture.
class HiddenObjectCameraInputController : public engine::Tracked, public engine::IDisposable {
public:
    HiddenObjectCameraInputController(GestureService& gestureService, EventNotifier& eventNotifier);
    void Dispose() override { StopListeningForInput(); }

    CameraController& Camera() const { return *m_camera; }

    void StartListeningForInput();
    void StopListeningForInput();
    // Tutorials hold the picture still.
    void SetUserZoomEnabled(bool isEnabled) { m_isUserZoomEnabled = isEnabled; }
    // Whether the finger that is lifted now has moved the picture: then it wanted nothing else.
    bool HasJustMovedCamera() const;

private:
    void OnDragMoved(const DragGesture::DragInfo& drag);
    void OnDragEnded(const DragGesture::DragInfo& drag);
    void OnPinchBegan(const PinchGesture::PinchInfo& pinch);
    void OnPinchMoved(const PinchGesture::PinchInfo& pinch);
    void OnPinchEnded();
    void NoteMove();

    GestureService& m_gestureService;
    EventNotifier& m_eventNotifier;
    engine::Ref<CameraController> m_camera;
    std::unique_ptr<DragGesture> m_drag;  // none while nobody listens
    std::unique_ptr<PinchGesture> m_pinch;
    bool m_isUserZoomEnabled = true;
    bool m_isMoving = false;
    std::uint64_t m_frameOfLastMove = 0;
    float m_initialSize = 0;
    engine::Vec2 m_lastPinchPosition;
};

}  // namespace Velmora::HiddenObject
