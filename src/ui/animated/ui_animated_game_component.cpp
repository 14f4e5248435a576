/*
 * Moves a part of the screen in and out while keeping its animation, its visibility and its
 * readiness for touches in step. Present makes the part visible first and ready only at the end;
 * Dismiss takes readiness away first and visibility at the end. Show and Hide jump straight to
 * either end state. Each of these four begins by dropping the callbacks of earlier requests, so
 * only the latest one is answered.
 */
#include "ui/animated/ui_animated_game_component.h"

#include "core/finder/object_identifier.h"

namespace Velmora::UI {

REGISTER_COMPONENT(UIAnimatedGameComponent);

namespace {

constexpr const char* k_presentTrigger = "Present";
constexpr const char* k_dismissTrigger = "Dismiss";
constexpr const char* k_shownState = "Present";  // its end
constexpr const char* k_hiddenState = "Exit";

// Walks from the object up to the root: one inactive part on the way is enough for false, and
// objects without such a part are passed over.
bool IsActiveWithAllAround(const engine::Object& object) {
    for (const engine::Object* around = &object; around; around = around->Parent()) {
        const auto* part = around->Get<UIAnimatedGameComponent>();
        if (part && !part->IsActive()) return false;
    }
    return true;
}

}  // namespace

void UIAnimatedGameComponent::Present(AnimationCallback callback, bool force) {
    ClearCallbacks();
    // The animation out has not even begun.
    if (IsPending(k_dismissTrigger)) Show();
    // Also true right after the Show above. A Present trigger still waiting is taken back, or the
    // animator would play the entry after the callback had already reported its end.
    if (IsVisibleAndActive() && !force) {
        ResetTrigger(k_presentTrigger);
        if (callback) callback();
        return;
    }
    EnableVisuals();
    Play(k_presentTrigger, force, [this, callback = std::move(callback)] {
        EnableInteraction();
        if (callback) callback();
    });
}

void UIAnimatedGameComponent::Dismiss(AnimationCallback callback) {
    ClearCallbacks();
    if (IsPending(k_presentTrigger)) Hide();
    // Also true right after the Hide above. Hide runs even for an invisible part, because
    // DisableVisuals alone leaves it active.
    if (!m_isVisible) {
        Hide();
        if (callback) callback();
        return;
    }
    DisableInteraction();
    Play(k_dismissTrigger, false, [this, callback = std::move(callback)] {
        DisableVisuals();
        if (callback) callback();
    });
}

// Triggers are compared by address, not by text, so callers must pass the constants above.
void UIAnimatedGameComponent::Play(const char* trigger, bool fromTheStart, AnimationCallback onEnd) {
    AnimationCallback finish = [this, onEnd = std::move(onEnd)] {
        // Cleared before onEnd, so that a callback which asks for the same animation again starts
        // it instead of queueing on the one that has just ended.
        m_running = nullptr;
        onEnd();
    };
    // Asked twice, it goes on and only tells somebody else.
    if (std::exchange(m_running, trigger) == trigger && !fromTheStart)
        return QueueAnimationCallback(trigger, std::move(finish));
    TriggerAnimation(trigger, std::move(finish));
}

void UIAnimatedGameComponent::Show() {
    ClearCallbacks();
    ShowState(k_shownState);
    EnableVisuals();
    EnableInteraction();
}

void UIAnimatedGameComponent::Hide() {
    ClearCallbacks();
    ShowState(k_hiddenState);
    DisableInteraction();
    DisableVisuals();
}

void UIAnimatedGameComponent::SetVisible(bool isVisible) {
    m_isVisible = isVisible;
    Group().SetAlpha(isVisible ? 1 : 0);
    Group().SetBlocksTouches(isVisible);
}

void UIAnimatedGameComponent::SetActive(bool isActive) {
    m_isActive = isActive;
    Group().SetInteractable(isActive);
    for (ObjectIdentifier* identifier : GetObject().GetAll<ObjectIdentifier>()) {
        // Reads m_isActive, which must therefore be set before the loop. An identifier inside two
        // nested parts is enabled only if both are active: when the inner one becomes active while
        // the outer is on its way out, it stays off.
        identifier->SetEnabled(IsActiveWithAllAround(identifier->GetObject()));
    }
    ActiveStateChangedEvent.Raise(isActive);
}

void UIAnimatedGameComponent::ShowState(const char* state) {
    // Otherwise a later Play of the same trigger would only queue its callback on an animation
    // that was cut short.
    m_running = nullptr;
    ResetTrigger(k_presentTrigger);
    ResetTrigger(k_dismissTrigger);
    SetAnimationState(state);
}

// Tells whether a trigger is set but not yet taken up by the animator, which means that its
// animation has not begun.
bool UIAnimatedGameComponent::IsPending(const char* trigger) {
    engine::Animator* animator = GetAnimator();
    return animator && animator->HasParameter(trigger) && animator->IsTriggerSet(trigger);
}

engine::CanvasGroup& UIAnimatedGameComponent::Group() {
    if (!m_group) m_group = &GetObject().Add<engine::CanvasGroup>();
    return *m_group;
}

}  // namespace Velmora::UI
