/*
 * Holds back a button's click until its press animation has ended. A press starts the animation,
 * and then the click and AnimationComplete may come in either order: whichever is second calls
 * Activate. While a click is waiting, further presses and clicks are ignored, so one wait gives
 * one activation.
 */
#include "ui/controls/delayed_activation_button.h"

namespace Velmora::UI {

REGISTER_COMPONENT(DelayedActivationButton);

void DelayedActivationButton::OnCreated() {
    if (!AttachedButton) AttachedButton = Get<engine::Button>();
    if (!AttachedButton) return;
    AttachedButton->PressEvent().Add(this, &DelayedActivationButton::OnPressed);
    AttachedButton->ClickEvent().Add(this, &DelayedActivationButton::OnClicked);
}

// A button that was switched off in the middle of its press never sees the end of it.
void DelayedActivationButton::Rest() { m_hasAnimationCompleted = m_isClickWaiting = false; }

void DelayedActivationButton::OnPressed() {
    if (m_isClickWaiting) return;
    m_hasAnimationCompleted = false;
    auto* animator = Get<engine::Animator>();
    if (animator) animator->SetTrigger("Press");
    else m_hasAnimationCompleted = true;
    OnPressedEvent.Raise();
}

void DelayedActivationButton::OnClicked() {
    if (m_isClickWaiting) return;
    if (m_hasAnimationCompleted) Activate();
    else m_isClickWaiting = true;
}

void DelayedActivationButton::AnimationComplete() {
    m_hasAnimationCompleted = true;
    // The waiting flag is cleared before Activate, so handlers already find the button ready for a
    // new press.
    if (std::exchange(m_isClickWaiting, false)) Activate();
}

void DelayedActivationButton::Activate() {
    // A handler of OnClickEvent may destroy this component, so the wired calls run only if it
    // still exists.
    const engine::Ref<DelayedActivationButton> self = this;
    OnClickEvent.Raise();
    if (self) m_onClick.Run(GetObject());
}

}  // namespace Velmora::UI
