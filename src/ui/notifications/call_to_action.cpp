/*
 * Turns requests by key into animator triggers and events. Each element remembers whether it
 * plays, so only a change goes further, and listeners sign up for the events when they are
 * created. Apart from that, the state listener ties a button's animator to the states of another.
 */
#include "ui/notifications/call_to_action.h"

#include <algorithm>

namespace Velmora::UI {

REGISTER_COMPONENT(CallToActionComponent);
REGISTER_COMPONENT(CallToActionAnimatorStateListener);

void CallToActionComponent::OnStart() {
    // isPlaying outlives a switched-off object. If the animator forgot its state meanwhile, a new
    // start would be ignored as no change.
    if (m_animatedComponent) m_animatedComponent->SetKeepStateOnDisabled(true);
}

void CallToActionComponent::SetPlaying(const std::string& key, bool isPlaying) {
    const auto element = std::find_if(m_elements.begin(), m_elements.end(),
                                      [&key](const Element& candidate) { return candidate.Key == key; });
    if (element == m_elements.end()) {
        return engine::Log::Warning("{}: there is no call to action \"{}\"", GetObject().Path(), key);
    }
    // The flag changes before the triggers and events, so a handler that asks again meets the new
    // state.
    if (std::exchange(element->isPlaying, isPlaying) == isPlaying) return;
    if (m_animatedComponent) {
        // The last word counts, even when the animator has not heard the first one yet.
        m_animatedComponent->ResetTrigger(isPlaying ? element->StopTrigger : element->StartTrigger);
        m_animatedComponent->TriggerAnimation(isPlaying ? element->StartTrigger : element->StopTrigger);
    }
    (isPlaying ? StartedEvent : StoppedEvent).Raise();
}

void CallToActionListener::OnCreated() {
    if (!m_callToActionComponent) return;
    m_callToActionComponent->StartedEvent.Add(this, &CallToActionListener::OnCallToActionStarted);
    m_callToActionComponent->StoppedEvent.Add(this, &CallToActionListener::OnCallToActionStopped);
}

void CallToActionAnimatorStateListener::OnEnteredState(int fullPathHash) {
    // Play goes to the state directly, while leaving it is asked for by a trigger and left to the
    // transitions of the button's animator.
    if (IsMeant(fullPathHash) && animController) animController->Play(attractNormalTrigger);
}

void CallToActionAnimatorStateListener::OnExitState(int fullPathHash) {
    if (IsMeant(fullPathHash) && animController) animController->SetTrigger(dismissAttract);
}

}  // namespace Velmora::UI
