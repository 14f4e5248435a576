#include "backend/client/backend_bindings.h"

#include "backend/client/backend_consent_page.h"
#include "backend/client/backend_settings.h"
#include "backend/client/conflict_backend.h"
#include "backend/client/game_manager_bridge.h"
#include "backend/client/game_manager_service.h"
#include "backend/client/parting_uploads.h"
#include "backend/services/progress/gm_player_state_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/connectivity_service.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/utils/startup_work.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {

using engine::Container;

namespace {

// The backend hears of saves that were made without it, and never of one player's in the name of another.
void GuideSaves(Container& container) {
    auto& controller = container.Get<PlayerStateController>();
    CloudSaves& saves = controller.Cloud();
    auto& root = container.Get<GameManagerService>();
    container.Get<GameManagerBridge>().OnConnected.Add(&saves, [&saves] { saves.OnSaveWritten(false); });
    root.OnSwitchingPlayer.Add(&saves, [&saves] { saves.SetSocialLinkingInProgress(true, false); });
    root.OnSwitchedPlayer.Add(&saves, [&saves, &controller](bool isAnother) {
        saves.SetSocialLinkingInProgress(false, isAnother);
        if (isAnother) controller.StopSaving();
    });
}

// Both ask the backend, and neither needs the other's answer; the next step waits for the player.
engine::Task<> AskForPlayerAndTime(Container& container) {
    container.Get<GameManagerBridge>().WaitForGameManagerServiceConnection().Forget();
    const auto asking = container.Get<TimeService>().CompleteInitialisation();
    const auto isOver = engine::Until(
        [asking, &requests = container.Get<RouteDispatcher>()] { return asking.IsDone() || requests.IsTooLate(); });
    co_await isOver;
}

engine::Task<> WaitForPlayer(Container& container) {
    const auto connecting = container.Get<GameManagerBridge>().WaitForGameManagerServiceConnection();
    co_await connecting;
    // By the time it is needed the answer has come, even from a slow backend.
    const auto& root = container.Get<GameManagerService>();
    if (root.AuthenticatedAndOnline()) root.PlayerStateService->AskAhead();
}

void SupplyStartupWork(Container& container) {
    auto& work = container.Get<StartupWork>();
    work.CallAt("InitialiseConnectivityService", [&container] {
        auto& bridge = container.Get<GameManagerBridge>();
        auto& statusChanged = container.Get<ConnectivityService>().OnConnectionStatusChanged;
        // The launcher may be entered again.
        statusChanged.RemoveAll(&bridge);
        statusChanged.Add(&bridge, &GameManagerBridge::OnConnectionStatusChanged);
        // A backend that is slow or ill must not keep anybody from playing.
        container.Get<GameManagerService>().Hurry();
    });
    work.At("InitialiseTimeService", [&container] { return AskForPlayerAndTime(container); });
    container.Get<GameManagerBridge>().OnConnected.Add(&container.Get<TimeService>(), &TimeService::AskUnlessKnown);
    work.At("GameManagerSetup", [&container] { return WaitForPlayer(container); });
    // The title, or home where there is none. What the player does there himself takes as long as it takes.
    work.CallAt("BeginSocial", [&container] { container.Get<GameManagerService>().TakeTime(); });
}

}  // namespace

void BindBackend(Container& container) {
    container.Single<BackendSettings>(
        [](Container&) { return std::make_unique<BackendSettings>(BackendSettings::Load()); });
    const auto& settings = container.Get<BackendSettings>();
    settings.Apply();
    container.Single<ConnectivityService>([](Container&) { return std::make_unique<ConnectivityService>(); });
    container
        .Single<TimeService>([](Container& services) {
            return std::make_unique<TimeService>(services.Get<ConnectivityService>(),
                                                 services.Get<IGMConfigProvider>().GameCode());
        })
        .As<ITrustedClock>();
    container
        .Single<GameManagerService>([](Container& services) {
            const GameManagerService::Records records{services.Get<PlayerStateController>().Record(),
                                                      &services.Get<ConsentRecords>()};
            return std::make_unique<GameManagerService>(services.Get<IGMConfigProvider>(),
                                                        services.Get<ConnectivityService>(),
                                                        services.Get<TimeService>(), records);
        })
        .As<IBackendIdentity>();
    container.Single<GameManagerBridge>();
    container.Single<ConflictBackend>().As<IConflictBackend>();

    auto& root = container.Get<GameManagerService>();
    container.Instance<IPlayerStateBackend>(*root.PlayerStateService);
    container.Instance<IInventorySource>(*root.InventoryService);
    container.Instance(root.Dispatcher());
    container.Instance(root.Answers());
    container.Get<GdprService>().SetDestinations(Routes::HasBackend(), !settings.reports.empty());
    GuideSaves(container);
    // Without a backend the start-up has no steps for it: the client goes offline here and now.
    if (!Routes::HasBackend()) return container.Get<GameManagerBridge>().ConnectGameManagerService().Forget();
    SupplyStartupWork(container);
    container.Single<PartingUploads>().AtStart();
    container.Single<BackendConsentPage>().As<IConsentPage>();
}

}  // namespace Velmora
