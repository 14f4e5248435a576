/*
 * Hands the files named by the content catalogue to a load function given from outside. Initialise
 * loads once, from the catalogue when its data is remote and otherwise from the manifest cached on
 * disk, and then follows each update of the catalogue. With a backend, every manifest made from a
 * catalogue is also saved, which is what the cached path reads later.
 */
#pragma once

#include "backend/client/game_manager_service.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "content/dlc/files/dlc_manifest.h"
#include "engine/base/task.h"

namespace Velmora {

// Lists the files that the operators' catalogue speaks of, anew with each catalogue: those over the air, or those of
// the live events.
template <class Manifest>
class CatalogManifestProvider : public engine::Tracked {
public:
    using Load = std::function<engine::Task<>(DLCManifest)>;

    CatalogManifestProvider(ContentEngineService& contentEngine, GameManagerService& gameManagerService, Load load)
        : m_contentEngine(contentEngine), m_gameManagerService(gameManagerService), m_load(std::move(load)) {}
    // The handler holds a bare this, so it has to be gone before the object is.
    ~CatalogManifestProvider() override { m_contentEngine.OnDataUpdated().RemoveAll(this); }
    CatalogManifestProvider(const CatalogManifestProvider&) = delete;
    CatalogManifestProvider& operator=(const CatalogManifestProvider&) = delete;

    bool IsInitialised() const { return m_isInitialised; }

    engine::Task<> Initialise() {
        // Unsubscribing first keeps the notification on the next line from starting a load of its
        // own, and keeps a repeated Initialise from subscribing twice.
        m_contentEngine.OnDataUpdated().RemoveAll(this);
        m_contentEngine.UpdateContentDataAndNotify();
        const ContentCatalogModel& catalog = m_contentEngine.ContentData();
        const bool isRemote = catalog.DataSource == ContentCatalogModel::Source::Remote;
        const auto loading = isRemote ? LoadFrom(catalog) : LoadFromCache();
        co_await loading;
        m_contentEngine.OnDataUpdated().Add(this,
                                            [this](const ContentCatalogModel& fresh) { LoadFrom(fresh).Forget(); });
        m_isInitialised = true;
    }

private:
    // This is no coroutine: the catalogue is read before the task is returned, so the reference
    // needn't outlive the call.
    engine::Task<> LoadFrom(const ContentCatalogModel& catalog) {
        Manifest manifest(catalog);
        // What ships with the game is there at every start.
        if (Routes::HasBackend()) engine::OnWorker([manifest] { ManifestCache::Save(manifest); }).Forget();
        return m_load(manifest.Files());
    }
    engine::Task<> LoadFromCache() {
        const auto reading = engine::OnWorker(&ManifestCache::TryLoadFromDisk<Manifest>);
        const std::optional<Manifest> cached = co_await reading;
        // A cache written for another player is ignored. The load function runs even so, with the
        // files of an empty manifest.
        const bool isOwn = cached && cached->userId == m_gameManagerService.Id();
        const auto loading = m_load(isOwn ? cached->Files() : Manifest().Files());
        co_await loading;
    }

    ContentEngineService& m_contentEngine;
    GameManagerService& m_gameManagerService;
    const Load m_load;
    bool m_isInitialised = false;
};

}  // namespace Velmora
