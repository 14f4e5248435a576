/*
 * Keeps callbacks in queues under trigger names and runs one each time a name is reported.
 * TriggerAnimation queues before it fires the trigger, ExecuteAnimationCallback takes the entry
 * that has waited longest, and OnClipEnded steps in for clips that end without a report. The
 * animator is reached through GetAnimator, which searches again as long as none is known; the
 * methods that set or read states and triggers do nothing without one.
 */
#include "core/animation/animated_game_component.h"

#include "core/utils/log_utils.h"
#include "engine/animation/clip.h"

namespace Velmora {

REGISTER_COMPONENT(AnimatedGameComponent);

void AnimatedGameComponent::CacheComponents() {
    // Data may have named another animator than the object's own.
    engine::Animator* animator = m_animator ? m_animator.Get() : Get<engine::Animator>();
    if (animator) OverrideAnimator(*animator);
}

engine::Animator* AnimatedGameComponent::GetAnimator() {
    if (!m_animator) CacheComponents();
    return m_animator;
}

void AnimatedGameComponent::OverrideAnimator(engine::Animator& animator) {
    // Unsubscribing first keeps it at one subscription even when the same animator comes in again,
    // as CacheComponents does with one named in data. Two would let one clip end use up two
    // callbacks.
    if (m_animator) m_animator->ClipEndedEvent.RemoveAll(this);
    m_animator = &animator;
    animator.ClipEndedEvent.Add(this, &AnimatedGameComponent::OnClipEnded);
}

void AnimatedGameComponent::TriggerAnimation(const std::string& triggerName, AnimationCallback callback) {
    engine::Animator* animator = GetAnimator();
    // Queued before the trigger is set, so that the entry is there however soon the name is
    // reported.
    if (callback) QueueAnimationCallback(triggerName, std::move(callback));
    if (animator && animator->HasParameter(triggerName)) return animator->SetTrigger(triggerName);
    LogUtils::WarningLog(fmt::format("{} has no animation for \"{}\"", GetObject().Path(), triggerName));
    // No clip will report this name, so a callback runs at once and the waiting code goes on
    // without the animation.
    ExecuteAnimationCallback(triggerName);
}

void AnimatedGameComponent::QueueAnimationCallback(const std::string& key, AnimationCallback callback) {
    m_animationCallbacks[key].push_back(std::move(callback));
}

void AnimatedGameComponent::ExecuteAnimationCallback(const std::string& key) {
    const auto waiting = m_animationCallbacks.find(key);
    if (waiting == m_animationCallbacks.end()) return;
    // Moved out before pop_front destroys the entry. With A and B queued, the first report runs A,
    // the second runs B and erases the key, and a third returns above.
    const AnimationCallback callback = std::move(waiting->second.front());
    waiting->second.pop_front();
    // Before the call, which may queue the next one.
    if (waiting->second.empty()) m_animationCallbacks.erase(waiting);
    if (callback) callback();
}

void AnimatedGameComponent::OnClipEnded(const std::string&, const engine::Clip* clip, const std::string& trigger) {
    // A clip that reports the name itself is left alone, or its end would also run the next
    // callback in the queue. An end without a clip counts as not reporting.
    if (!m_animationCallbacks.contains(trigger) || (clip && clip->Reports(trigger))) return;
    if (clip) clip->Tell(fmt::format("does not report \"{}\", which {} waits for", trigger, GetObject().Path()));
    ExecuteAnimationCallback(trigger);
}

// The name is taken by value because the routine outlives the call that made it. A missing
// animation ends the wait too, since TriggerAnimation then runs the callback itself.
engine::Routine AnimatedGameComponent::TriggerAndWaitForAnimation(std::string triggerName) {
    co_await engine::UntilDone([&](auto done) { TriggerAnimation(triggerName, done); });
}

void AnimatedGameComponent::SetAnimationState(const std::string& stateName) {
    if (auto* animator = GetAnimator()) animator->Play(stateName, engine::Animator::k_atEnd);
}

void AnimatedGameComponent::ResetTrigger(const std::string& triggerName) {
    if (auto* animator = GetAnimator()) animator->ResetTrigger(triggerName);
}

void AnimatedGameComponent::ResetTriggerList(const std::vector<int>& triggerHashes) {
    auto* animator = GetAnimator();
    if (!animator) return;
    for (const int hash : triggerHashes) animator->ResetTrigger(hash);
}

bool AnimatedGameComponent::GetTriggerStatus(const std::string& parameterName) {
    auto* animator = GetAnimator();
    return animator && animator->GetBool(parameterName);
}

void AnimatedGameComponent::SetKeepStateOnDisabled(bool keeps) {
    if (auto* animator = GetAnimator()) animator->SetKeepsStateWhileInactive(keeps);
}

}  // namespace Velmora
