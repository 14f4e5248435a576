#pragma once

#include <deque>
#include <map>

#include "engine/animation/character.h"
#include "story/dialogue/characters/dialogue_animator_controller.h"
#include "story/dialogue/characters/skeleton_character_animation_information.h"

namespace Velmora::DialogueSystem {

// Moves a character who is put together from cut-out parts.
class SkeletonCharacterAnimationController : public DialogueAnimatorController {
public:
    // Plays the clips of a set one after the other and repeats the last one. `onPlaybackComplete` is never called.
    void PlayAnimation(const std::string& clipId, int layer, Callback onPlaybackComplete, bool randomStart,
                       bool randomSpeed) override;
    void SetFlipX(bool flip) override;
    // Several in one frame follow each other frame by frame.
    void SetPose(const std::string& poseId) override;
    void SetDarken(bool darken) override;
    void SetTalking(bool isTalking) override;

protected:
    void OnCreated() override;

private:
    static constexpr int k_defaultLayer = 1;
    static constexpr int k_talkingLayer = 3;  // over the body and the face
    static constexpr float k_minPlaybackSpeed = 0.95f;
    static constexpr float k_maxPlaybackSpeed = 1.05f;

    struct AnimationSetPlaybackInfo {
        std::vector<std::shared_ptr<const engine::Clip>> animationSet;
        bool randomStart = false;
        bool randomSpeed = false;
        std::size_t currentClip = 0;
    };

    void PlayCurrentClip(int layer);
    void OnAnimationEnded(int track, const engine::Clip&);
    engine::Routine SwitchPoses();

    engine::Ref<engine::Character> m_skeletonAnimation;
    engine::Ref<SkeletonCharacterAnimationInformation> m_animationInformation;
    engine::Color m_overlayColor{0.15f, 0.15f, 0.15f, 0};
    engine::Color m_originalColor;
    engine::RoutineHandle m_switchingRoutine;
    std::deque<std::string> m_pendingPoses;
    // By their layer: the face never keeps the body waiting.
    std::map<int, AnimationSetPlaybackInfo> m_playing;
    DESCRIBE(SkeletonCharacterAnimationController, (DialogueAnimatorController), m_skeletonAnimation,
             m_animationInformation, m_overlayColor)
};

}  // namespace Velmora::DialogueSystem
