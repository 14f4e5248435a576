/*
 * Drives a cut-out character on separate tracks. PlayAnimation stores a clip set for its layer in
 * m_playing, PlayCurrentClip starts the clip that is due, and OnAnimationEnded moves the set on
 * until its last clip, which loops. Poses take another way: SetPose queues them and the
 * SwitchPoses routine applies one a frame.
 */
#include "story/dialogue/characters/skeleton_character_animation_controller.h"

#include "core/utils/log_utils.h"
#include "engine/base/random.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(SkeletonCharacterAnimationController);

void SkeletonCharacterAnimationController::OnCreated() {
    if (!m_skeletonAnimation) return;
    // Kept before SetDarken can tint the character, since that works from this colour.
    m_originalColor = m_skeletonAnimation->GetColor();
    m_skeletonAnimation->ClearTrack(0);
    m_skeletonAnimation->AnimationEndedEvent.Add(this, &SkeletonCharacterAnimationController::OnAnimationEnded);
    PlayAnimation(SkeletonCharacterAnimationInformation::k_idleExpressionKey, k_defaultLayer, {}, true, true);
}

void SkeletonCharacterAnimationController::PlayAnimation(const std::string& clipId, int layer, Callback,
                                                         bool randomStart, bool randomSpeed) {
    const auto set = m_animationInformation ? m_animationInformation->GetAnimationSet(clipId) : std::nullopt;
    if (!set || set->animationReferences.empty()) {
        return LogUtils::WarningLog("attempted to play an animation set for clip " + clipId + ", that did not exist");
    }
    // A fresh record starts at clip 0 and replaces whatever set the layer was playing.
    m_playing[layer] = {set->animationReferences, randomStart, randomSpeed};
    PlayCurrentClip(layer);
}

void SkeletonCharacterAnimationController::PlayCurrentClip(int layer) {
    const AnimationSetPlaybackInfo& playing = m_playing[layer];
    if (!m_skeletonAnimation) return;
    const auto& clip = playing.animationSet[playing.currentClip];
    // Of three clips, 0 and 1 play once and 2 loops.
    const bool isLast = playing.currentClip + 1 == playing.animationSet.size();
    engine::ClipHandle handle = m_skeletonAnimation->Play(layer, clip, isLast);
    // Random start and speed go to the first clip only. A null clip has no length to pick from.
    if (playing.currentClip > 0 || !clip) return;
    if (playing.randomStart) handle.SetTime(engine::Random::Range(0.0f, clip->Length()));
    if (playing.randomSpeed) handle.SetSpeed(engine::Random::Range(k_minPlaybackSpeed, k_maxPlaybackSpeed));
}

void SkeletonCharacterAnimationController::OnAnimationEnded(int track, const engine::Clip&) {
    const auto playing = m_playing.find(track);
    // A track without a record has no set to move on. With two clips, the end of clip 0 leads on
    // to clip 1, where 1 + 1 >= 2 stops.
    if (playing == m_playing.end() || playing->second.currentClip + 1 >= playing->second.animationSet.size()) return;
    ++playing->second.currentClip;
    PlayCurrentClip(track);
}

void SkeletonCharacterAnimationController::SetFlipX(bool flip) {
    if (m_skeletonAnimation) m_skeletonAnimation->SetFlipped(flip);
}

void SkeletonCharacterAnimationController::SetPose(const std::string& poseId) {
    // Asked now, while whoever wants it can still hear that there is none.
    if (m_animationInformation) m_animationInformation->GetSkinName(poseId);
    m_pendingPoses.push_back(poseId);
    // A running routine picks up the new pose by itself; a second one would empty the same queue
    // alongside it.
    if (!m_switchingRoutine.IsRunning()) m_switchingRoutine = StartRoutine(SwitchPoses(), true);
}

engine::Routine SkeletonCharacterAnimationController::SwitchPoses() {
    while (!m_pendingPoses.empty() && m_skeletonAnimation && m_animationInformation) {
        m_skeletonAnimation->SetSkin(m_animationInformation->GetSkinName(m_pendingPoses.front()));
        m_pendingPoses.pop_front();
        m_skeletonAnimation->ToSetupPose();
        co_await engine::NextFrame();
    }
}

void SkeletonCharacterAnimationController::SetDarken(bool darken) {
    if (!m_skeletonAnimation) return;
    const engine::Color& all = m_originalColor;
    const engine::Color& less = m_overlayColor;
    // Subtracts from the original, not the current colour, so darkening twice gets no darker: 1 -
    // 0.15 = 0.85.
    m_skeletonAnimation->SetColor(darken ? engine::Color{all.r - less.r, all.g - less.g, all.b - less.b, all.a - less.a}
                                         : all);
}

void SkeletonCharacterAnimationController::SetTalking(bool isTalking) {
    if (!m_skeletonAnimation || !m_animationInformation) return;
    const char* talk = SkeletonCharacterAnimationInformation::k_talkExpressionKey;
    m_skeletonAnimation->ClearTrack(k_talkingLayer);
    // Asked first, as GetAnimationSet would log a warning each time for a character without this
    // animation; it also makes sure that the set below holds a value.
    if (!isTalking || !m_animationInformation->HasAnimation(talk)) return;
    const auto set = m_animationInformation->GetAnimationSet(talk);
    if (!set->animationReferences.empty())
        m_skeletonAnimation->Play(k_talkingLayer, set->animationReferences.front(), true);
}

}  // namespace Velmora::DialogueSystem
