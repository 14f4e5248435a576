/*
 * Flies the main camera to an object that a request names, or to the place of the last such zoom
 * if the name is empty. AnimateZoomTo replaces the zoom before it and either waits for the finder
 * to report the object or goes straight to ExecuteZoom. m_flying is set when a flight starts and
 * tells CancelZoom which camera to stop; a change of scene cancels as well.
 */
#include "story/tutorials/guidance/tutorial_camera_controller.h"

#include <algorithm>

#include "engine/scene/scene.h"

namespace Velmora::Tutorial {

TutorialCameraController::TutorialCameraController(ObjectFinderSystem& objectFinder)
    : m_objectFinderSystem(objectFinder) {
    engine::Scenes::ActiveChangedEvent().Add(this, &TutorialCameraController::CancelZoom);
}

void TutorialCameraController::AnimateZoomTo(const std::string& request, float factor,
                                             std::function<void()> onComplete) {
    CancelZoom();
    auto target = request.empty() ? nullptr : std::make_unique<SoughtObject>(m_objectFinderSystem, request, this);
    m_zoomRequest = std::make_unique<ZoomRequest>(ZoomRequest{std::move(target), factor, std::move(onComplete)});
    // The request is stored before seeking because the finder's callback compares its object with
    // m_zoomRequest.
    if (m_zoomRequest->target) m_zoomRequest->target->Seek();
    else ExecuteZoom();
}

void TutorialCameraController::CancelZoom() {
    // Only a camera still on its way is stopped and unlocked; after arrival just the request is
    // dropped.
    if (m_flying && m_flying->IsMoving()) {
        m_flying->CancelAnimateToPosition();
        m_flying->LockCamera = false;
    }
    m_flying = nullptr;
    m_zoomRequest.reset();
}

void TutorialCameraController::ExecuteZoom() {
    const engine::Camera* camera = engine::Camera::Main();
    auto* controller = camera ? camera->Get<CameraController>() : nullptr;
    // What can't be brought nearer is near enough.
    if (!controller) {
        if (m_zoomRequest->onComplete) m_zoomRequest->onComplete();
        return;
    }
    if (ObjectRequest* target = m_zoomRequest->target.get()) {
        // Kept as a world position, so that a later zoom without a name can use it when this
        // object is gone.
        m_lastZoomWorldPosition = camera->ViewportToWorld(target->PositionProvider()->GetViewportPosition(*camera));
    }
    const engine::Vec2 sizes = controller->ZoomSoftBounds();
    // The y bound belongs to factor 0 and the x bound to 1. With bounds of 4 and 12, a factor of
    // 0.25 gives 12 - 8 * 0.25 = 10.
    const float size = engine::Lerp(sizes.y, sizes.x, std::clamp(m_zoomRequest->factor, 0.0f, 1.0f));
    m_flying = controller;
    controller->AnimateToPosition({m_lastZoomWorldPosition.x, m_lastZoomWorldPosition.y, 0}, size, -1,
                                  m_zoomRequest->onComplete, false,
                                  CameraController::CameraAnimationSpeedMethod::CONSTANT_TIME);
}

void TutorialCameraController::OnObjectBecomesAvailable(ObjectRequest& request) {
    if (m_zoomRequest && m_zoomRequest->target.get() == &request) ExecuteZoom();
}

void TutorialCameraController::OnObjectBecomesUnavailable(ObjectRequest& request) {
    // Without a flight the request stays, so the zoom can still start when the object returns.
    if (m_zoomRequest && m_zoomRequest->target.get() == &request && m_flying) CancelZoom();
}

}  // namespace Velmora::Tutorial
