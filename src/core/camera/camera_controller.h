#pragma once

#include <functional>

#include "engine/animation/easing.h"
#include "engine/base/event.h"
#include "engine/scene/camera.h"

namespace Velmora {

// Moves a scene's camera: it follows the player's fingers and glides on after a flick, is drawn back gently over its
// soft border and stopped at the hard one, and flies where the game wants to show something. Stands beside the Camera.
// Velocities count in world units for a sixtieth of a second, as the fingers left them.
class CameraController : public engine::Component {
public:
    using Callback = std::function<void()>;
    // How long a flight takes when nobody says: always the same, or longer for a longer way.
    enum class CameraAnimationSpeedMethod { CONSTANT_TIME, BY_DISTANCE };

    // Glides and the way back into the soft border run only while this is set.
    bool ApplyVelocity = true;
    // Fingers move nothing now.
    bool LockCamera = false;
    engine::Event<> OnDestroyEvent;

    // What is seen, in the world.
    engine::Rect Bounds() const;
    // Half as much again, for what should be loaded before it is seen.
    const engine::Rect& RectForStreaming() const { return m_rectForStreaming; }
    engine::Vec3 Position() const { return GetObject().WorldPosition(); }
    // Half of the height that is seen; 0 without a camera.
    float GetCameraOrthographicSize() const { return m_camera ? m_camera->HalfHeight() : 0; }
    float GetOrthographicWidth() const { return m_orthographicWidth; }
    float GetOrthographicHeight() const { return m_orthographicHeight; }
    // From the smallest to the largest size in which a zoom glides on.
    engine::Vec2 ZoomSoftBounds() const { return m_zoomSoftBounds; }
    engine::Vec2 GetZoomBounds() const { return m_zoomSoftBounds; }
    engine::Vec2 GetMovementVelocity() const { return m_movementVelocity; }
    // The size it is growing or shrinking to; asking forgets the change.
    float PredictOrthographicSize();
    bool IsInitialised() const { return m_isInitialised; }
    bool IsMoving() const { return m_flight.IsRunning(); }

    void Translate(const engine::Vec3& way);
    void TranslateFromScreenDisplacement(engine::Vec2 pixels);
    // Keeps the world's point under the screen's.
    void ZoomTowardsPoint(float size, engine::Vec2 screenPoint, bool setVelocity = false);
    // World units for a pixel, across and up.
    engine::Vec2 GetScreenRatios() const;
    void ResetVelocityValues();

    void SetMovementBounds(const engine::Rect& soft, const engine::Rect& hard);
    void SetZoomBounds(engine::Vec2 soft, engine::Vec2 hard);
    // Keeps the camera within what it sees now.
    void ConstrainBoundsToCamera();

    void SetRawPosition(const engine::Vec3& position, float size);
    // Flies there; the target's depth doesn't count. With no time to fly it is there when the call returns.
    // A new flight takes the place of one that runs, whose callback never comes.
    void AnimateToPosition(const engine::Vec3& target, float targetSize, float time = -1, Callback onComplete = {},
                           bool applyVelocity = true,
                           CameraAnimationSpeedMethod speedMethod = CameraAnimationSpeedMethod::BY_DISTANCE);
    // The same, but no further than the player may go.
    void AnimateToPositionObservingSoftLimits(
        const engine::Vec3& target, float targetSize, float time = -1, Callback onComplete = {},
        bool applyVelocity = true, CameraAnimationSpeedMethod speedMethod = CameraAnimationSpeedMethod::BY_DISTANCE);
    // Stops a flight where it is. The camera stays locked: whoever stops it goes on with it.
    void CancelAnimateToPosition();

protected:
    void OnCreated() override { Init(); }
    void Update() override;
    void OnDestroyed() override { OnDestroyEvent.Raise(); }

private:
    void Init();
    void SetOrthographicSize(float size);
    static float Ticks();
    void Glide();
    void GlideZoom();
    void CorrectPosition();
    void MoveTo(engine::Vec2 position);
    void RefreshStreaming();
    // The places of the camera for which all it sees lies within the bounds.
    engine::Rect Padded(const engine::Rect& bounds) const;
    engine::Routine Fly(engine::Vec2 target, float targetSize, float duration, bool applyVelocity, Callback onComplete);

    engine::Rect m_softScreenBounds{-960, -540, 1920, 1080};
    engine::Rect m_hardScreenBounds{-960, -540, 1920, 1080};
    float m_velocityReductionRate = 0.9f;  // what is left of a glide in the next frame
    engine::Ease m_positionCorrectionEasingFunction = engine::Ease::EaseOutQuad;
    float m_positionCorrectionMinimumVelocity = 1;
    bool m_constrainToHardBoundsOnInit = false;
    engine::Vec2 m_zoomSoftBounds{216, 540};  // smallest and largest size
    engine::Vec2 m_zoomHardBounds{216, 540};
    float m_zoomVelocityReductionRate = 0.85f;
    engine::Vec2 m_zoomVelocityConstraints{-20, 20};
    engine::Ease m_cameraAnimationEasingMode = engine::Ease::EaseInOutCubic;
    float m_timePerUnitMove = 0.001f;  // seconds
    float m_constantTime = 0.5f;       // seconds

    engine::Ref<engine::Camera> m_camera;
    engine::Rect m_rectForStreaming;
    engine::Vec2 m_lastPosition, m_lastTruePosition;
    engine::Vec2 m_positionVelocity, m_correctionVelocity, m_movementVelocity, m_fingerVelocity;
    float m_zoomVelocity = 0;
    engine::Vec2 m_lastZoomPoint;
    float m_previousOrthographicSize = 0, m_pendingSizeChange = 0;
    float m_orthographicHeight = 0, m_orthographicWidth = 0;
    engine::RoutineHandle m_flight;
    bool m_lockBeforeFlight = false;
    bool m_isInitialised = false;

    DESCRIBE(CameraController, (engine::Component), m_softScreenBounds, m_hardScreenBounds, m_velocityReductionRate,
             m_positionCorrectionEasingFunction, m_positionCorrectionMinimumVelocity, m_constrainToHardBoundsOnInit,
             m_zoomSoftBounds, m_zoomHardBounds, m_zoomVelocityReductionRate, m_zoomVelocityConstraints,
             m_cameraAnimationEasingMode, m_timePerUnitMove, m_constantTime)
};

}  // namespace Velmora
