#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/gates/content_gating_system.h"

namespace Velmora::Content {

// For who balances the downloads: notes when the content of some places was there, and when the player first wanted to
// go there.
class KZRContentDebugSystem : public engine::Tracked {
public:
    struct Tracker {
        std::string name;                         // as features ask for it: "HiddenObject_ATTIC"
        std::optional<double> complete, alarmed;  // seconds since the game began

        // "HiddenObject_ATTIC: there after 12 s, wanted after 40 s"
        std::string CreateReportString() const;
    };

    KZRContentDebugSystem(ContentGatingSystem& gates, KZRContentDownloader& downloader);

    const std::vector<Tracker>& Trackers() const { return m_trackers; }

private:
    void OnPackStateChanged();
    void OnTryOpenGate(const std::string& name);

    ContentGatingSystem& m_gates;
    std::vector<Tracker> m_trackers;
};

}  // namespace Velmora::Content
