/*
 * Plays a thing's clips and keeps it from being put to sleep meanwhile. The delayed ways in wait
 * first and then go through PlayAnimationClip, which wakes the object, extends m_playsUntil by the
 * clip's length, and either passes the work to a nested animation component or triggers its own
 * animator. SetAsleep reads that same time and refuses to switch the object off before it has
 * passed.
 */
#include "world/view/world_entity_view.h"

#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"
#include "world/view/world_entity_additional_view_settings.h"
#include "world/view/world_entity_nested_animation_component.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityView);
REGISTER_COMPONENT(WorldEntityAdditionalViewSettings);

namespace {

engine::Routine CallAfter(double seconds, WorldEntityView::Callback callback) {
    co_await engine::Seconds(seconds);
    // Called without a check, so only callbacks that are set may be handed in.
    callback();
}

}  // namespace

void WorldEntityView::PlayDelayedSwapInAnimation(float delay, Callback onStart, Callback onComplete) {
    PlayAnimationClipWithDelay(k_swapIn.clip, k_swapIn.trigger, std::move(onStart), std::move(onComplete),
                               k_swapIn.hidesOthersFirst, k_swapIn.isReversed, delay);
}

void WorldEntityView::PlayDelayedSwapOutAnimation(float delay, Callback onStart, Callback onComplete) {
    PlayAnimationClipWithDelay(k_swapOut.clip, k_swapOut.trigger, std::move(onStart), std::move(onComplete),
                               k_swapOut.hidesOthersFirst, k_swapOut.isReversed, delay);
}

void WorldEntityView::PlayNamedAnimation(const std::string& name) {
    // The usual clips bring their own trigger and nested order with them. For other names, the
    // name serves as both clip and trigger.
    for (const auto& usual : {k_deploy, k_swapIn, k_swapOut, k_destroy, k_idle}) {
        if (name == usual.clip) return Play(usual, {});
    }
    PlayAnimationClip(name, name);
}

void WorldEntityView::PlayAnimationClip(const std::string& animationName, const std::string& trigger,
                                        Callback onComplete, bool nestedHideNonAnimating, bool nestedReverseOrder) {
    // Must come first: a sleeping object is inactive, and the check further down would then find
    // it unable to wait.
    SetAsleep(false);
    const float duration = GetAnimationDuration(animationName);
    StayAwakeFor(duration);
    // With nested views this object's own animator gets no trigger, and reporting the end is left
    // to the component.
    if (auto* nested = Get<WorldEntityNestedAnimationComponent>()) {
        nested->PlayNestedAnimation(animationName, trigger, std::move(onComplete), nestedHideNonAnimating,
                                    nestedReverseOrder);
        return;
    }
    m_activeAnimation = animationName;
    if (engine::Animator* animator = GetAnimator()) animator->SetTrigger(trigger);
    if (!onComplete) return;
    if (GetObject().IsActiveInTree()) {
        StartRoutine(CallAfter(duration, std::move(onComplete)), true);
        return;
    }
    LogUtils::ErrorLog(fmt::format("(FYI) WorldEntityView {} doesn't wait for {}, since the object is disabled",
                                   GetObject().Name(), animationName));
    // Better early than not at all: whoever waits for the end can go on.
    onComplete();
}

void WorldEntityView::PlayAnimationClipWithDelay(const std::string& animationName, const std::string& trigger,
                                                 Callback onStart, Callback onComplete, bool nestedHideNonAnimating,
                                                 bool nestedReverseOrder, float delay) {
    SetAsleep(false);
    // Copies the arguments, since it may run long after this call has returned.
    const auto play = [=, this] {
        if (onStart) onStart();
        PlayAnimationClip(animationName, trigger, onComplete, nestedHideNonAnimating, nestedReverseOrder);
    };
    if (delay <= 0 || !GetObject().IsActiveInTree()) return play();
    // Covers only the wait; PlayAnimationClip adds the clip later. With a delay of 2 at time 10
    // the object stays awake until 12, and a clip of 1.5 then extends that to 13.5.
    StayAwakeFor(delay);
    StartRoutine(CallAfter(delay, play), true);
}

float WorldEntityView::GetAnimationDuration(const std::string& animationName) const {
    if (const auto* nested = Get<WorldEntityNestedAnimationComponent>()) return nested->GetDuration(animationName);
    const engine::Animator* animator = GetAnimator();
    const auto clip = animator && animator->Controller() ? animator->FindClip(animationName) : nullptr;
    // A missing animator, controller or clip counts as 0 seconds, so a callback doesn't wait for a
    // clip that isn't there.
    return clip ? clip->Length() : 0;
}

const WorldEntityAdditionalViewSettings* WorldEntityView::AdditionalViewSettings() const {
    return Get<WorldEntityAdditionalViewSettings>();
}

void WorldEntityView::StayAwakeFor(double seconds) {
    // A shorter clip never cuts the time of a longer one: if 13.5 is set, one second more at time
    // 11 leaves it at 13.5.
    m_playsUntil = std::max(m_playsUntil, engine::Time::Now() + seconds);
}

// A refused request isn't remembered, so the caller has to ask again later.
void WorldEntityView::SetAsleep(bool isAsleep) {
    // m_isAsleep is set only when this method itself switched the object off, so waking leaves
    // alone an object that others have hidden.
    if (isAsleep == m_isAsleep) return;
    // Whoever is hidden by others stays with them.
    if (isAsleep && (!GetObject().IsActive() || engine::Time::Now() < m_playsUntil)) return;
    m_isAsleep = isAsleep;
    GetObject().SetActive(!isAsleep);
}

}  // namespace Velmora
