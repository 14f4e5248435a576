/*
 * Holds the catalogue in force and the one waiting to replace it, and writes the former to the
 * device when its text has changed. A catalogue comes in through Stage, or from the device at
 * construction, and takes effect in UpdateMasterCopyAndNotify, which merges, stores and then
 * notifies. Both copies carry a player's id, so that one player's entries are not promoted for
 * another.
 */
#include "content/dlc/catalog/content_catalog_manager.h"

#include "backend/client/game_manager_service.h"
#include "content/dlc/catalog/content_engine_log.h"

namespace Velmora {

using Source = ContentCatalogModel::Source;

ContentCatalogManager::ContentCatalogManager(GameManagerService& gameManagerService)
    : m_gameManagerService(gameManagerService) {
    LoadContentDataStore();
    // It goes the way of a fresh one, so that everybody hears of it.
    m_stagingContentData =
        std::exchange(m_masterContentDataStore->Change(), ContentCatalogModel(gameManagerService.Id()));
}

void ContentCatalogManager::LoadContentDataStore() {
    m_masterContentDataStore = &m_dataStoreManager.RegisterDeviceStorage<ContentDataStore>();
    const std::string player = m_gameManagerService.Id();
    if (MasterContentData().UserId != player) {
        m_dataStoreManager.Delete<ContentDataStore>();
        m_masterContentDataStore = &m_dataStoreManager.RegisterDeviceStorage<ContentDataStore>();
        m_masterContentDataStore->Change().UserId = player;
    }
    // Taken before the constructor empties the master copy, so that promoting the loaded catalogue
    // unchanged writes nothing.
    m_stored = Json::Serialize(MasterContentData());
}

void ContentCatalogManager::CommitChanges() {
    std::string text = Json::Serialize(MasterContentData());
    if (text == m_stored) return;
    m_dataStoreManager.Commit<ContentDataStore>();
    m_stored = std::move(text);
}

bool ContentCatalogManager::UpdateMasterCopyAndNotify() {
    const std::string player = m_gameManagerService.Id();
    if (m_stagingContentData.DataSource != Source::Remote || m_stagingContentData.UserId != player) return false;
    // Staging is left with Source::None, so a second call returns false until something is staged
    // again.
    ContentCatalogModel fresh = std::exchange(m_stagingContentData, ContentCatalogModel(player));
    ContentCatalogModel& master = m_masterContentDataStore->Change();
    master.DataSource = fresh.DataSource;
    master.UserId = fresh.UserId;
    if (!fresh.OtaCatalog.RequestFailed) master.OtaCatalog = std::move(fresh.OtaCatalog);

    EventCatalogModel events;
    // The fresh list decides which events remain. If A and B are known, and the fresh list has B
    // failed, C complete and D failed, the result is the old B and the new C.
    for (auto& [id, event] : fresh.EventCatalog.Catalog) {
        EventModel* known = master.EventCatalog.Catalog.Find(id);
        if (!event.RequestFailed) events.Catalog.emplace(id, std::move(event));
        else if (known) events.Catalog.emplace(id, std::move(*known));
    }
    master.EventCatalog = std::move(events);
    CommitChanges();
    ContentEngineLog().Verbose("[ContentEngineService] Content data updated, notifying the subscribers...");
    OnMasterDataUpdated(MasterContentData());
    return true;
}

// The service must report the new player's id by now. Subscribers are not told.
void ContentCatalogManager::ClearCatalogs() {
    const std::string player = m_gameManagerService.Id();
    m_masterContentDataStore->Change() = ContentCatalogModel(player);
    CommitChanges();
    m_stagingContentData = ContentCatalogModel(player);
}

void ContentCatalogManager::DeleteContentDataStore() {
    DataStoreManager stores;
    stores.RegisterDeviceStorage<ContentDataStore>();
    stores.Delete<ContentDataStore>();
}

}  // namespace Velmora
