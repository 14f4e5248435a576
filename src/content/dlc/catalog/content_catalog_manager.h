#pragma once

#include <string>

#include "content/dlc/catalog/content_catalog_model.h"
#include "core/persistence/datastores/data_store_manager.h"

namespace Velmora {

class GameManagerService;

// Where the catalogue that counts lies on the device.
class ContentDataStore : public DataStoreBase {
public:
    const Velmora::ContentCatalogModel& Catalog() const { return m_contentCatalogModel; }
    Velmora::ContentCatalogModel& Change() { return m_contentCatalogModel; }

private:
    Velmora::ContentCatalogModel m_contentCatalogModel;
    DESCRIBE(ContentDataStore, (), m_contentCatalogModel)
};

// Keeps two copies of the catalogue: the one that the game goes by, and a fresh one that waits until somebody is ready
// for it. What the fresh one could not tell stays as it was.
class ContentCatalogManager {
public:
    explicit ContentCatalogManager(GameManagerService& gameManagerService);

    engine::Event<const ContentCatalogModel&> OnMasterDataUpdated;

    const ContentCatalogModel& MasterContentData() const { return m_masterContentDataStore->Catalog(); }
    const ContentCatalogModel& StagingContentData() const { return m_stagingContentData; }
    void Stage(ContentCatalogModel catalog) { m_stagingContentData = std::move(catalog); }
    // False when there is nothing fresh for this player.
    bool UpdateMasterCopyAndNotify();
    // For another player.
    void ClearCatalogs();
    // Another player's device would find nothing.
    static void DeleteContentDataStore();

private:
    void LoadContentDataStore();
    void CommitChanges();

    GameManagerService& m_gameManagerService;
    DataStoreManager m_dataStoreManager;
    ContentDataStore* m_masterContentDataStore = nullptr;
    ContentCatalogModel m_stagingContentData;
    std::string m_stored;  // as it lies on the disk
};

}  // namespace Velmora
