/*
 * Records how the content of a fixed set of places arrives. A change of packs completes the
 * trackers whose content is there, and a try to open a gate alarms those of that name. Until
 * InitContentTracking has run there are no trackers, and both events pass without effect.
 */
#include "content/gates/kzr_content_debug_system.h"

namespace Velmora::Content {

KZRContentDebugSystem::KZRContentDebugSystem(ContentGatingSystem& gates, KZRContentDownloader& downloader)
    : m_gates(gates) {
    downloader.OnPackStateChanged.Add(this, &KZRContentDebugSystem::OnPackStateChanged);
    gates.OnTryOpenGate.Add(this, &KZRContentDebugSystem::OnTryOpenGate);
}

void KZRContentDebugSystem::InitContentTracking() {
    m_trackers.clear();
    for (const char* name : {"Root", "WorldBuilder_E1C1_Full", "WorldBuilder_E1C2_Full", "WorldBuilderNewChapter_E2C1",
                             "HiddenObject_ATTIC", "HiddenObject_HARBOUR_MARKET", "HiddenObject_BOAT_SHED"})
        m_trackers.emplace_back(name).StartTracking(DateTime::UtcNow());
    // Content that is there already completes its tracker now, not at the next change.
    OnPackStateChanged();
}

void KZRContentDebugSystem::OnPackStateChanged() {
    for (KZRContentTracker& tracker : m_trackers) {
        if (!tracker.IsComplete() && m_gates.IsThere(tracker.Name())) tracker.Complete(DateTime::UtcNow());
    }
}

void KZRContentDebugSystem::OnTryOpenGate(const std::string& name) {
    for (KZRContentTracker& tracker : m_trackers) {
        if (tracker.Name() == name) tracker.TriggerAlarm(DateTime::UtcNow());
    }
}

}  // namespace Velmora::Content
