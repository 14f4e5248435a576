/*
 * Reports the end of a store visit to its subscribers, either when the store closes with nothing
 * running or when an apply ends. The began and ended events keep two flags, and closing the store
 * is ignored while one of them is set. For an apply the order is began, store closed, ended, and
 * the last of these reports.
 */
#include "world/choices/world_bulider_store_sequence_tracker.h"

namespace Velmora {

void WorldBuliderStoreSequenceTracker::SubscribeToStoreSequenceCompleteEvent(const void* owner,
                                                                             std::function<void()> handler) {
    // Checked before the old handler is removed; otherwise an owner replacing the sole handler
    // would hook up the services twice.
    if (OnStoreSequenceComplete.IsEmpty()) SubscribeToServices();
    OnStoreSequenceComplete.RemoveAll(owner);
    OnStoreSequenceComplete.Add(owner, std::move(handler));
}

void WorldBuliderStoreSequenceTracker::UnsubscribeFromStoreSequenceCompleteEvent(const void* owner) {
    OnStoreSequenceComplete.RemoveAll(owner);
    // The services stay connected while another owner still listens.
    if (OnStoreSequenceComplete.IsEmpty()) UnsubscribeFromServices();
}

void WorldBuliderStoreSequenceTracker::SubscribeToServices() {
    m_applyFromStore.OnPreviewOrApplyBegan.Add(this, &WorldBuliderStoreSequenceTracker::OnPreviewOrApplyBegan);
    m_applyFromStore.OnPreviewOrApplyEnded.Add(this, &WorldBuliderStoreSequenceTracker::OnPreviewOrApplyEnded);
    m_scene.SubscribeActionToShopClose(this, [this] { OnStoreClosed(); });
}

void WorldBuliderStoreSequenceTracker::UnsubscribeFromServices() {
    m_applyFromStore.OnPreviewOrApplyBegan.RemoveAll(this);
    m_applyFromStore.OnPreviewOrApplyEnded.RemoveAll(this);
    m_scene.UnSubscribeActionToShopClose(this);
}

void WorldBuliderStoreSequenceTracker::OnPreviewOrApplyEnded(bool isApply) {
    (isApply ? m_choiceApplyActive : m_choicePreviewActive) = false;
    // Behind a preview the store opens again, and the visit goes on.
    if (isApply && !m_choicePreviewActive) OnStoreSequenceComplete();
}

void WorldBuliderStoreSequenceTracker::OnStoreClosed() {
    if (!m_choicePreviewActive && !m_choiceApplyActive) OnStoreSequenceComplete();
}

}  // namespace Velmora
