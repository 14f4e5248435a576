/*
 * Plays an arrow in and out and places it on its canvas. m_dismissed starts as true and links the
 * two animations: Present acts only on a dismissed arrow, so it can be called every frame, and
 * Dismiss animates only a presented one. Placing is separate from this, and both ways of placing
 * end in SetDirectPosition, which also turns the arrow.
 */
#include "story/tutorials/guidance/tutorial_arrow.h"

namespace Velmora::Tutorial {

REGISTER_COMPONENT(TutorialArrow);

void TutorialArrow::Present() {
    if (!std::exchange(m_dismissed, false)) return;
    ResetTrigger("ArrowDismiss");
    TriggerAnimation("ArrowPresent");
}

void TutorialArrow::Dismiss(AnimationCallback onComplete) {
    if (m_dismissed) {
        // Nothing will be animated, so the callback has to run here or a caller waiting for it
        // would hang.
        if (onComplete) onComplete();
        return;
    }
    // Set as the dismissal starts, so a Present that comes during the animation brings the arrow
    // back.
    m_dismissed = true;
    ResetTrigger("ArrowPresent");
    TriggerAnimation("ArrowDismiss", std::move(onComplete));
}

void TutorialArrow::DismissAndDestroy() {
    // An arrow that was never presented counts as dismissed and is destroyed at once.
    Dismiss([this] { GetObject().Destroy(); });
}

void TutorialArrow::SetArrowDirection(TutorialArrowDirection direction) {
    // The picture points up.
    constexpr float k_degrees[] = {0, 180, 90, -90};
    // The enum value is the index, so the table must keep the order Up, Down, Left, Right.
    GetObject().SetRotation(k_degrees[static_cast<int>(direction)]);
}

void TutorialArrow::SetDirectPosition(engine::Vec2 position, TutorialArrowDirection direction) {
    GetObject().SetAnchoredPosition(position);
    SetArrowDirection(direction);
}

void TutorialArrow::SetPositionWithOffsetAndDirection(const engine::Rect& target, engine::Vec2 offset,
                                                      TutorialArrowDirection direction) {
    const engine::Vec2 size = GetObject().Size(), middle = target.Center(), min = target.Min(), max = target.Max();
    engine::Vec2 place;
    switch (direction) {
        // The arrow sits on the side it points away from. With a target from y 100 to 140 and an
        // arrow 40 high, Up gives 100 - 20 = 80 and Down gives 140 + 20 = 160.
        case TutorialArrowDirection::Up: place = {middle.x, min.y - size.y / 2}; break;
        case TutorialArrowDirection::Down: place = {middle.x, max.y + size.y / 2}; break;
        case TutorialArrowDirection::Left: place = {max.x + size.x / 2, middle.y}; break;
        case TutorialArrowDirection::Right: place = {min.x - size.x / 2, middle.y}; break;
    }
    SetDirectPosition(place + offset, direction);
}

}  // namespace Velmora::Tutorial
