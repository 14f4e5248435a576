/*
 * Starts sweeps of unused assets, at once or some frames later. PerformCleanupNow and Update share
 * two flags: a request made during an active cleanup only marks another as scheduled, and Update
 * tries again until the active one has ended. Several such requests thus lead to a single further
 * cleanup.
 */
#include "content/resource_cleanup_service.h"

#include "engine/base/frame_time.h"

namespace Velmora::Content {

void ResourceCleanupService::PerformCleanupNow() {
    m_asyncReleaseScheduled = m_asyncReleaseActive;
    if (!m_asyncReleaseActive) Cleanup().Forget();
}

engine::Task<> ResourceCleanupService::Cleanup() {
    const engine::Ref self(this);
    m_asyncReleaseActive = true;
    const auto sweeping = m_unloadUnusedAssets();
    co_await sweeping;
    // The service may be gone by the time the sweep ends, so its members can't be touched
    // unchecked.
    if (self) m_asyncReleaseActive = false;
}

bool ResourceCleanupService::TryScheduleCleanupForReason(ResourceCleanupRequestReason reason) {
    const auto delay = m_permittedScheduledCleanupTypesWithFrameDelays.find(reason);
    if (delay == m_permittedScheduledCleanupTypesWithFrameDelays.end()) return false;
    // Asked at frame 100 with a delay of 2, the cleanup is due at 102. Update looks only at the
    // front, so the frames must be added in rising order.
    m_resourceReleaseFrames.push_back(engine::Time::Frame() + delay->second);
    return true;
}

engine::Task<> ResourceCleanupService::TryPerformAndWaitOnCleanupNowForReason(ResourceCleanupRequestReason reason) {
    if (!CanPerformWaitAndCleanupNowForReason(reason)) co_return;
    const auto sweeping = m_unloadUnusedAssets();
    co_await sweeping;
}

void ResourceCleanupService::Update() {
    bool isDue = m_asyncReleaseScheduled;
    while (!m_resourceReleaseFrames.empty() && m_resourceReleaseFrames.front() <= engine::Time::Frame()) {
        m_resourceReleaseFrames.pop_front();
        isDue = true;
    }
    if (isDue) PerformCleanupNow();
}

}  // namespace Velmora::Content
