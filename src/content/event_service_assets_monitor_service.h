#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/container.h"
#include "engine/base/frame_time.h"

namespace Velmora::Content {

// The downloads of live events, and the service that shows events once they are complete.
class IEventAssets {
public:
    virtual ~IEventAssets() = default;
    // The events that there are now; their downloads become urgent.
    virtual void Update(const std::vector<std::string>& eventIds) = 0;
    virtual bool AllAssetsInstalledForEvent(const std::string& eventId) const = 0;
    virtual void RefreshEventsFromContentEngine() = 0;
};

// Tells the live events when one more of them has everything that it shows. Looks every two seconds until all have.
class EventServiceAssetsMonitorService : public engine::IUpdatable {
public:
    static constexpr float k_timerPeriod = 2;

    explicit EventServiceAssetsMonitorService(IEventAssets& assets) : m_assets(assets) {}

    // To be called with the events of every new catalog.
    void OnContentEngineDataUpdated(std::vector<std::string> eventIds) {
        m_downloadedEventIDs.clear();
        m_eventIDs = std::move(eventIds);
        m_assets.Update(m_eventIDs);
        m_requestCheckEventDownloadState = true;
        m_periodTimer = k_timerPeriod;
    }

    void Update() override {
        if (!m_requestCheckEventDownloadState) return;
        m_periodTimer -= engine::Time::UnscaledDelta();
        if (m_periodTimer > 0) return;
        m_periodTimer = k_timerPeriod;
        CheckForAssetChanges();
    }

private:
    void CheckForAssetChanges() {
        m_requestCheckEventDownloadState = false;
        bool isAnyNew = false;
        for (const auto& eventId : m_eventIDs) {
            if (m_downloadedEventIDs.contains(eventId)) continue;
            const bool isComplete = m_assets.AllAssetsInstalledForEvent(eventId);
            if (isComplete) m_downloadedEventIDs.insert(eventId);
            isAnyNew |= isComplete;
            m_requestCheckEventDownloadState |= !isComplete;
        }
        if (isAnyNew) m_assets.RefreshEventsFromContentEngine();
    }

    IEventAssets& m_assets;
    std::vector<std::string> m_eventIDs;
    std::set<std::string> m_downloadedEventIDs;
    bool m_requestCheckEventDownloadState = false;
    float m_periodTimer = 0;
};

}  // namespace Velmora::Content
