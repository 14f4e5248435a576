#pragma once

#include "core/animation/animated_game_component.h"
#include "engine/animation/curve.h"
#include "story/tutorials/guidance/guidance_canvas.h"

namespace Velmora::Tutorial {

enum class TutorialPinchDirection { In, Out };
DESCRIBE_ENUM(TutorialPinchDirection, In, Out)

// The hand that shows a gesture where the player can make it: a tap, a double tap, a pinch, or a swipe over and over.
// A hand that is shown already leaves first.
class TutorialPointer : public AnimatedGameComponent {
public:
    void ShowExampleTap(DynamicScreenPositionProvider where) { Show("Tap", where); }
    void ShowExampleDoubleTap(DynamicScreenPositionProvider where) { Show("DoubleTap", where); }
    void ShowExamplePinch(DynamicScreenPositionProvider where, TutorialPinchDirection direction) {
        Show(direction == TutorialPinchDirection::In ? "PinchIn" : "PinchOut", where);
    }
    void ShowExampleDrag(DynamicScreenPositionProvider from, DynamicScreenPositionProvider to);
    void Dismiss(AnimationCallback onComplete = {});
    bool IsPointerReset() const { return !m_isShown; }

protected:
    void LateUpdate() override;

private:
    void Show(const char* gesture, DynamicScreenPositionProvider where);
    engine::Routine DragLoop(DynamicScreenPositionProvider to);
    void SetPosition(engine::Vec2 screenPosition);

    engine::Curve m_dragAnimationCurve = engine::Curve::Easing(engine::Ease::EaseInOutCubic);
    DynamicScreenPositionProvider m_positionProvider;
    engine::Vec2 m_dragged;  // from there, in pixels
    bool m_isShown = false;
    DESCRIBE(TutorialPointer, (AnimatedGameComponent), m_dragAnimationCurve)
};

}  // namespace Velmora::Tutorial
