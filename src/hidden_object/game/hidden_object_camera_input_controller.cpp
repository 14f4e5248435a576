/*
 * Turns drags and pinches into movements of the hidden-object camera. The gestures exist between
 * StartListeningForInput and StopListeningForInput, and their handlers share a flag and a frame
 * number, by which HasJustMovedCamera tells a tap from the end of a movement. Movements are noted
 * even while the player's zoom is switched off, though dragging and pinching then don't move the
 * picture.
 */
#include "hidden_object/game/hidden_object_camera_input_controller.h"

#include "engine/base/frame_time.h"

namespace Velmora::HiddenObject {

HiddenObjectCameraInputController::HiddenObjectCameraInputController(GestureService& gestureService,
                                                                     EventNotifier& eventNotifier)
    : m_gestureService(gestureService), m_eventNotifier(eventNotifier) {
    engine::Camera* camera = engine::Camera::Main();
    if (camera) m_camera = camera->Get<CameraController>();
    // Failing here lets the handlers use m_camera without a test.
    if (!m_camera) throw engine::BindingError("the hidden-object scene's camera has no CameraController");
    StartListeningForInput();
}

void HiddenObjectCameraInputController::StartListeningForInput() {
    // A second call keeps the gestures that are in use.
    if (m_drag) return;
    m_drag = std::make_unique<DragGesture>();
    m_drag->OnDragMovedEvent.Add(this, [this](DragGesture&, const auto& drag) { OnDragMoved(drag); });
    m_drag->OnDragEndedEvent.Add(this, [this](DragGesture& gesture, const auto& drag) {
        // Plain taps end here, too.
        if (gesture.GetIsActive()) OnDragEnded(drag);
    });
    m_pinch = std::make_unique<PinchGesture>();
    m_pinch->OnPinchBeganEvent.Add(this, [this](PinchGesture&, const auto& pinch) { OnPinchBegan(pinch); });
    m_pinch->OnPinchMovedEvent.Add(this, [this](PinchGesture&, const auto& pinch) { OnPinchMoved(pinch); });
    m_pinch->OnPinchEndedEvent.Add(this, &HiddenObjectCameraInputController::OnPinchEnded);
    m_gestureService.AddGesture(*m_drag);
    m_gestureService.AddGesture(*m_pinch);
}

// Destroyed gestures leave the service by themselves.
void HiddenObjectCameraInputController::StopListeningForInput() {
    m_drag.reset();
    m_pinch.reset();
    m_isMoving = false;
}

void HiddenObjectCameraInputController::NoteMove() {
    m_isMoving = true;
    m_frameOfLastMove = engine::Time::Frame();
}

bool HiddenObjectCameraInputController::HasJustMovedCamera() const {
    // The lifting finger ends the drag and may count as a tap in the same frame. A drag that ends
    // in frame 120 thus still holds back a tap in 120, but not in 121. Frame 0 means that nothing
    // has moved yet.
    return m_isMoving || (m_frameOfLastMove != 0 && m_frameOfLastMove == engine::Time::Frame());
}

void HiddenObjectCameraInputController::OnDragMoved(const DragGesture::DragInfo& drag) {
    NoteMove();
    if (!m_isUserZoomEnabled) return;
    // The glide of an earlier drag would add itself to the finger's movement, so it is stopped.
    m_camera->ResetVelocityValues();
    m_camera->ApplyVelocity = false;
    // The camera goes against the finger, so that the picture goes with it.
    m_camera->TranslateFromScreenDisplacement(-drag.delta);
}

void HiddenObjectCameraInputController::OnDragEnded(const DragGesture::DragInfo& drag) {
    NoteMove();
    m_isMoving = false;
    if (!m_isUserZoomEnabled) return;
    m_camera->ApplyVelocity = true;
    m_camera->TranslateFromScreenDisplacement(-drag.delta);
}

void HiddenObjectCameraInputController::OnPinchBegan(const PinchGesture::PinchInfo& pinch) {
    NoteMove();
    m_initialSize = m_camera->GetCameraOrthographicSize();
    m_lastPinchPosition = pinch.position;
}

void HiddenObjectCameraInputController::OnPinchMoved(const PinchGesture::PinchInfo& pinch) {
    NoteMove();
    if (!m_isUserZoomEnabled) return;
    m_camera->ApplyVelocity = false;
    // The scale counts from the size at the beginning of the pinch, not from the last step. From a
    // size of 4, a scale of 1.5 gives 4 * 0.5 = 2, which is nearer, and 0.5 gives 6.
    m_camera->ZoomTowardsPoint(m_initialSize * (2 - pinch.scale), pinch.position, true);
    m_eventNotifier.NotifyListeners("OnHiddenObjectZoomAction");
    m_camera->TranslateFromScreenDisplacement(m_lastPinchPosition - pinch.position);
    m_lastPinchPosition = pinch.position;
}

void HiddenObjectCameraInputController::OnPinchEnded() {
    if (std::exchange(m_isMoving, false)) m_frameOfLastMove = engine::Time::Frame();
    // A flight of the camera goes on undisturbed.
    if (!m_camera->LockCamera) m_camera->ApplyVelocity = true;
}

}  // namespace Velmora::HiddenObject
