/*
 * Brings a prop's frame in and out with a sound and a trigger, and creates the prop inside it.
 * Setup has to come before PlayIntro if the intro is to be heard.
 */
#include "story/dialogue/stage/prop_frame_view.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(PropFrameView);
REGISTER_COMPONENT(DestroySelfHandler);

DialoguePropView* PropFrameView::AttachProp(const engine::Template& prop, AudioDispatcher& audioDispatcher) {
    // Without a PropRoot the prop hangs directly under the frame. The object is made even if it
    // turns out to hold no DialoguePropView.
    engine::Object& made = prop.Instantiate(PropRoot ? PropRoot.Get() : &GetObject());
    AttachedProp = made.GetInChildren<DialoguePropView>(true);
    if (AttachedProp) AttachedProp->Setup(audioDispatcher);
    return AttachedProp;
}

void PropFrameView::PlayIntro(AnimationCallback onIntroComplete) {
    PlayAudio(m_introAudioEventID);
    TriggerAnimation("intro", std::move(onIntroComplete));
    // Applies the trigger at once, so that the frame isn't seen for a moment before its intro.
    if (auto* animator = GetAnimator()) animator->ApplyNow();
}

void PropFrameView::PlayExit(AnimationCallback onExitComplete) {
    PlayAudio(m_exitAudioEventID);
    TriggerAnimation("exit", std::move(onExitComplete));
}

void PropFrameView::Destroy(AnimationCallback onExitComplete) {
    PlayExit([self = engine::Ref(this), onExitComplete = std::move(onExitComplete)] {
        if (onExitComplete) onExitComplete();
        // The callback runs first and may already have removed the frame, so the reference is
        // checked again before the object is destroyed.
        if (self) self->GetObject().Destroy();
    });
}

void PropFrameView::PlayAudio(const std::string& eventID) const {
    if (m_audioDispatcher && !m_audioDisabled && !eventID.empty()) m_audioDispatcher->Play(eventID);
}

}  // namespace Velmora::DialogueSystem
