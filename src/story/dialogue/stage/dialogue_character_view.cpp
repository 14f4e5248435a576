/*
 * Turns requests to a character into calls on two animators. The one from GetAnimator moves it on
 * the stage, with triggers, the place number and the active flag; CharacterAnimator handles clips,
 * poses, talking, darkening and the flip. The stored orientation also picks the intro and exit
 * triggers, so it has to be set before those are played.
 */
#include "story/dialogue/stage/dialogue_character_view.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(DialogueCharacterView);

using Side = Orientation;

void DialogueCharacterView::SetOrientation(Side orientation) {
    // Stores the new side and compares it with the old one in one step. The view starts as Left
    // and unflipped, so setting Left first changes nothing, while Right flips the picture.
    if (std::exchange(m_orientation, orientation) == orientation) return;
    if (CharacterAnimator) CharacterAnimator->SetFlipX(orientation == Side::Right);
}

void DialogueCharacterView::SetScenePosition(int position) {
    if (auto* animator = GetAnimator()) animator->SetInteger("scenePosition", position);
}

void DialogueCharacterView::PlayIntro(AnimationCallback onIntroComplete) {
    TriggerAnimation(m_orientation == Side::Right ? "enterRight" : "enterLeft", std::move(onIntroComplete));
    // Otherwise the character would stand there for a frame before coming in.
    if (auto* animator = GetAnimator()) animator->ApplyNow();
}

void DialogueCharacterView::PlayExit(AnimationCallback onExitComplete) {
    TriggerAnimation(m_orientation == Side::Right ? "exitRight" : "exitLeft", std::move(onExitComplete));
}

void DialogueCharacterView::PlayAnimation(const std::string& clipId, int animationLayer,
                                          AnimationCallback onAnimationComplete) {
    // Without a CharacterAnimator nothing plays and the callback isn't called.
    if (CharacterAnimator)
        CharacterAnimator->PlayAnimation(clipId, animationLayer, std::move(onAnimationComplete), false, false);
}

void DialogueCharacterView::SetPose(const std::string& skinId) {
    if (CharacterAnimator) CharacterAnimator->SetPose(skinId);
}

void DialogueCharacterView::SetTalking(bool isTalking) {
    if (CharacterAnimator) CharacterAnimator->SetTalking(isTalking);
}

void DialogueCharacterView::ApplyOverlay() {
    if (CharacterAnimator) CharacterAnimator->SetDarken(true);
}

void DialogueCharacterView::DisableOverlay() {
    if (CharacterAnimator) CharacterAnimator->SetDarken(false);
}

void DialogueCharacterView::SetActiveFlag(bool isActive) {
    // SceneMark sets a parameter of the same name on the animator that it was given for an item.
    if (auto* animator = GetAnimator()) animator->SetBool("active", isActive);
}

}  // namespace Velmora::DialogueSystem
