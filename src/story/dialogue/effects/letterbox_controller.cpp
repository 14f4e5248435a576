/*
 * Moves the bars in and out by changing the height of the mask between them. Bringing in and
 * dismissing share Animate and one routine handle, so a new call stops the movement under way.
 * OnCreated has to read the height before SetBars can use it.
 */
#include "story/dialogue/effects/letterbox_controller.h"

namespace Velmora::DialogueSystem {

REGISTER_COMPONENT(LetterboxController);

void LetterboxController::OnCreated() {
    // Read once: the rectangle itself tells nothing any more when the bars have left.
    if (LetterboxMask) m_height = -LetterboxMask->Place().size.y / 2;
}

void LetterboxController::StartBringInLetterbox(Callback onSetupComplete) {
    m_animation.Stop();
    m_animation = StartRoutine(Present(std::move(onSetupComplete)), true);
}

void LetterboxController::StartDismissLetterbox() {
    m_animation.Stop();
    m_animation = StartRoutine(Animate(AnimationMode::Dismiss), true);
}

engine::Routine LetterboxController::Present(Callback onSetupComplete) {
    if (LetterboxRoot) LetterboxRoot->SetActive(false);
    co_await engine::NextFrame();
    if (LetterboxRoot) LetterboxRoot->SetActive(true);
    if (Constraint) Constraint->SetEnabled(false);
    co_await Animate(AnimationMode::Present);
    if (Constraint) Constraint->SetEnabled(true);
    if (onSetupComplete) onSetupComplete();
}

engine::Routine LetterboxController::Animate(AnimationMode mode) {
    for (float time = 0; time < TimeToAnimateLetterbox; time += engine::Time::Delta()) {
        const float value = LetterboxCurve.At(time / TimeToAnimateLetterbox);
        SetBars(mode == AnimationMode::Present ? value : 1 - value);
        co_await engine::NextFrame();
    }
    // The loop ends before the curve is sampled at 1, so the final state is set here. With a time
    // of 0 the loop is skipped and this is the only step.
    SetBars(mode == AnimationMode::Present ? 1 : 0);
}

void LetterboxController::SetBars(float amount) {
    if (!LetterboxMask) return;
    engine::Placement place = LetterboxMask->Place();
    // A template height of -200 gives an m_height of 100; half way in, the height is -2 * 0.5 *
    // 100 = -100.
    place.size.y = -2 * amount * m_height;
    LetterboxMask->SetPlace(place);
}

}  // namespace Velmora::DialogueSystem
