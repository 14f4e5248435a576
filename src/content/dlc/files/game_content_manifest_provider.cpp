/*
 * Decides which list of the game's own files is in use, and replaces it when the backend has a
 * newer one. Initialise goes on with what the device knows, asks the backend, or does both, and
 * then starts KeepRefreshing. Both send what RequestManifest brings to Learn, which stores it and,
 * if it is wanted now, lets LoadBest choose and LoadManifest hand the choice to the DLCService. A
 * list whose source is None means "nothing" on this whole path. Work on m_lists is done on workers
 * and awaited before the next step, since the lists have no lock here.
 */
#include "content/dlc/files/game_content_manifest_provider.h"

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_game_dlc_service.h"
#include "backend/transport/back_off.h"
#include "content/dlc/files/dlc_log.h"
#include "content/dlc/files/dlc_service.h"
#include "engine/base/frame_time.h"

namespace Velmora {

using ListSource = GameContentManifest::Source;

engine::Task<> GameContentManifestProvider::Initialise(StartupManifest startupPolicy, ReloadPolicy reloadPolicy,
                                                       std::string contentVersion) {
    m_startupPolicy = startupPolicy;
    m_reloadPolicy = reloadPolicy;
    CurrentContentVersion = std::move(contentVersion);
    m_state = FSMState::Initialise;
    // Everything is in the package.
    if (!Routes::HasBackend() && !KnownLists::DoesAnyShip()) co_return;
    if (m_currentLoadedManifest.source != ListSource::None) {
        // The launcher was entered again, and the game knows the packs by now.
        const auto looking = LoadManifest(m_currentLoadedManifest);
        // LoadManifest works on a copy, so it can be given the very member that it assigns at its
        // end. The backend isn't asked here.
        co_await looking;
        m_state = FSMState::RefreshRemote;
        co_return;
    }
    // The version is copied into the lambda because CurrentContentVersion is public and may change
    // while the worker reads.
    const auto reading = engine::OnWorker(
        [version = CurrentContentVersion] { return std::make_shared<KnownLists>(KnownLists::Read(version)); });
    m_lists = co_await reading;
    // With a mock list or without a backend there is nothing to wait for, so the local choice is
    // loaded whatever the policy says. The state then stays at Initialise and no refreshing
    // starts.
    const bool isAlone = m_lists->Shipped().source == ListSource::EmbeddedMock || !Routes::HasBackend();
    if (isAlone || startupPolicy == StartupManifest::LocalOverRemote) {
        const auto loading = LoadBest();
        co_await loading;
    }
    if (isAlone) co_return;

    m_state = FSMState::FirstRemoteRequest;
    const auto requesting = RequestManifest();
    const GameContentManifest remote = co_await requesting;
    const auto learning = Learn(remote);
    co_await learning;
    // Nothing is in use yet when the local lists were skipped or gave nothing, and the backend
    // failed or had nothing of use. Then what the device knows has to do.
    if (m_currentLoadedManifest.source == ListSource::None) {
        const auto loading = LoadBest();
        co_await loading;
    }
    m_state = FSMState::RefreshRemote;
    // A second loop would double the requests, so one that was started before is kept.
    if (!m_refreshing.IsValid()) m_refreshing = KeepRefreshing();
}

engine::Task<GameContentManifest> GameContentManifestProvider::RequestManifest() {
    // A game whose package holds everything has no version to ask for.
    if (CurrentContentVersion.empty()) co_return GameContentManifest();
    // Kept for the whole request: the answer must carry the version that was asked for, even if
    // the member changes in the meantime.
    const std::string version = CurrentContentVersion;
    const auto service = m_gameManagerService.GameDLCService;
    const auto asking = service->GetDLCManifestDataAsync(version, CurrentVariant.platform, CurrentVariant.language,
                                                         CurrentVariant.quality);
    const GameDLCManifestResponse response = co_await asking;
    m_lastRemoteRefreshResult = {response.WasError, response.StatusCode, response.ErrorMessage};
    // An unfinished list counts as an error with status code 0, though the request itself
    // succeeded.
    if (!response.WasError && !response.versionedManifest.allFilesProcessed)
        m_lastRemoteRefreshResult = {true, 0,
                                     "The server has not finished processing all files yet, the manifest is ready but "
                                     "cannot be used. Please retry later."};
    GameContentManifest manifest(response);
    manifest.version_name = version;  // by which it was found
    const auto examining = engine::OnWorker(
        [lists = m_lists, manifest] { return std::pair(lists->IsWhole(manifest), lists->IsOfUse(manifest)); });
    const auto [isWhole, isOfUse] = co_await examining;
    // So answers a server that is still being filled.
    if (!m_lastRemoteRefreshResult.WasError && !isWhole)
        m_lastRemoteRefreshResult = {true, 0, "The server lists too few files for this version of the game."};
    if (m_lastRemoteRefreshResult.WasError) {
        DlcLog().WarnFormat("[DLCService] There has been an error while getting the game content manifest! Error: {0}",
                            m_lastRemoteRefreshResult.ErrorMessage);
        co_return GameContentManifest();
    }
    const GameContentManifest& known = m_currentCachedManifest;
    // Known means the same version and no later date. If the known list is of 10:00, an answer of
    // 10:00 is dropped and one of 10:05 goes on; another version name is never known. Dropping it
    // leaves the last result without an error.
    const bool isKnown = manifest.version_name == known.version_name && manifest.updated_at <= known.updated_at;
    if (isKnown || !isOfUse) co_return GameContentManifest();
    co_return manifest;
}

engine::Task<> GameContentManifestProvider::Learn(GameContentManifest manifest) {
    if (manifest.source == ListSource::None) co_return;
    DlcLog().VerboseFormat("[DLCService] Caching a new manifest! Versions: {0} > {1}",
                           m_currentCachedManifest.version_name, manifest.version_name);
    // Remembered before anything is decided, so that the next request doesn't bring the same list
    // as new.
    m_currentCachedManifest = manifest;
    const bool isWanted =
        m_currentLoadedManifest.source == ListSource::None || m_reloadPolicy == ReloadPolicy::Immediately;
    // The next start asks anew.
    if (!isWanted && m_startupPolicy == StartupManifest::RemoteOverLocal) co_return;
    const auto saving = engine::OnWorker([lists = m_lists, manifest] { lists->Learn(manifest); });
    co_await saving;
    // With NextSession and LocalOverRemote the list is only stored now; the next start finds it
    // among the known ones.
    if (!isWanted) co_return;
    // The new list isn't loaded directly, because the choice may keep packs that are installed
    // until the newer ones have come.
    const auto loading = LoadBest();
    co_await loading;
}

engine::Task<> GameContentManifestProvider::LoadBest() {
    const auto choosing = engine::OnWorker([lists = m_lists] { return lists->Choose(); });
    const GameContentManifest best = co_await choosing;
    if (best.source == ListSource::None) co_return;
    // Without a learned list the chosen one becomes the measure by which RequestManifest tells
    // news from what is known.
    if (m_currentCachedManifest.source == ListSource::None) m_currentCachedManifest = best;
    const auto loading = LoadManifest(best);
    co_await loading;
}

engine::Task<> GameContentManifestProvider::LoadManifest(GameContentManifest manifest) {
    DlcLog().VerboseFormat("[DLCService] Loading a new manifest! Version: {0} - Updated: {1} - Source: {2}",
                           manifest.version_name, manifest.updated_at.ToText(), engine::EnumName(manifest.source));
    const auto loading = m_dlcService.LoadDLCManifest(manifest.Files());
    co_await loading;
    // Set only once the catalog has taken the files, so until then ManifestSource tells of the
    // list before.
    m_currentLoadedManifest = std::move(manifest);
}

// Without a session or a version the wait is 5 seconds and the count of attempts stays. Otherwise
// the count grows by one with each call, up to 16, after successes as well as failures.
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
        // RefreshNow ends the wait early. Reading the flag clears it, so several calls during one
        // wait give one request, while a call during the request itself ends the next wait at
        // once.
        const auto isDue = engine::Until(
            [this, next] { return std::exchange(m_isRefreshDue, false) || engine::Time::RealNow() >= next; });
        co_await isDue;
        // An exception that got out would end the loop, and with it the refreshing; caught here,
        // it costs one round.
        try {
            const auto requesting = RequestManifest();
            const GameContentManifest manifest = co_await requesting;
            const auto learning = Learn(manifest);
            co_await learning;
        } catch (const std::exception& error) {
            DlcLog().ErrorFormat("[DLCService] The files of the game could not be looked up: {}", error.what());
        }
    }
}

}  // namespace Velmora
