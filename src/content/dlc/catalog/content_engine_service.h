#pragma once

#include <cstdint>
#include <string>

#include "content/dlc/catalog/content_catalog.h"
#include "content/dlc/catalog/content_catalog_manager.h"
#include "content/dlc/catalog/packaged_events.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "engine/base/task.h"

namespace Velmora {

class ConnectivityService;
class TimeService;

// Knows what the operators offer this player: live events, settings and files. It asks the backend when the game starts
// and when the player or the connection comes back, though not all the time. A fresh catalogue counts as soon as
// somebody asks for it; without a backend the events that ship with the game take its place.
//
//     m_contentEngine.OnDataUpdated().Add(this, [this](const ContentCatalogModel& catalog) { ... });
//     m_contentEngine.UpdateContentDataAndNotify();
class ContentEngineService : public IRemoteSettingsSource, public engine::Tracked {
public:
    ContentEngineService(GameManagerService& gameManagerService, ConnectivityService& connectivityService,
                         TimeService& timeService);
    ~ContentEngineService() override;

    // Ends when the first fetch does.
    engine::Task<> CompleteInitialisation();
    // Forgets the old player's catalogue and fetches the new one's.
    engine::Task<> SwitchUser();

    // Asks the backend, unless it answered a short while ago.
    void RequestRemoteContentData();
    // Lets the fresh catalogue count, and tells everybody. False when there is none.
    bool UpdateContentDataAndNotify() { return m_contentCatalogManager.UpdateMasterCopyAndNotify(); }
    const ContentCatalogModel& ContentData() const { return m_contentCatalogManager.MasterContentData(); }
    const ContentCatalogModel& StagingContentData() const { return m_contentCatalogManager.StagingContentData(); }
    engine::Event<const ContentCatalogModel&>& OnDataUpdated() { return m_contentCatalogManager.OnMasterDataUpdated; }

    // Both for the time of a level, whose frames belong to the board.
    void EnableAutomaticRefresh() { m_refreshEnabled = true; }
    void DisableAutomaticRefresh();
    bool IsAutomaticRefreshEnabled() const { return m_refreshEnabled; }

    // The player visits an event: one that ships with the game and waited for him ends some days from now. Nothing
    // changes when it has its end already.
    void EnterEvent(const std::string& contentId) { ChangeEvent(contentId, &PackagedEvents::Enter); }
    // Its time has run out for him: it stays over even if the next start can't tell the time.
    void LeaveEvent(const std::string& contentId) { ChangeEvent(contentId, &PackagedEvents::Leave); }

    // The media types of all events that the game can show; to be set before the first fetch.
    void SetEventsAcceptHeader(std::string header) { m_contentCatalog.EventsAcceptHeader = std::move(header); }
    std::uint32_t RefreshCooldownSeconds = 900;  // 0: none
    std::size_t QueuedRequestsCount() const { return m_contentRequestManager.QueuedRequestsCount(); }
    std::size_t ActiveRequestsCount() const { return m_contentRequestManager.ActiveRequestsCount(); }

    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override;

private:
    static constexpr const char* k_mockServerContentDataFile = "MockServerContentEngineData.json";

    bool IsFetching() const { return m_fetching.IsValid() && !m_fetching.IsDone(); }
    engine::Task<> Fetch();
    void ChangeEvent(const std::string& contentId, bool (*change)(EventModel& event, DateTime now));
    // True when a tester's file takes the backend's place, even if it is broken.
    bool StageMockData();

    GameManagerService& m_gameManagerService;
    ConnectivityService& m_connectivityService;
    TimeService& m_timeService;
    ContentRequestManager m_contentRequestManager;
    ContentCatalogManager m_contentCatalogManager;
    ContentCatalog m_contentCatalog;
    DateTime m_lastRefreshDateTime;
    engine::Task<> m_fetching;
    int m_player = 0;  // grows with each switch
    bool m_refreshEnabled = true;
};

}  // namespace Velmora
