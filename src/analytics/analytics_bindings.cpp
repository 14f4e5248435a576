/*
 * Binds the session tracker and the performance monitors, and connects them to the app's life and
 * to the adverts. Launching, pausing, resuming and closing arrive as signals on the bus and are
 * passed to SessionTracker, with the load measurements paused and resumed alongside. A change of
 * player goes the same way as a launch.
 */
#include "analytics/analytics_bindings.h"

#include "analytics/performance_monitor.h"
#include "analytics/session_prerequisites.h"
#include "analytics/session_tracker.h"
#include "analytics/signals/declare_signals.h"
#include "core/lifecycle/app_signals.h"
#include "core/utils/startup_work.h"
#include "economy/player/player.h"
#include "progression/prerequisite_provider.h"

namespace Velmora {

using engine::Container;
using namespace Core::Analytics::Signals;

namespace {

void FollowLaunches(Container& container) {
    auto& sessions = container.Get<SessionTracker>();
    sessions.OnAppLaunched();
    auto& saving = container.Get<PlayerProvider>().Player().OnStartUpdatingLocalSaveData;
    // Runs at launch and again at ReInitDataModels, perhaps on the same player object; without the
    // removal MarkSeen would then be called twice for each save.
    saving.RemoveAll(&sessions);
    saving.Add(&sessions, &SessionTracker::MarkSeen);
}

void BindSessions(Container& container) {
    container.Single<SessionTracker>();
    auto& bus = container.Get<engine::SignalBus>();
    bus.Subscribe<AppLaunchedSignal>(&container, [&container](const auto&) { FollowLaunches(container); });
    // Another player has taken the place of the last one: his visit begins now.
    container.Get<StartupWork>().CallAt("ReInitDataModels", [&container] { FollowLaunches(container); });
    bus.Subscribe<AppResumedSignal>(&container, [&container](const auto&) {
        // Takes back the PauseAllLoads that onLeft made.
        container.Get<PerformanceMonitor>().Loads().ResumeAllLoads();
        container.Get<SessionTracker>().OnAppResumed();
    });
    // Shared by pausing and closing, so an app that is paused and then closed reaches OnAppLeft
    // twice.
    const auto onLeft = [&container](const auto&) {
        container.Get<PerformanceMonitor>().Loads().PauseAllLoads();
        container.Get<SessionTracker>().OnAppLeft();
    };
    bus.Subscribe<AppPausedSignal>(&container, onLeft);
    bus.Subscribe<AppClosedSignal>(&container, onLeft);
    // These four are fired by STUAdvertisementService. It fires AdClickedSignal too, which the
    // tracker isn't given here.
    bus.Handle<AdAvailableSignal>(container, &SessionTracker::OnAdAvailable);
    bus.Handle<AdUnavailableSignal>(container, &SessionTracker::OnAdUnavailable);
    bus.Handle<AdShownSignal>(container, &SessionTracker::OnAdShown);
    bus.Handle<AdSeenSignal>(container, &SessionTracker::OnAdSeen);
}

}  // namespace

void BindAnalytics(Container& container) {
    // Comes before BindSessions, which attaches its handlers to the same bus.
    DeclareAnalyticsSignals(container.Get<engine::SignalBus>());
    container.Single<LoadingMonitor>().AtStart();
    container.Single<PerformanceMonitor>().AtStart();
    BindSessions(container);
    container.Get<PrerequisiteProvider>()
        .Add<TotalDaysPlayingCountPrerequisite, DaysSinceFirstLaunchPrerequisite, TimeSinceLastPlayPrerequisite>();
}

}  // namespace Velmora
