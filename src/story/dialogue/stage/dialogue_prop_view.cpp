/*
 * Passes orientation, clips and sounds on to the sprite, the animator and the audio dispatcher of
 * a prop. Each of these may be absent, and then the call does nothing.
 */
#include "story/dialogue/stage/dialogue_prop_view.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(DialoguePropView);

void DialoguePropView::SetOrientation(Orientation orientation) {
    // Only a real change reaches the sprite; the side is remembered even when there is no sprite.
    if (std::exchange(m_orientation, orientation) == orientation) return;
    if (m_sprite) m_sprite->SetFlip(orientation == Orientation::Right, false);
}

void DialoguePropView::PlayAnimation(const std::string& trigger, int layer,
                                     DialogueAnimatorController::Callback onComplete) {
    if (PropAnimator) PropAnimator->PlayAnimation(trigger, layer, std::move(onComplete), false, false);
}

void DialoguePropView::PlayAudioByEventID(const std::string& audioTriggerID) {
    if (m_audioDispatcher) m_audioDispatcher->Play(audioTriggerID);
}

}  // namespace Velmora::DialogueSystem
