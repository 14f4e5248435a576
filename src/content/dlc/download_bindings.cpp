/*
 * Registers the download services and the steps that bring them up at startup, and pauses the
 * automatic content refresh for MatchGame. BindDownloads makes the content engine the source of
 * the settings, then adds startup work that completes the engine, refreshes the settings or
 * switches the user, and initialises the file service. A flag shared by a listener and a startup
 * step decides between refreshing and switching.
 */
#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "content/dlc/files/kzr_dlc_service_initializer.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// While a level is played nothing is fetched that can wait.
class RefreshPause {
public:
    // The pause lasts exactly as long as this object; copying is ruled out because a second
    // destructor would end it too early.
    explicit RefreshPause(ContentEngineService& contentEngine) : m_contentEngine(contentEngine) {
        contentEngine.DisableAutomaticRefresh();
    }
    ~RefreshPause() { m_contentEngine.EnableAutomaticRefresh(); }
    RefreshPause(const RefreshPause&) = delete;
    RefreshPause& operator=(const RefreshPause&) = delete;

private:
    ContentEngineService& m_contentEngine;
};

void PauseRefreshInLevels(engine::Container& container) { container.Single<RefreshPause>().AtStart(); }

void BindDownloads(engine::Container& container) {
    container.Single<ContentEngineService>();
    auto& contentEngine = container.Get<ContentEngineService>();
    auto& settings = container.Get<RemoteSettingsService>();
    settings.SetSource(contentEngine);

    // Shared, because the listener and the startup step both use it after this function has
    // returned. The |= keeps an earlier true when a later switch reports false.
    const auto hasSwitched = std::make_shared<bool>(false);
    container.Get<GameManagerService>().OnSwitchedPlayer.Add(
        &contentEngine, [hasSwitched](bool isAnother) { *hasSwitched |= isAnother; });

    auto& work = container.Get<StartupWork>();
    work.At("ContentEngineServiceCompleteInitialisation",
            [&contentEngine] { return contentEngine.CompleteInitialisation(); });
    work.At("RemoteSettingsServiceCompleteInit", [hasSwitched, &contentEngine, &settings]() -> engine::Task<> {
        // Reading the flag also clears it, so a later run refreshes the settings again unless
        // another switch has come in between.
        if (!std::exchange(*hasSwitched, false)) {
            settings.RefreshSettingsFromContentEngine();
            co_return;
        }
        // The new player's settings count from his next start on.
        const engine::Task<> switching = contentEngine.SwitchUser();
        co_await switching;
    });

    container
        .Single<DLCService>([&contentEngine](engine::Container& services) {
            // The listener keeps the raw pointer. It stays valid when the unique_ptr is handed
            // over, since only the ownership moves and not the service.
            auto files = std::make_unique<DLCService>(services.Get<GameManagerService>(), contentEngine);
            auto& lineChanged = services.Get<ConnectivityService>().OnConnectionStatusChanged;
            lineChanged.Add(files.get(), [service = files.get()](bool isBack) {
                if (isBack) service->TryFailedDownloadsAgain();
            });
            return files;
        })
        .AtStart();
    container.Single<KZRDLCServiceInitializer>();
    // The initializer is fetched from the container only when this step runs, not while the
    // bindings are made.
    work.At("InitializeDLCService", [&container] { return container.Get<KZRDLCServiceInitializer>().Initialize(); });
}

}  // namespace

REGISTER_INSTALLER(MatchGame, PauseRefreshInLevels);
REGISTER_INSTALLER(Project, BindDownloads);

}  // namespace Velmora
