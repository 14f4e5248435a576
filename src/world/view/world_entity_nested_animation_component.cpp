/*
 * Plays one clip on several views, each behind its own delay. PlayNestedAnimation puts the list in
 * order, finds the entry that ends last, and starts a PlayOne routine for each entry, of which
 * only that last one carries the callback. All steps run under one handle, so a new call can stop
 * them together. EndOf serves both the choice of the last one and the total duration.
 */
#include "world/view/world_entity_nested_animation_component.h"

#include "core/utils/log_utils.h"

namespace Velmora {

REGISTER_COMPONENT(WorldEntityNestedAnimationComponent);

namespace {

// Takes copies, because the routine goes on after the caller's sequence and strings are gone.
engine::Routine PlayOne(NestedWorldEntityView nested, std::string animationName, std::string trigger,
                        WorldEntityView::Callback onComplete) {
    if (nested.DelayTime > 0) co_await engine::Seconds(nested.DelayTime);
    // The view may have been destroyed during the delay.
    if (!nested.NestedViewController) co_return;
    nested.NestedViewController->GetObject().SetActive(true);
    nested.NestedViewController->PlayAnimationClip(animationName, trigger, std::move(onComplete));
}

// A clip of 0.5 seconds behind a delay of 0.3 ends at 0.8. An entry without a view counts as 0.
float EndOf(const NestedWorldEntityView& nested, const std::string& animationName) {
    return nested.NestedViewController
               ? nested.NestedViewController->GetAnimationDuration(animationName) + nested.DelayTime
               : 0;
}

}  // namespace

void WorldEntityNestedAnimationComponent::OnCreated() {
    std::erase_if(m_nestedWorldViews, [](const NestedWorldEntityView& nested) { return !nested.NestedViewController; });
    if (m_nestedWorldViews.empty())
        LogUtils::WarningLog(fmt::format("The world entity nested animation component {} is missing any references",
                                         GetObject().Name()));
}

WorldEntityNestedAnimationComponent::Sequence WorldEntityNestedAnimationComponent::InOrder(bool isReversed) const {
    Sequence ordered = m_nestedWorldViews;
    if (!isReversed) return ordered;
    // Only the views change places while the delays stay: A at 0, B at 0.2 and C at 0.5 become C
    // at 0, B at 0.2 and A at 0.5.
    for (std::size_t i = 0; i < ordered.size(); ++i)
        ordered[i].NestedViewController = m_nestedWorldViews[ordered.size() - 1 - i].NestedViewController;
    return ordered;
}

float WorldEntityNestedAnimationComponent::GetDuration(const std::string& animationName) const {
    float duration = 0;
    for (const auto& nested : m_nestedWorldViews) duration = std::max(duration, EndOf(nested, animationName));
    return duration;
}

void WorldEntityNestedAnimationComponent::PlayNestedAnimation(const std::string& animationName,
                                                              const std::string& trigger, Callback onComplete,
                                                              bool hideNonAnimating, bool reverseOrder) {
    m_currentAnimationRoutine.Stop();
    Sequence sequence = InOrder(reverseOrder);
    // Views can disappear after OnCreated has cleared the list, and the code below uses them
    // unchecked.
    std::erase_if(sequence, [](const NestedWorldEntityView& nested) { return !nested.NestedViewController; });
    if (sequence.empty()) {
        // With nothing to play the callback comes at once, so the caller isn't left waiting.
        if (onComplete) onComplete();
        return;
    }
    // Whoever ends last reports for all.
    const auto last = std::max_element(sequence.begin(), sequence.end(), [&](const auto& a, const auto& b) {
        // When several end at the same time, the first of them is chosen, so the callback is still
        // handed to just one.
        return EndOf(a, animationName) < EndOf(b, animationName);
    });
    if (hideNonAnimating) {
        // All are hidden before the first step starts; PlayOne shows each again when its delay is
        // over.
        for (const auto& nested : sequence) nested.NestedViewController->GetObject().SetActive(false);
    }
    std::vector<engine::Routine> steps;
    for (auto nested = sequence.begin(); nested != sequence.end(); ++nested)
        steps.push_back(PlayOne(*nested, animationName, trigger, nested == last ? onComplete : Callback{}));
    m_currentAnimationRoutine = StartRoutine(engine::AllOf(std::move(steps)), true);
}

}  // namespace Velmora
