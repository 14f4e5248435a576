#pragma once

#include "core/animation/animated_game_component.h"
#include "story/dialogue/characters/dialogue_animator_controller.h"
#include "story/dialogue/cut_scene_set.h"
#include "story/dialogue/stage/scene_mark.h"

namespace Velmora::DialogueSystem {

// A character on the stage: walks in and out, looks to one side, and steps forward to speak. The animator of the same
// object knows the triggers enterLeft, enterRight, exitLeft and exitRight, the flag active and the number
// scenePosition.
class DialogueCharacterView : public AnimatedGameComponent, public IDialogueItem {
public:
    DialogueAnimatorController* GetCharacterAnimator() const { return CharacterAnimator; }
    float NameTagPositionOffset() const { return m_nameTagPositionOffset; }
    float SpeechCaretPositionOffset() const { return m_speechCaretPositionOffset; }
    engine::Vec2 GetBoundsSize() const override { return m_boundsSize; }

    DialogueSystem::Orientation Orientation() const { return m_orientation; }
    void SetOrientation(DialogueSystem::Orientation orientation);
    // Its place among those on the same mark.
    void SetScenePosition(int position);

    void PlayIntro(AnimationCallback onIntroComplete);
    void PlayExit(AnimationCallback onExitComplete);
    void PlayAnimation(const std::string& clipId, int animationLayer, AnimationCallback onAnimationComplete);
    void SetPose(const std::string& skinId);
    void SetTalking(bool isTalking);
    void MoveToBackground() { SetActiveFlag(false); }
    void MoveToFront() { SetActiveFlag(true); }
    void ApplyOverlay();
    void DisableOverlay();

private:
    void SetActiveFlag(bool isActive);

    engine::Ref<DialogueAnimatorController> CharacterAnimator;
    engine::Vec2 m_boundsSize{420, 800};
    float m_nameTagPositionOffset = 0;
    float m_speechCaretPositionOffset = 0;
    DialogueSystem::Orientation m_orientation = DialogueSystem::Orientation::Left;
    DESCRIBE(DialogueCharacterView, (AnimatedGameComponent), CharacterAnimator, m_boundsSize, m_nameTagPositionOffset,
             m_speechCaretPositionOffset)
};

}  // namespace Velmora::DialogueSystem
