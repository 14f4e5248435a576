#include "content/gates/kzr_content_debug_system.h"

#include "engine/base/frame_time.h"

namespace Velmora::Content {

namespace {

std::string Say(const char* what, std::optional<double> moment) {
    return moment ? fmt::format("{} after {:.0f} s", what, *moment) : fmt::format("not {} yet", what);
}

}  // namespace

std::string KZRContentDebugSystem::Tracker::CreateReportString() const {
    return fmt::format("{}: {}, {}", name, Say("there", complete), Say("wanted", alarmed));
}

KZRContentDebugSystem::KZRContentDebugSystem(ContentGatingSystem& gates, KZRContentDownloader& downloader)
    : m_gates(gates) {
    for (const char* name : {"Root", "WorldBuilder_E1C1_Full", "WorldBuilder_E1C2_Full", "HiddenObject_ATTIC",
                             "HiddenObject_HARBOUR_MARKET", "HiddenObject_BOAT_SHED"})
        m_trackers.push_back({name, {}, {}});
    downloader.OnPackStateChanged.Add(this, &KZRContentDebugSystem::OnPackStateChanged);
    gates.OnTryOpenGate.Add(this, &KZRContentDebugSystem::OnTryOpenGate);
    OnPackStateChanged();
}

void KZRContentDebugSystem::OnPackStateChanged() {
    for (Tracker& tracker : m_trackers) {
        if (!tracker.complete && m_gates.IsThere(tracker.name)) tracker.complete = engine::Time::RealNow();
    }
}

void KZRContentDebugSystem::OnTryOpenGate(const std::string& name) {
    for (Tracker& tracker : m_trackers) {
        if (tracker.name == name && !tracker.alarmed) tracker.alarmed = engine::Time::RealNow();
    }
}

}  // namespace Velmora::Content
