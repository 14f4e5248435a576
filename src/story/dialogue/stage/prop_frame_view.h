#pragma once

#include "core/animation/animated_game_component.h"
#include "engine/scene/template.h"
#include "story/dialogue/stage/dialogue_prop_view.h"

namespace Velmora::DialogueSystem {

// What a prop is shown in: brings it in with a sound and takes it away again.
class PropFrameView : public AnimatedGameComponent {
public:
    void Setup(AudioDispatcher& audioDispatcher) { m_audioDispatcher = &audioDispatcher; }
    void DisableSoundTriggers() { m_audioDisabled = true; }
    // Null when the template holds no prop.
    DialoguePropView* AttachProp(const engine::Template& prop, AudioDispatcher& audioDispatcher);
    DialoguePropView* GetAttachedProp() const { return AttachedProp; }

    void PlayIntro(AnimationCallback onIntroComplete);
    void PlayExit(AnimationCallback onExitComplete);
    // Leaves, and is gone.
    void Destroy(AnimationCallback onExitComplete);

private:
    void PlayAudio(const std::string& eventID) const;

    engine::Ref<engine::Object> PropRoot;
    engine::Ref<DialoguePropView> AttachedProp;
    std::string m_introAudioEventID;
    std::string m_exitAudioEventID;
    AudioDispatcher* m_audioDispatcher = nullptr;
    bool m_audioDisabled = false;
    DESCRIBE(PropFrameView, (AnimatedGameComponent), PropRoot, m_introAudioEventID, m_exitAudioEventID)
};

// Lets a clip remove the object that it moves.
class DestroySelfHandler : public engine::Component {
public:
    void DestroySelf() { GetObject().Destroy(); }
    DESCRIBE(DestroySelfHandler, (engine::Component), DestroySelf)
};

}  // namespace Velmora::DialogueSystem
