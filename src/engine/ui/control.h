#pragma once

#include <string>

#include "engine/base/event.h"
#include "engine/input/touch_router.h"
#include "engine/scene/component.h"

namespace engine {

// Base of everything that answers to a finger: it gives way when pressed, sounds, and looks grey when it is switched
// off. The picture on its own object takes the touches.
class Control : public Component, public ITouchTarget {
public:
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool isInteractable);
    bool IsPressed() const { return m_isPressed; }

    // The finger went down on the control.
    Event<>& PressEvent() { return m_pressEvent; }

    void OnTouchDown(Vec2 point) override;
    void OnTouchUp(Vec2 point) override;
    void OnTouchInside(bool isInside) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    // Whether the control answers at all just now.
    bool IsAnswering() const;
    void PlaySound() const;

private:
    void Give(bool isPressed);
    Routine FollowPress();
    void Rest();
    void ShowInteractable();

    bool m_interactable = true;
    std::string m_sound;           // when it is used
    float m_pressedScale = 0.94f;  // 1: it stays as it is

    bool m_isPressed = false;
    bool m_isGiving = false;
    bool m_isMoving = false;
    Vec2 m_restScale{1, 1};
    Event<> m_pressEvent;
    DESCRIBE(Control, (Component), m_interactable, m_sound, m_pressedScale, SetInteractable)
};

}  // namespace engine
