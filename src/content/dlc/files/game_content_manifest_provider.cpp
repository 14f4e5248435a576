#include "content/dlc/files/game_content_manifest_provider.h"

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_game_dlc_service.h"
#include "backend/transport/back_off.h"
#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/dlc_service.h"
#include "engine/base/frame_time.h"
#include "engine/base/resources.h"

namespace Velmora {

using ListSource = GameContentManifest::Source;

GameContentManifest GameContentManifestProvider::TryLoadFromResources() {
    GameContentManifest manifest;
    const auto text = engine::Resources::Text(k_resource);
    if (!text) return manifest;
    try {
        manifest = Json::Deserialize<GameContentManifest>(*text, k_resource);
        const bool isMock = manifest.version_name == GameContentManifest::k_mockManifestVersion;
        manifest.source = isMock ? ListSource::EmbeddedMock : ListSource::Embedded;
    } catch (const engine::DataError& error) {
        DlcLog().ErrorFormat("[DLCService] The files that ship with the game are not known: {}", error.what());
    }
    return manifest;
}

GameContentManifest GameContentManifestProvider::TryLoadFromDisk(const std::function<bool(const Files&)>& isEnough) {
    GameContentManifest shipped = TryLoadFromResources();
    if (shipped.source == ListSource::EmbeddedMock) return shipped;
    auto cached = ManifestCache::TryLoadFromDisk<GameContentManifest>();
    if (!cached || !isEnough(cached->dlc_manifest_list)) return shipped;
    cached->source = ListSource::RemoteCached;
    return std::move(*cached);
}

engine::Task<> GameContentManifestProvider::Initialise(StartupManifest startupPolicy, ReloadPolicy reloadPolicy,
                                                       std::string contentVersion) {
    m_startupPolicy = startupPolicy;
    m_reloadPolicy = reloadPolicy;
    CurrentContentVersion = std::move(contentVersion);
    m_state = FSMState::Initialise;
    // Everything is in the package.
    if (!Routes::HasBackend() && !engine::Resources::Text(k_resource)) co_return;
    const auto reading = engine::OnWorker([isEnough = IsEnough] { return TryLoadFromDisk(isEnough); });
    const GameContentManifest local = co_await reading;
    const bool hasLocal = local.source != ListSource::None;
    const bool isAlone = local.source == ListSource::EmbeddedMock || !Routes::HasBackend();
    const bool isLocalFirst = hasLocal && (isAlone || startupPolicy == StartupManifest::LocalOverRemote);
    if (isLocalFirst) {
        const auto loading = LoadManifest(local);
        co_await loading;
    }
    if (isAlone) co_return;

    m_state = FSMState::FirstRemoteRequest;
    const auto requesting = RequestManifest();
    const GameContentManifest remote = co_await requesting;
    const bool usesLocal = remote.source == ListSource::None && !isLocalFirst && hasLocal;
    const auto loading = usesLocal ? LoadManifest(local) : CacheAndLoadRemoteManifest(remote);
    co_await loading;
    m_state = FSMState::RefreshRemote;
    // The launcher may be entered again.
    if (!m_refreshing.IsValid()) m_refreshing = KeepRefreshing();
}

engine::Task<GameContentManifest> GameContentManifestProvider::RequestManifest() {
    // A game whose package holds everything has no version to ask for.
    if (CurrentContentVersion.empty()) co_return GameContentManifest();
    const auto service = m_gameManagerService.GameDLCService;
    const auto asking = service->GetDLCManifestDataAsync(CurrentContentVersion, CurrentVariant.platform,
                                                         CurrentVariant.language, CurrentVariant.quality);
    const GameDLCManifestResponse response = co_await asking;
    m_lastRemoteRefreshResult = {response.WasError, response.StatusCode, response.ErrorMessage};
    if (!response.WasError && !response.versionedManifest.allFilesProcessed)
        m_lastRemoteRefreshResult = {true, 0,
                                     "The server has not finished processing all files yet, the manifest is ready but "
                                     "cannot be used. Please retry later."};
    GameContentManifest manifest(response);
    // So answers a server that is still being filled.
    if (!m_lastRemoteRefreshResult.WasError && !IsEnough(manifest.dlc_manifest_list))
        m_lastRemoteRefreshResult = {true, 0, "The server lists too few files for this version of the game."};
    if (m_lastRemoteRefreshResult.WasError) {
        DlcLog().WarnFormat("[DLCService] There has been an error while getting the game content manifest! Error: {0}",
                            m_lastRemoteRefreshResult.ErrorMessage);
        co_return GameContentManifest();
    }
    const GameContentManifest& known = m_currentCachedManifest;
    const bool isNew = manifest.version_name != known.version_name || manifest.updated_at > known.updated_at;
    co_return isNew ? std::move(manifest) : GameContentManifest();
}

engine::Task<> GameContentManifestProvider::CacheAndLoadRemoteManifest(GameContentManifest manifest) {
    if (manifest.source == ListSource::None) co_return;
    DlcLog().VerboseFormat("[DLCService] Caching a new manifest! Versions: {0} > {1}",
                           m_currentCachedManifest.version_name, manifest.version_name);
    m_currentCachedManifest = manifest;
    const bool isWanted =
        m_currentLoadedManifest.source == ListSource::None || m_reloadPolicy == ReloadPolicy::Immediately;
    // The next start asks anew. If it can't, it had better follow the list whose files are here.
    if (!isWanted && m_startupPolicy == StartupManifest::RemoteOverLocal) co_return;
    const auto saving = engine::OnWorker([manifest] { ManifestCache::Save(manifest); });
    co_await saving;
    if (!isWanted) co_return;
    const auto loading = LoadManifest(std::move(manifest));
    co_await loading;
}

engine::Task<> GameContentManifestProvider::LoadManifest(GameContentManifest manifest) {
    DlcLog().VerboseFormat("[DLCService] Loading a new manifest! Version: {0} - Updated: {1} - Source: {2}",
                           manifest.version_name, manifest.updated_at.ToText(), engine::EnumName(manifest.source));
    m_currentCachedManifest = manifest;
    const auto loading = m_dlcService.LoadDLCManifest(manifest.Files());
    co_await loading;
    m_currentLoadedManifest = std::move(manifest);
}

double GameContentManifestProvider::SecondsUntilRefresh() {
    if (!m_gameManagerService.Authenticated() || CurrentContentVersion.empty()) return k_secondsWithoutSession;
    const DateTime now = DateTime::UtcNow();
    const DateTime next =
        BackOffFunctions::FullJitterBackOff(now + std::chrono::seconds(m_minSecondsForRefresh), m_attemptsCount,
                                            m_minSecondsForRefresh, m_maxSecondsForRefresh);
    // The delays are at their longest by then.
    m_attemptsCount = std::min(m_attemptsCount + 1, 16u);
    return TotalSeconds(next - now);
}

engine::Task<> GameContentManifestProvider::KeepRefreshing() {
    while (true) {
        const double next = engine::Time::RealNow() + SecondsUntilRefresh();
        const auto isDue = engine::Until(
            [this, next] { return std::exchange(m_isRefreshDue, false) || engine::Time::RealNow() >= next; });
        co_await isDue;
        try {
            const auto requesting = RequestManifest();
            const GameContentManifest manifest = co_await requesting;
            const auto loading = CacheAndLoadRemoteManifest(manifest);
            co_await loading;
        } catch (const std::exception& error) {
            DlcLog().ErrorFormat("[DLCService] The files of the game could not be looked up: {}", error.what());
        }
    }
}

}  // namespace Velmora
