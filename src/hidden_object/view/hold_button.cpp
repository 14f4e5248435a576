/*
 * Runs the wired calls when a hold completes, provided the button is working at that moment and
 * the hold began, converted to world coordinates, inside its object's bounds.
 */
#include "hidden_object/view/hold_button.h"

#include "engine/scene/camera.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(HoldButton);

void HoldButton::OnCreated() {
    m_holdGesture.OnHoldCompletedEvent.Add(this, [this](HoldGesture& hold) { OnHeld(hold.BeginPosition()); });
    m_gestureService->AddGesture(m_holdGesture);
}

void HoldButton::OnHeld(engine::Vec2 screenPoint) {
    const engine::Camera* camera = engine::Camera::Main();
    if (IsWorking() && camera && GetObject().WorldBounds().Contains(camera->ScreenToWorld(screenPoint)))
        m_onHoldEvent.Run(GetObject());
}

}  // namespace Velmora::HiddenObject
