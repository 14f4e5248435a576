/*
 * Fires an animator trigger and, if a callback is given, runs it after the length of the named
 * clip, or after a wait of 0 without animator or clip.
 */
#include "world/choices/redeploy_selection_icon.h"

#include "core/animation/coroutine_utils.h"

namespace Velmora {

REGISTER_COMPONENT(RedeploySelectionIcon);

void RedeploySelectionIcon::Play(const std::string& clipName, const std::string& trigger, Callback onComplete) {
    engine::Animator* animator = m_animator ? m_animator.Get() : Get<engine::Animator>();
    if (animator) animator->SetTrigger(trigger);
    if (!onComplete) return;
    // Only the clip's length sets the wait, so clipName must match what the trigger plays: a clip
    // of 0.5 seconds calls back after 0.5.
    const auto clip = animator ? animator->FindClip(clipName) : nullptr;
    StartRoutine(CoroutineUtils::WaitFor(clip ? clip->Length() : 0, std::move(onComplete)));
}

}  // namespace Velmora
