/*
 * Decides when a catalogue is obtained and from where: a mock file, the events that ship with the
 * game, or the backend. Whatever the source, the result is staged in the catalogue manager and
 * counts only after UpdateContentDataAndNotify. CompleteInitialisation starts the first request
 * and hooks up the triggers for later ones. m_player ties a running fetch to the player it was
 * started for.
 */
#include "content/dlc/catalog/content_engine_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "content/dlc/catalog/content_engine_log.h"
#include "core/persistence/files/file_system.h"
#include "engine/input/input.h"

namespace Velmora {

using Source = ContentCatalogModel::Source;

ContentEngineService::ContentEngineService(GameManagerService& gameManagerService,
                                           ConnectivityService& connectivityService, TimeService& timeService)
    : m_gameManagerService(gameManagerService),
      m_connectivityService(connectivityService),
      m_timeService(timeService),
      m_contentRequestManager(gameManagerService),
      m_contentCatalogManager(gameManagerService),
      m_contentCatalog(gameManagerService, m_contentRequestManager) {
    // Zero lifts the limit, so the requests of a fetch start at once instead of queueing.
    m_contentRequestManager.MaxRequestSlotsCount = 0;
}

// The handlers capture this, so they must be gone before the service is.
ContentEngineService::~ContentEngineService() {
    engine::Input::FocusEvent().RemoveAll(this);
    m_connectivityService.OnConnectionStatusChanged.RemoveAll(this);
}

engine::Task<> ContentEngineService::CompleteInitialisation() {
    RequestRemoteContentData();
    // The launcher may be entered again.
    engine::Input::FocusEvent().RemoveAll(this);
    m_connectivityService.OnConnectionStatusChanged.RemoveAll(this);
    // Serves both events and ignores a loss of focus or connection. m_refreshEnabled is read when
    // the event comes, so switching it needs no new subscription.
    const auto refresh = [this](bool isBack) {
        if (isBack && m_refreshEnabled) RequestRemoteContentData();
    };
    engine::Input::FocusEvent().Add(this, refresh);
    m_connectivityService.OnConnectionStatusChanged.Add(this, refresh);
    // A copy, because SwitchUser may replace m_fetching during the wait. It is invalid when mock
    // or packaged data was staged without a fetch.
    const engine::Task<> fetching = m_fetching;
    if (fetching.IsValid()) co_await fetching;
}

engine::Task<> ContentEngineService::SwitchUser() {
    ContentEngineLog().Verbose("[ContentEngineService] Switching user...");
    // Raised before the cancellation, so that a Fetch still under way finds another number and
    // drops its catalogue.
    ++m_player;
    m_contentRequestManager.CancelRequests();
    m_contentCatalogManager.ClearCatalogs();
    // Without these two resets the request below could be refused, by the old player's cooldown or
    // by IsFetching.
    m_lastRefreshDateTime = DateTime::k_min;
    m_fetching = {};
    RequestRemoteContentData();
    const engine::Task<> fetching = m_fetching;
    if (fetching.IsValid()) co_await fetching;
}

// The flag stops only the focus and connection triggers; a direct call of RequestRemoteContentData
// still fetches.
void ContentEngineService::DisableAutomaticRefresh() {
    m_refreshEnabled = false;
    m_contentRequestManager.CancelRequests();
}

void ContentEngineService::RequestRemoteContentData() {
    if (IsFetching() || StageMockData()) return;
    const DateTime now = m_timeService.UtcNow();
    if (!Routes::HasBackend()) {
        // Right after construction the stored catalogue lies in staging and the master copy is
        // empty, so staging is the one to build on until the master copy has a source.
        const ContentCatalogModel& known =
            ContentData().DataSource == Source::Remote ? ContentData() : StagingContentData();
        return m_contentCatalogManager.Stage(PackagedEvents::MakeCatalog(known, now));
    }
    const DateTime next = m_lastRefreshDateTime + std::chrono::seconds(RefreshCooldownSeconds);
    // The end of the pause still belongs to it: with 900 seconds and a fetch begun at 12:00:00, a
    // request at exactly 12:15:00 is ignored.
    const bool isCooling = RefreshCooldownSeconds > 0 && now <= next;
    if (!isCooling) {
        m_fetching = Fetch();
        return;
    }
    ContentEngineLog().VerboseFormat(
        "[ContentEngineService] Ignoring the remote refresh request, refresh cooldown still active! Next refresh "
        "available at {0}",
        next.ToText());
}

engine::Task<> ContentEngineService::Fetch() {
    const int player = m_player;
    // The cooldown counts from the start of the fetch, not from its answer. It is stored only on
    // success, so a failed fetch can be repeated at once.
    const DateTime start = m_timeService.UtcNow();
    const auto fetching = m_contentCatalog.Fetch();
    ContentCatalogModel catalog = co_await fetching;
    // Without an answer nothing is known that would be worth a pause.
    if (player != m_player || catalog.DataSource != Source::Remote) co_return;
    m_lastRefreshDateTime = start;
    m_contentCatalogManager.Stage(std::move(catalog));
}

bool ContentEngineService::StageMockData() {
    if (!FileSystem::FileExists(StorageType::Permanent, k_mockServerContentDataFile)) return false;
    const auto text = FileSystem::LoadFile(StorageType::Permanent, k_mockServerContentDataFile);
    try {
        ContentCatalogModel catalog =
            Json::Deserialize<ContentDataStore>(text.value_or(""), k_mockServerContentDataFile).Catalog();
        // The file's own values are overwritten, because only a Remote catalogue of the current
        // player can be promoted.
        catalog.DataSource = Source::Remote;
        catalog.UserId = m_gameManagerService.Id();
        m_contentCatalogManager.Stage(std::move(catalog));
    } catch (const engine::DataError& error) {
        // Nothing is staged then, and what was waiting stays. The caller still gets true and does
        // not turn to the backend.
        ContentEngineLog().ErrorFormat("Exception: {0} - Data: {1}", error.what(), text.value_or(""));
    }
    return true;
}

// Works only without a backend. The change is made on a copy and takes the usual way through
// staging, so it is stored and announced like a fetched catalogue; whatever was waiting in staging
// is replaced.
void ContentEngineService::ChangeEvent(const std::string& contentId, bool (*change)(EventModel&, DateTime)) {
    const EventModel* event = Routes::HasBackend() ? nullptr : ContentData().EventCatalog.Catalog.Find(contentId);
    if (!event) return;
    EventModel changed = *event;
    if (!change(changed, m_timeService.UtcNow())) return;
    ContentCatalogModel catalog = ContentData();
    *catalog.EventCatalog.Catalog.Find(contentId) = std::move(changed);
    m_contentCatalogManager.Stage(std::move(catalog));
    UpdateContentDataAndNotify();
}

std::optional<std::vector<RemoteSettingsBlock>> ContentEngineService::UpdateAndGetBlocks() {
    UpdateContentDataAndNotify();
    // No value means that no catalogue is in force yet, while an empty list means that there is
    // one without settings blocks.
    if (ContentData().DataSource != Source::Remote) return std::nullopt;
    std::vector<RemoteSettingsBlock> blocks;
    for (const auto& [id, entry] : ContentData().OtaCatalog.Catalog) {
        if (entry.Type == OTAModel::k_jsonType) blocks.push_back({entry.JsonData.type, entry.JsonData.payload});
    }
    return blocks;
}

}  // namespace Velmora
