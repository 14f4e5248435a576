#pragma once

#include <memory>
#include <string>

#include "content/dlc/files/known_lists.h"
#include "engine/base/task.h"

namespace Velmora {

class DLCService;
class GameManagerService;

// Follows one of the lists of the game's own files, as the KnownLists choose: the backend's, an earlier one, or the one
// that ships with the game. Afterwards it asks for a newer one now and then.
class GameContentManifestProvider {
public:
    // What happens with a newer list while one is in use.
    enum class ReloadPolicy { NextSession, Immediately };
    // Whose list counts at the start.
    enum class StartupManifest { RemoteOverLocal, LocalOverRemote };
    enum class FSMState { None = -1, Initialise, FirstRemoteRequest, RefreshRemote };
    struct RemoteRefreshResult {
        bool WasError = false;
        int StatusCode = 0;
        std::string ErrorMessage;
    };
    // Codes that narrow the list; empty ones don't.
    struct Variant {
        std::string platform, language, quality;
    };

    GameContentManifestProvider(DLCService& dlcService, GameManagerService& gameManagerService)
        : m_dlcService(dlcService), m_gameManagerService(gameManagerService) {}

    // Ends as soon as a list is in use, or none can be had.
    engine::Task<> Initialise(StartupManifest startupPolicy, ReloadPolicy reloadPolicy, std::string contentVersion);

    // Somebody waits for a list.
    void RefreshNow() { m_isRefreshDue = true; }

    FSMState State() const { return m_state; }
    GameContentManifest::Source ManifestSource() const { return m_currentLoadedManifest.source; }
    const RemoteRefreshResult& LastRemoteRefreshResult() const { return m_lastRemoteRefreshResult; }
    void SetMinSecondsForManifestRefresh(std::int64_t seconds) { m_minSecondsForRefresh = Clamped(seconds); }
    void SetMaxSecondsForManifestRefresh(std::int64_t seconds) { m_maxSecondsForRefresh = Clamped(seconds); }

    std::string CurrentContentVersion;
    Variant CurrentVariant;

private:
    static constexpr std::int64_t k_secondsWithoutSession = 5;

    static std::int64_t Clamped(std::int64_t seconds) { return std::clamp<std::int64_t>(seconds, 1, 3600); }
    // An empty list when there is nothing new.
    engine::Task<GameContentManifest> RequestManifest();
    engine::Task<> Learn(GameContentManifest manifest);
    // What this device can go on with now.
    engine::Task<> LoadBest();
    engine::Task<> LoadManifest(GameContentManifest manifest);
    engine::Task<> KeepRefreshing();
    double SecondsUntilRefresh();

    DLCService& m_dlcService;
    GameManagerService& m_gameManagerService;
    FSMState m_state = FSMState::None;
    StartupManifest m_startupPolicy = StartupManifest::RemoteOverLocal;
    ReloadPolicy m_reloadPolicy = ReloadPolicy::NextSession;
    RemoteRefreshResult m_lastRemoteRefreshResult;
    std::int64_t m_minSecondsForRefresh = 120, m_maxSecondsForRefresh = 480;
    std::uint32_t m_attemptsCount = 0;
    bool m_isRefreshDue = false;
    std::shared_ptr<KnownLists> m_lists;          // one worker at a time
    GameContentManifest m_currentCachedManifest;  // the newest one known
    GameContentManifest m_currentLoadedManifest;  // the one in use
    engine::Task<> m_refreshing;
};

}  // namespace Velmora
