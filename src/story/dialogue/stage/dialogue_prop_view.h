/*
 * Declares the component that shows a prop, turns it, plays its clips and sounds the events they
 * name. PropFrameView::AttachProp finds it in the new object and calls Setup.
 */
#pragma once

#include "core/audio/audio_dispatcher.h"
#include "engine/ui/sprite_renderer.h"
#include "story/dialogue/characters/dialogue_animator_controller.h"
#include "story/dialogue/cut_scene_set.h"

namespace Velmora::DialogueSystem {

// A thing that is held up into the picture.
class DialoguePropView : public engine::Component {
public:
    // Keeps only a pointer, so the dispatcher must outlive the view. Before this call, sound
    // events are silently ignored.
    void Setup(AudioDispatcher& audioDispatcher) { m_audioDispatcher = &audioDispatcher; }
    void SetOrientation(Orientation orientation);
    void PlayAnimation(const std::string& trigger, int layer, DialogueAnimatorController::Callback onComplete);
    // What its clips call.
    void PlayAudioByEventID(const std::string& audioTriggerID);

private:
    engine::Ref<DialogueAnimatorController> PropAnimator;
    engine::Ref<engine::SpriteRenderer> m_sprite;
    Orientation m_orientation = Orientation::Left;
    AudioDispatcher* m_audioDispatcher = nullptr;
    // PlayAudioByEventID is listed among the fields because clips call it; the orientation and the
    // dispatcher are set at run time and left out.
    DESCRIBE(DialoguePropView, (engine::Component), PropAnimator, m_sprite, PlayAudioByEventID)
};

}  // namespace Velmora::DialogueSystem
