/*
 * Keeps a marker's reward and index, and turns the marker to its reached state with or without
 * animation.
 */
#include "world/ui/progress/progressbar_marker.h"

namespace Velmora {

REGISTER_COMPONENT(ProgressbarMarkerMono);

void ProgressbarMarkerMono::Setup(ProgressReward reward, int index) {
    m_reward = std::move(reward);
    m_markerIndex = index;
    OnMarkerIndexSet(index);
}

engine::Routine ProgressbarMarkerMono::Consume() {
    // Gifts skip the animation, as do markers without an animator; MarkComplete follows in either
    // case.
    if (!IsGift() && GetAnimator()) {
        if (m_completeVFX) m_completeVFX->SetActive(true);
        co_await TriggerAndWaitForAnimation("Consume");
    }
    MarkComplete();
}

void ProgressbarMarkerMono::MarkComplete() {
    if (IsGift()) GetObject().SetActive(false);
    OnMarkComplete();
}

}  // namespace Velmora
