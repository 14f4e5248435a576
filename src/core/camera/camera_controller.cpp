/*
 * Keeps the camera's place and size within their limits and moves them in three ways: by direct
 * calls, by leftover velocity and by flights. Each change of place ends in MoveTo and each change
 * of size in SetOrthographicSize, where the hard limits are applied. Update glides, zooms, then
 * works out the pull towards the soft border, which Glide applies in the next frame. A flight sets
 * LockCamera, so Update and the player's calls stand still while Fly places the camera through
 * SetRawPosition, which doesn't heed the lock.
 */
#include "core/camera/camera_controller.h"

#include <cmath>

#include "engine/base/frame_time.h"
#include "engine/scene/screen.h"

namespace Velmora {

REGISTER_COMPONENT(CameraController);

namespace {

// Below the minimum counts first: a border narrower than the view holds the camera at its lower edge.
float Within(float value, float min, float max) { return value < min ? min : value > max ? max : value; }

engine::Vec2 Within(engine::Vec2 point, const engine::Rect& rect) {
    return {Within(point.x, rect.x, rect.Max().x), Within(point.y, rect.y, rect.Max().y)};
}

// Of the way back into the soft border, in a sixtieth of a second.
constexpr float k_mostOfTheWayAtOnce = 0.25f;

}  // namespace

void CameraController::Init() {
    if (m_isInitialised) return;
    m_camera = Get<engine::Camera>();
    m_previousOrthographicSize = GetCameraOrthographicSize();
    SetOrthographicSize(GetCameraOrthographicSize());
    if (m_constrainToHardBoundsOnInit) MoveTo(Position().XY());
    RefreshStreaming();
    // Starts both from where the camera stands now, so that placing it doesn't count as movement.
    m_lastPosition = m_lastTruePosition = Position().XY();
    engine::Screen::ResizedEvent().Add(this, [this] { SetRawPosition(Position(), GetCameraOrthographicSize()); });
    m_isInitialised = true;
}

engine::Rect CameraController::Bounds() const {
    const float halfHeight = GetCameraOrthographicSize(), halfWidth = halfHeight * engine::Screen::Aspect();
    const engine::Vec2 centre = Position().XY(), half{halfWidth, halfHeight};
    return engine::Rect::FromCorners(centre - half, centre + half);
}

engine::Rect CameraController::Padded(const engine::Rect& bounds) const {
    // At size 270 on a 16:9 screen the view reaches 480 by 270 from its centre, so bounds of 1920
    // by 1080 around 0 leave the centre -480 to 480 across and -270 to 270 up.
    const engine::Vec2 half = Bounds().Size() / 2;
    return engine::Rect::FromCorners(bounds.Min() + half, bounds.Max() - half);
}

engine::Vec2 CameraController::GetScreenRatios() const { return Bounds().Size() / engine::Screen::Size(); }

void CameraController::SetMovementBounds(const engine::Rect& soft, const engine::Rect& hard) {
    m_softScreenBounds = soft;
    m_hardScreenBounds = hard;
}

void CameraController::SetZoomBounds(engine::Vec2 soft, engine::Vec2 hard) {
    m_zoomSoftBounds = soft;
    m_zoomHardBounds = hard;
}

void CameraController::ConstrainBoundsToCamera() { SetMovementBounds(Bounds(), Bounds()); }

float CameraController::PredictOrthographicSize() {
    // After a step from 300 to 310 this gives 320 once, the last step carried on, and then 310.
    return m_previousOrthographicSize + std::exchange(m_pendingSizeChange, 0.0f);
}

void CameraController::ResetVelocityValues() {
    m_positionVelocity = {};
    m_zoomVelocity = 0;
}

void CameraController::SetOrthographicSize(float size) {
    if (!m_camera) return;
    size = Within(size, m_zoomHardBounds.x, m_zoomHardBounds.y);
    m_camera->SetHalfHeight(size);
    m_orthographicHeight = 2 * size;
    m_orthographicWidth = 2 * size * m_camera->Aspect();
    // Has to come before the next line, which overwrites the size it is compared with.
    m_pendingSizeChange = size - m_previousOrthographicSize;
    m_previousOrthographicSize = size;
}

void CameraController::MoveTo(engine::Vec2 position) {
    // The limits depend on the size in view, so a new size has to be set before the camera is
    // moved.
    GetObject().SetWorldPosition({Within(position, Padded(m_hardScreenBounds)), Position().z});
}

void CameraController::RefreshStreaming() {
    const engine::Vec2 size{1.5f * m_orthographicWidth, 1.5f * m_orthographicHeight};
    m_rectForStreaming = {Position().x - size.x / 2, Position().y - size.y / 2, size.x, size.y};
}

void CameraController::Translate(const engine::Vec3& way) {
    if (LockCamera) return;
    MoveTo(Position().XY() + way.XY());
    RefreshStreaming();
}

void CameraController::TranslateFromScreenDisplacement(engine::Vec2 pixels) { Translate(pixels * GetScreenRatios()); }

void CameraController::ZoomTowardsPoint(float size, engine::Vec2 screenPoint, bool setVelocity) {
    if (LockCamera || !m_camera) return;
    // Taken before the size changes; afterwards the same point of the world lies elsewhere on the
    // screen.
    const engine::Vec2 worldPoint = m_camera->ScreenToWorld(screenPoint);
    if (setVelocity) m_zoomVelocity = size - GetCameraOrthographicSize();
    SetOrthographicSize(size);
    m_lastZoomPoint = screenPoint;
    if (size <= m_zoomHardBounds.x || size >= m_zoomHardBounds.y) {
        // A wider view may reach over the border now.
        Translate({});
        return;
    }
    // What lay under pixel 100 may now lie at 120; moving the camera by those 20 pixels' worth of
    // world brings it back to where it was.
    TranslateFromScreenDisplacement(m_camera->WorldToScreen(worldPoint) - screenPoint);
}

void CameraController::SetRawPosition(const engine::Vec3& position, float size) {
    SetOrthographicSize(size);
    MoveTo(position.XY());
    RefreshStreaming();
}

void CameraController::Update() {
    if (LockCamera) return;
    Glide();
    GlideZoom();
    if (ApplyVelocity) {
        CorrectPosition();
        const float size = GetCameraOrthographicSize();
        if (size <= m_zoomSoftBounds.x || size >= m_zoomSoftBounds.y) m_zoomVelocity = 0;
    }
    m_movementVelocity = Position().XY() - m_lastTruePosition;
    m_lastTruePosition = Position().XY();
}

// Velocities count for a sixtieth of a second, however often this display draws.
float CameraController::Ticks() { return std::min(60 * engine::Time::Delta(), 4.0f); }

// While a finger leads, its pace is kept for the moment it lets go.
void CameraController::Glide() {
    const float ticks = Ticks();
    if (ApplyVelocity) {
        Translate({(m_positionVelocity + m_correctionVelocity) * ticks});
        // At 30 frames a second ticks is 2 and a rate of 0.9 leaves 0.81, the same as two frames
        // at 60.
        const float left = std::pow(m_velocityReductionRate, ticks);
        m_positionVelocity *= left;
        m_correctionVelocity *= left;
        m_fingerVelocity = {};
    } else if (ticks > 0) {
        // Smoothed, since fingers tremble, and often stand still in the frame in which they lift.
        m_fingerVelocity = engine::Lerp(m_fingerVelocity, (Position().XY() - m_lastPosition) / ticks, 0.6f);
        // Starting from rest, a steady pace of 10 gives 6 in the first frame and 8.4 in the
        // second.
        m_positionVelocity = m_fingerVelocity;
    }
    m_lastPosition = Position().XY();
}

void CameraController::GlideZoom() {
    if (!ApplyVelocity) return;
    // Only the step is limited, not the stored velocity: 50 moves by 20 at first and goes on at 20
    // until it has decayed below that.
    const float velocity = Within(m_zoomVelocity, m_zoomVelocityConstraints.x, m_zoomVelocityConstraints.y);
    if (velocity == 0) return;
    ZoomTowardsPoint(GetCameraOrthographicSize() + velocity * Ticks(), m_lastZoomPoint);
    m_zoomVelocity *= std::pow(m_zoomVelocityReductionRate, Ticks());
}

void CameraController::CorrectPosition() {
    const engine::Rect hard = Padded(m_hardScreenBounds), soft = Padded(m_softScreenBounds);
    const engine::Vec2 position = Within(Position().XY(), hard);
    const engine::Vec2 way = Within(position, soft) - position;
    // Back inside the pull ends: what is left of it would carry the camera through half the world.
    m_correctionVelocity = {};
    if (way == engine::Vec2{}) return;
    const float pull = std::max(way.Length(), m_positionCorrectionMinimumVelocity);
    const float room = ((hard.Size() - soft.Size()) / 2).Length();
    const float part = engine::Eased(m_positionCorrectionEasingFunction, room > 0 ? pull / room : 0);
    // With 100 units between the borders and the camera 20 outside, the default easing gives 0.36,
    // which is cut to 0.25: 5 units for a tick. At 5 outside it gives about 0.1, or half a unit.
    m_correctionVelocity = way * std::min(part, k_mostOfTheWayAtOnce);
    // Only the axis that is pulled loses its glide; the camera may still slide along the border.
    if (m_correctionVelocity.x != 0) m_positionVelocity.x = 0;
    if (m_correctionVelocity.y != 0) m_positionVelocity.y = 0;
}

void CameraController::AnimateToPosition(const engine::Vec3& target, float targetSize, float time, Callback onComplete,
                                         bool applyVelocity, CameraAnimationSpeedMethod speedMethod) {
    // A flight that takes the place of another hands back the freedom that the player had before both.
    if (!m_flight.IsRunning()) m_lockBeforeFlight = LockCamera;
    m_flight.Stop();
    ApplyVelocity = false;
    LockCamera = true;
    if (time < 0) {
        const float distance = (target.XY() - Position().XY()).Length();
        // By distance, 500 units take half a second with the default of 0.001; a way of 0 gives no
        // time, and Fly arrives at once.
        time = speedMethod == CameraAnimationSpeedMethod::CONSTANT_TIME ? m_constantTime : m_timePerUnitMove * distance;
    }
    const engine::RoutineHandle flight =
        StartRoutine(Fly(target.XY(), targetSize, time, applyVelocity, std::move(onComplete)));
    // The callback may have begun the next one already.
    if (flight.IsRunning()) m_flight = flight;
}

void CameraController::AnimateToPositionObservingSoftLimits(const engine::Vec3& target, float targetSize, float time,
                                                            Callback onComplete, bool applyVelocity,
                                                            CameraAnimationSpeedMethod speedMethod) {
    AnimateToPosition({Within(target.XY(), m_softScreenBounds), target.z},
                      Within(targetSize, m_zoomSoftBounds.x, m_zoomSoftBounds.y), time, std::move(onComplete),
                      applyVelocity, speedMethod);
}

void CameraController::CancelAnimateToPosition() { m_flight.Stop(); }

engine::Routine CameraController::Fly(engine::Vec2 target, float targetSize, float duration, bool applyVelocity,
                                      Callback onComplete) {
    const engine::Vec2 start = Position().XY();
    const float startSize = GetCameraOrthographicSize();
    for (float timer = 0; timer < duration;) {
        timer += engine::Time::Delta();
        // Kept to 1 at most, so an easing that overshoots can't carry the camera past the target.
        const float part =
            engine::Clamp01(engine::Eased(m_cameraAnimationEasingMode, std::min(timer / duration, 1.0f)));
        SetRawPosition({engine::Lerp(start, target, part)}, engine::Lerp(startSize, targetSize, part));
        if (timer < duration) co_await engine::NextFrame();
    }
    SetRawPosition({target}, targetSize);
    m_flight = {};
    // Given back before the callback, because a flight begun there saves LockCamera anew and would
    // otherwise hand back a locked camera.
    LockCamera = m_lockBeforeFlight;
    ApplyVelocity = applyVelocity;
    // Glide measures the finger's pace from here; without this the whole flight would count as a
    // flick.
    if (!applyVelocity) m_lastPosition = Position().XY();
    if (onComplete) onComplete();
}

}  // namespace Velmora
