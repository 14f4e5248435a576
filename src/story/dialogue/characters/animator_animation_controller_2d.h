#pragma once

#include "core/animation/animated_game_component.h"
#include "engine/ui/sprite_renderer.h"
#include "story/dialogue/characters/dialogue_animator_controller.h"

namespace Velmora::DialogueSystem {

// Moves a prop or character that is a single picture: animations and poses are triggers of its animator.
class AnimatorAnimationController2D : public DialogueAnimatorController {
public:
    void PlayAnimation(const std::string& clipId, int layer, Callback onPlaybackComplete, bool randomStart,
                       bool randomSpeed) override;
    void SetFlipX(bool flip) override;
    void SetPose(const std::string& poseId) override { PlayAnimation(poseId, 1, {}, false, false); }
    void SetDarken(bool darken) override;

private:
    engine::Ref<engine::SpriteRenderer> m_spriteRenderer;
    engine::Ref<AnimatedGameComponent> m_animatedGameComponent;
    std::string m_previousTrigger;
    DESCRIBE(AnimatorAnimationController2D, (DialogueAnimatorController), m_spriteRenderer, m_animatedGameComponent)
};

}  // namespace Velmora::DialogueSystem
