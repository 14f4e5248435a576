/*
 * Turns the touches of each frame into calls to the controls under them. Update hands a touch to
 * Press, Move or Release by its phase, so Input must have its events before that. Between frames a
 * Contact for each finger remembers what it pressed, what it drags and where it started. A contact
 * outlives the lift, until the same finger comes down again or Reset is called, so IsOnInterface
 * can still answer for a finger that has just left.
 */
#include "engine/input/touch_router.h"

#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/drawable.h"
#include "engine/scene/object.h"
#include "engine/scene/painter.h"
#include "engine/scene/screen.h"

namespace engine {

namespace {

// A finger further from where it went down than this part of the screen's height is dragging.
constexpr float k_dragDistance = 0.015f;

struct Contact {
    Ref<Object> target;  // holds the pressed control; none when the touch fell on a plain picture
    Ref<Object> dragged;
    Ref<Camera> camera;  // that shows what was touched
    Vec2 start;
    bool isOnInterface = false;
    // True from the start, as the finger goes down on the control; the first OnTouchInside thus
    // tells that it left.
    bool isInside = true;
    bool isPressed = false;

    // Each camera may look at another part of the world.
    Vec2 ToWorld(Vec2 screenPoint) const {
        const Camera* seenBy = camera ? camera.Get() : Camera::Main();
        return seenBy ? seenBy->ScreenToWorld(screenPoint) : screenPoint;
    }
};

std::map<int, Contact> s_contacts;
Ref<Object> s_selected;
bool s_isEnabled = true;

ITouchTarget* TargetOf(const Ref<Object>& object) { return object ? object->Get<ITouchTarget>() : nullptr; }

// Climbs from the picture that was hit to the nearest control that may react. One that isn't
// interactable is passed over, so something around it can take the touch; for drags, a button that
// takes none is passed over in favour of the list around it.
Object* FindTarget(Object* from, bool forDrags) {
    for (Object* above = from; above; above = above->Parent()) {
        const ITouchTarget* target = above->Get<ITouchTarget>();
        if (target && (!forDrags || target->TakesDrags()) && CanvasGroup::IsInteractable(*above)) return above;
    }
    return nullptr;
}

Object* FrontAt(Vec2 screenPoint) {
    const auto hits = Painter::HitsAt(screenPoint);
    return hits.empty() ? nullptr : &hits.front().drawable->GetObject();
}

void Release(Contact& contact, Vec2 point, bool clicks) {
    // The flag is cleared before the call, so OnTouchUp is heard once for each press, even if the
    // handler disables the router and thereby comes back here.
    if (ITouchTarget* target = TargetOf(contact.target); target && std::exchange(contact.isPressed, false)) {
        target->OnTouchUp(point);
        // Looks at the target again, because OnTouchUp may have changed what is there or whether
        // it is interactable.
        if (clicks && contact.isInside && contact.target && CanvasGroup::IsInteractable(*contact.target))
            target->OnClick(point);
    }
    if (ITouchTarget* dragged = TargetOf(contact.dragged)) dragged->OnDragEnded(point);
    contact.dragged = nullptr;
}

void Press(const Touch& touch) {
    Contact& contact = s_contacts[touch.finger] = Contact{};
    contact.start = touch.position;
    const auto hits = Painter::HitsAt(touch.position);
    contact.isOnInterface = !hits.empty();
    if (contact.isOnInterface) {
        contact.camera = hits.front().camera;
        contact.target = FindTarget(&hits.front().drawable->GetObject(), false);
    }
    // A touch beside all controls has no target, and so clears the selection.
    if (s_selected && s_selected != contact.target) TouchRouter::Select(contact.target);
    if (ITouchTarget* target = TargetOf(contact.target)) {
        contact.isPressed = true;
        // Selected first, so that OnTouchDown can already change the selection again.
        TouchRouter::Select(contact.target);
        target->OnTouchDown(contact.ToWorld(touch.position));
    }
}

void Move(Contact& contact, const Touch& touch) {
    // A touch that began on the world stays there, even when it slides over a control.
    if (!contact.isOnInterface) return;
    const Vec2 point = contact.ToWorld(touch.position);
    if (ITouchTarget* dragged = TargetOf(contact.dragged)) {
        // Both points go through the same camera at the same moment, so the step is in world units
        // and a camera that moved since the last frame adds nothing to it.
        dragged->OnDragged(point, point - contact.ToWorld(touch.position - touch.delta));
        return;
    }
    // On a screen 1000 pixels high a drag starts beyond about 15 pixels from the starting point.
    if ((touch.position - contact.start).Length() > k_dragDistance * Screen::Size().y) {
        Object* from = contact.target ? contact.target.Get() : FrontAt(contact.start);
        if (Object* draggable = FindTarget(from, true)) {
            // A button inside a list lets go when the list is dragged.
            if (draggable != contact.target) Release(contact, point, false);
            contact.dragged = draggable;
            draggable->Get<ITouchTarget>()->OnDragBegan(contact.ToWorld(contact.start));
            // Looked up again, as OnDragBegan may have ended the drag by disabling the router. The
            // first step covers the whole way from the start, so the distance that was waited for
            // isn't lost.
            if (ITouchTarget* dragged = TargetOf(contact.dragged))
                dragged->OnDragged(point, point - contact.ToWorld(contact.start));
            return;
        }
    }
    if (ITouchTarget* target = TargetOf(contact.target); target && contact.isPressed) {
        const Object* front = FrontAt(touch.position);
        // A label on a button lies in front of it, but still counts as the button.
        const bool isInside = front && (front == contact.target.Get() || front->IsBelow(*contact.target));
        if (std::exchange(contact.isInside, isInside) != isInside) target->OnTouchInside(isInside);
    }
}

}  // namespace

void TouchRouter::SetEnabled(bool isEnabled) {
    if (s_isEnabled == isEnabled) return;
    s_isEnabled = isEnabled;
    if (isEnabled) return;
    // Presses and drags end without a click. The contacts stay, so IsOnInterface keeps its
    // answers.
    for (auto& [finger, contact] : s_contacts) Release(contact, contact.ToWorld(contact.start), false);
}

bool TouchRouter::IsEnabled() { return s_isEnabled; }

bool TouchRouter::IsOnInterface(int finger) {
    const auto found = s_contacts.find(finger);
    return found != s_contacts.end() && found->second.isOnInterface;
}

bool TouchRouter::IsInterfaceAt(Vec2 screenPoint) { return FrontAt(screenPoint) != nullptr; }

Object* TouchRouter::Selected() { return s_selected; }

void TouchRouter::Select(Object* object) { s_selected = object; }

void TouchRouter::Update() {
    // Walks over a copy, as handlers may change Input's list meanwhile.
    for (const Touch& touch : std::vector<Touch>(Input::Touches())) {
        if (touch.phase == TouchPhase::Began) {
            if (s_isEnabled) Press(touch);
            else
                s_contacts[touch.finger] =
                    Contact{.start = touch.position, .isOnInterface = FrontAt(touch.position) != nullptr};
            continue;
        }
        const auto found = s_contacts.find(touch.finger);
        if (found == s_contacts.end() || !s_isEnabled) continue;
        Contact& contact = found->second;
        if (touch.phase == TouchPhase::Moved) Move(contact, touch);
        else if (touch.phase == TouchPhase::Ended) Release(contact, contact.ToWorld(touch.position), true);
        else if (touch.phase == TouchPhase::Cancelled) Release(contact, contact.ToWorld(touch.position), false);
    }
    // The wheel needs no contact: it goes to whatever takes drags under the pointer.
    if (Input::Wheel() != 0 && s_isEnabled) {
        if (Object* under = FindTarget(FrontAt(Input::PointerPosition()), true))
            under->Get<ITouchTarget>()->OnWheel(Input::Wheel());
    }
}

// Forgets the touches without telling their controls.
void TouchRouter::Reset() {
    s_contacts.clear();
    s_selected = nullptr;
    s_isEnabled = true;
}

}  // namespace engine
