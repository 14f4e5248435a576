/*
 * Plays animations and poses by firing animator triggers, and flips or tints the one sprite; a
 * missing reference makes a call do nothing.
 */
#include "story/dialogue/characters/animator_animation_controller_2d.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(AnimatorAnimationController2D);

void AnimatorAnimationController2D::PlayAnimation(const std::string& clipId, int, Callback onPlaybackComplete, bool,
                                                  bool) {
    if (!m_animatedGameComponent) return;
    // Both resets come before the new trigger, so neither the last one nor an earlier firing of
    // the same one is left pending beside it.
    if (!m_previousTrigger.empty()) m_animatedGameComponent->ResetTrigger(m_previousTrigger);
    m_animatedGameComponent->ResetTrigger(clipId);
    m_animatedGameComponent->TriggerAnimation(clipId, std::move(onPlaybackComplete));
    m_previousTrigger = clipId;
}

void AnimatorAnimationController2D::SetFlipX(bool flip) {
    if (m_spriteRenderer) m_spriteRenderer->SetFlip(flip, false);
}

void AnimatorAnimationController2D::SetDarken(bool darken) {
    const float light = darken ? 0.85f : 1;
    if (m_spriteRenderer) m_spriteRenderer->SetColor({light, light, light, 1});
}

}  // namespace Velmora::DialogueSystem
