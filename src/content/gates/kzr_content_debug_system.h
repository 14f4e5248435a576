#pragma once

#include <vector>

#include "content/gates/content_gating_system.h"
#include "content/gates/kzr_content_tracker.h"

namespace Velmora::Content {

// For who balances the downloads: follows the content of some places, and notes when the player first wanted to go
// there.
class KZRContentDebugSystem : public engine::Tracked {
public:
    KZRContentDebugSystem(ContentGatingSystem& gates, KZRContentDownloader& downloader);

    // Begins anew with all of them.
    void InitContentTracking();
    const std::vector<KZRContentTracker>& Trackers() const { return m_trackers; }

private:
    void OnPackStateChanged();
    void OnTryOpenGate(const std::string& name);

    ContentGatingSystem& m_gates;
    std::vector<KZRContentTracker> m_trackers;
};

}  // namespace Velmora::Content
