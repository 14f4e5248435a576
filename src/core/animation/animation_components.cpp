/*
 * Connects clips and animator states to other code: one call plays several sources, an event calls
 * a named method, and state changes reach virtual hooks.
 */
#include "core/animation/animation_components.h"

#include "engine/animation/animator.h"

namespace Velmora {

REGISTER_COMPONENT(AnimTriggeringComponent);
REGISTER_COMPONENT(AnimListenerMessageSender);
REGISTER_COMPONENT(ActivationClipComponent);

void AnimTriggeringComponent::Trigger() {
    for (const auto& source : m_animTriggeringSources) {
        if (source) source->Play();
    }
}

void AnimListenerMessageSender::OnListenerAnimationEvent() {
    if (m_reciever) m_reciever->Call(m_methodName);
}

void AnimatorStateListener::OnCreated() {
    auto* animator = Get<engine::Animator>();
    if (!animator) return;
    // Only the path hash is passed on; without an animator neither hook is ever called from here.
    animator->StateEnteredEvent.Add(this, [this](int, int pathHash) { OnEnteredState(pathHash); });
    animator->StateLeftEvent.Add(this, [this](int, int pathHash) { OnExitState(pathHash); });
}

}  // namespace Velmora
