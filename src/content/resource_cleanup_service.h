#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <set>

#include "engine/base/container.h"
#include "engine/base/task.h"

namespace Velmora::Content {

enum class ResourceCleanupRequestReason { PreFeature, PostFeature, Random };

// Has the engine free what nobody uses any more: after each change of scene, and soon after a film or a dialogue.
// Only one cleanup runs at a time; whatever is asked meanwhile makes one more.
class ResourceCleanupService : public engine::Tracked, public engine::IUpdatable {
public:
    static constexpr std::uint64_t k_defaultFrameDelayForScheduledRelease = 2;

    // The engine's own sweep, which may take a while.
    using UnloadUnusedAssets = std::function<engine::Task<>()>;
    explicit ResourceCleanupService(UnloadUnusedAssets unloadUnusedAssets)
        : m_unloadUnusedAssets(std::move(unloadUnusedAssets)) {}

    void PerformCleanupNow();
    // A few frames from now, for reasons that may; false for others.
    bool TryScheduleCleanupForReason(ResourceCleanupRequestReason reason);
    bool CanPerformWaitAndCleanupNowForReason(ResourceCleanupRequestReason reason) const {
        return m_permittedCleanupAndWaitTypes.contains(reason);
    }
    // Ends when the cleanup has; at once for reasons that may not have one.
    engine::Task<> TryPerformAndWaitOnCleanupNowForReason(ResourceCleanupRequestReason reason);

    void Update() override;

private:
    engine::Task<> Cleanup();

    UnloadUnusedAssets m_unloadUnusedAssets;
    std::deque<std::uint64_t> m_resourceReleaseFrames;
    bool m_asyncReleaseActive = false;
    bool m_asyncReleaseScheduled = false;
    std::map<ResourceCleanupRequestReason, std::uint64_t> m_permittedScheduledCleanupTypesWithFrameDelays{
        {ResourceCleanupRequestReason::PostFeature, k_defaultFrameDelayForScheduledRelease}};
    std::set<ResourceCleanupRequestReason> m_permittedCleanupAndWaitTypes;
};

}  // namespace Velmora::Content
