#pragma once

#include "engine/base/event.h"
#include "engine/input/touch_router.h"
#include "engine/scene/component.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// Moves a large content behind its own rectangle: by finger, with a swing that runs out, and by wheel.
class ScrollView : public Component, public ITouchTarget {
public:
    // Bounce gives way beyond the ends and comes back; Free lets the content go anywhere.
    enum class Movement { Bounce, Stop, Free };
    DESCRIBE_NESTED_ENUM(Movement, Bounce, Stop, Free)

    Object* Content() const { return m_content; }
    void SetContent(Object* content) { m_content = content; }

    // Which part of the content shows: 0, 0 is its lower left end, 1, 1 its upper right one.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    // In units a second.
    Vec2 Velocity() const { return m_velocity; }
    void StopMovement();
    // The player can't move it any more; code still can.
    void SetScrollable(bool isScrollable);
    void SetMovement(Movement movement) { m_movement = movement; }
    bool IsDragged() const { return m_isDragged; }

    // The content moved, whoever moved it.
    Event<Vec2 /* normalised position */>& ChangeEvent() { return m_changeEvent; }

    bool TakesDrags() const override { return m_scrollable && IsWorking(); }
    void OnTouchDown(Vec2 point) override;
    void OnDragBegan(Vec2 point) override;
    void OnDragged(Vec2 point, Vec2 delta) override;
    void OnDragEnded(Vec2 point) override;
    void OnWheel(float notches) override;

protected:
    void OnCreated() override;
    void OnDisabled() override;
    void LateUpdate() override;

private:
    Rect ContentRect() const;
    void Move(Vec2 way);
    void Swing(float seconds);
    void RollWheel(float seconds);
    void TellChange();
    void ShowBar();

    Ref<Object> m_content;
    Ref<Object> m_bar;  // shows beside the content which part of it is seen, and hides when all is
    bool m_horizontal = false, m_vertical = true;
    Movement m_movement = Movement::Bounce;
    bool m_scrollable = true;
    bool m_hasInertia = true;
    WiredCalls m_onChange;

    bool m_isDragged = false;
    Vec2 m_velocity;
    Vec2 m_draggedWay;  // in this frame
    Vec2 m_wheelWay;    // still to go
    Rect m_toldContent;
    Vec2 m_toldSize;
    Event<Vec2> m_changeEvent;
    DESCRIBE(ScrollView, (Component), m_content, m_bar, m_horizontal, m_vertical, m_movement, m_scrollable,
             m_hasInertia, m_onChange, StopMovement, SetScrollable)
};

}  // namespace engine
