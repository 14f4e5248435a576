#pragma once

#include "core/animation/animated_game_component.h"
#include "engine/base/math.h"

namespace Velmora::Tutorial {

// The way it points.
enum class TutorialArrowDirection { Up, Down, Left, Right };
DESCRIBE_ENUM(TutorialArrowDirection, Up, Down, Left, Right)

// An arrow that hops beside something the player should see.
class TutorialArrow : public AnimatedGameComponent {
public:
    void Present();
    // The callback comes when it is out of sight; at once when it is already.
    void Dismiss(AnimationCallback onComplete = {});
    void DismissAndDestroy();

    // Beside a rectangle of the canvas. The offset moves it from there.
    void SetPositionWithOffsetAndDirection(const engine::Rect& target, engine::Vec2 offset,
                                           TutorialArrowDirection direction);
    void SetDirectPosition(engine::Vec2 position, TutorialArrowDirection direction);

private:
    void SetArrowDirection(TutorialArrowDirection direction);

    bool m_dismissed = true;
    DESCRIBE(TutorialArrow, (AnimatedGameComponent))
};

}  // namespace Velmora::Tutorial
