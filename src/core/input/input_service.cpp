/*
 * Polls the engine once a frame and turns what it finds into events for touches, keys, the back
 * key and changes of the screen size. Update looks at the size first, then at keys, then at
 * touches and the wheel, and stops early when the service is switched off or another lies on top.
 * m_activeTouches holds the fingers whose press was announced, and later phases of other fingers
 * are dropped.
 */
#include "core/input/input_service.h"

#include <algorithm>

#include "core/input/keyboard_claim.h"
#include "engine/input/input.h"
#include "engine/input/touch_router.h"
#include "engine/scene/screen.h"

namespace Velmora {

InputService::InputService(UpdateController& updateController)
    : m_updateController(&updateController), m_resolution(engine::Screen::Size()) {
    // Shared by all services, so creating one turns the blocking back on for those below too.
    UIBlocksInput = true;
    s_services.push_back(this);
    updateController.RegisterCallback({this, &InputService::Update});
}

void InputService::Dispose() {
    if (m_updateController) m_updateController->RemoveCallback({this, &InputService::Update});
    m_updateController = nullptr;
    std::erase(s_services, this);
}

void InputService::SetActive(bool isActive) {
    m_active = isActive;
    engine::TouchRouter::SetEnabled(isActive);
}

void InputService::Update() {
    HandleOrientationOrResolutionChange();
    if (!m_active) return LoseTouches();

    for (const std::string& key : engine::Input::PressedKeys()) {
        // Asked again for each key, since a listener may take the claim in the middle of the loop,
        // and the remaining keys are then dropped.
        if (KeyboardClaim::IsHeld()) break;
        // Only the back event depends on being on top. Services below still raise
        // OnKeyPressedEvent, and Escape on top raises both.
        if (key == "Escape" && IsOnTop()) OnBackButtonPressedEvent.Raise();
        OnKeyPressedEvent.Raise(key);
    }
    if (!IsOnTop()) return LoseTouches();
    ReadTouches();
    const engine::Vec2 pointer = engine::Input::PointerPosition();
    const bool isOnInterface = UIBlocksInput && engine::TouchRouter::IsInterfaceAt(pointer);
    if (engine::Input::Wheel() != 0 && !isOnInterface) SpoofPinchZoom(engine::Input::Wheel(), pointer);
}

void InputService::HandleOrientationOrResolutionChange() {
    if (engine::Screen::Size() == m_resolution) return;
    m_resolution = engine::Screen::Size();
    // Cleared without OnTouchesLostEvent, since GestureService cancels its gestures on the event
    // below as well.
    m_activeTouches.clear();
    OnOrientationOrResolutionChangedEvent.Raise();
}

void InputService::ReadTouches() {
    const DateTime now = DateTime::UtcNow();
    bool isAnyLost = false;
    for (const engine::Touch& touch : engine::Input::Touches()) {
        const bool isKnown = m_activeTouches.contains(touch.finger);
        if (touch.phase == engine::TouchPhase::Began) {
            if (UIBlocksInput && engine::TouchRouter::IsOnInterface(touch.finger)) continue;
            m_activeTouches.insert(touch.finger);
            OnTouchBeganEvent.Raise(touch.finger, now, touch.position);
        } else if (!isKnown) {
            continue;
        } else if (touch.phase == engine::TouchPhase::Moved) {
            OnTouchMovedEvent.Raise(touch.finger, now, touch.position);
        } else if (touch.phase == engine::TouchPhase::Stationary) {
            OnTouchStationaryEvent.Raise(touch.finger, now, touch.position);
        } else if (touch.phase == engine::TouchPhase::Ended) {
            m_activeTouches.erase(touch.finger);
            OnTouchEndedEvent.Raise(touch.finger, now, touch.position);
        } else {
            // The finger stays in the set, so LoseTouches finds something to lose and raises its
            // event once the other fingers have been read.
            isAnyLost = true;
        }
    }
    // Whoever follows several fingers can't go on without one of them.
    if (isAnyLost) LoseTouches();
}

void InputService::LoseTouches() {
    if (m_activeTouches.empty()) return;
    m_activeTouches.clear();
    OnTouchesLostEvent.Raise();
}

void InputService::SpoofPinchZoom(float delta, engine::Vec2 mousePosition) {
    constexpr float k_halfDistance = 300;
    constexpr float k_spreadPerNotch = 0.15f;
    // Beyond this the fingers would meet.
    constexpr float k_mostSpread = 0.4f;
    // One notch gives 0.15, and the half distance goes 300, 345, 390. Three notches back give
    // -0.45, held at -0.4, which makes it 300, 180, 60; at -0.5 it would reach 0.
    const float spread = std::clamp(delta * k_spreadPerNotch, -k_mostSpread, k_mostSpread);

    const DateTime now = DateTime::UtcNow();
    const auto raise = [&](const TouchEvent& event, float halfDistance) {
        event.Raise(0, now, mousePosition - engine::Vec2{halfDistance, 0});
        event.Raise(1, now, mousePosition + engine::Vec2{halfDistance, 0});
    };
    raise(OnTouchBeganEvent, k_halfDistance);
    raise(OnTouchMovedEvent, k_halfDistance * (1 + spread));
    // PinchGesture can use up the first pair of moves to start, with the scale at 1, so a second
    // pair is needed to change it.
    raise(OnTouchMovedEvent, k_halfDistance * (1 + 2 * spread));
    raise(OnTouchEndedEvent, k_halfDistance * (1 + 2 * spread));
}

}  // namespace Velmora
