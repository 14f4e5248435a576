/*
 * Registers the reporting services with the container and ties their work to startup steps.
 * BindReports sets up the singles, the two plugins, the crash service, the signals and the steps;
 * most of the work waits until a step is called. AnalyticsInit has the plugins hand their keys to
 * the senders, sets up the service with the settings and the consent, and hooks the same setup to
 * later changes of either. The container is captured by reference throughout, so it must outlive
 * these handlers.
 */
#include "analytics/plugins/plugin_manager.h"
#include "analytics/reports/analytics_helper.h"
#include "analytics/reports/crashes/crash_logging_service.h"
#include "analytics/reports/criteria/predicted_spender_tracker.h"
#include "analytics/reports/report_signals.h"
#include "analytics/reports/sending/provider_adapters.h"
#include "analytics/reports/sending/report_senders.h"
#include "analytics/reports/trackers/adjust_tracker.h"
#include "analytics/reports/trackers/dialogue_analytics_helper.h"
#include "analytics/reports/trackers/popup_listener.h"
#include "analytics/reports/trackers/progression_tracker.h"
#include "backend/client/game_manager_service.h"
#include "backend/social/gm_social_service.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {

using engine::Container;

namespace {

// The key that a service has given out for this game, among the resources.
struct PluginKey {
    std::string ApiKeyProd;
    DESCRIBE(PluginKey, (), ApiKeyProd)
};

class ReportPluginDefinition : public PluginDefinition {
public:
    // The sender's name is kept as a pointer, not copied, so it must outlast the plugin; the
    // constants of ReportSenders are passed.
    ReportPluginDefinition(std::string name, std::string version, ReportSenders& senders, const char* sender)
        : PluginDefinition(std::move(name), PluginCategory::Analytics, std::move(version)),
          m_senders(senders),
          m_sender(sender) {}

    void Initialise() override {
        // Without the resource the sender gets no key from here. The check comes first because the
        // record is dereferenced at once.
        if (engine::Resources::Text(PluginConfig()))
            m_senders.SetKey(m_sender, engine::Resources::Record<PluginKey>(PluginConfig())->ApiKeyProd);
    }

private:
    ReportSenders& m_senders;
    const char* m_sender;
};

// The adapters keep only references to the senders and to FirebaseService, so those must outlive
// the providers made here.
std::unique_ptr<AnalyticsProvider> MakeProvider(Container& container, AnalyticsProviderType type) {
    auto& senders = container.Get<ReportSenders>();
    switch (type) {
        case AnalyticsProviderType::Amplitude:
            return std::make_unique<AmplitudeAdapter>(senders.Get(ReportSenders::k_amplitude));
        case AnalyticsProviderType::Adjust:
            return std::make_unique<AdjustAdapter>(senders.Get(ReportSenders::k_adjust));
        case AnalyticsProviderType::GoogleAnalytics:
            return std::make_unique<GoogleAnalyticsAdapter>(senders.Get(ReportSenders::k_firebase),
                                                            container.Get<FirebaseService>());
    }
    // Reached by a value outside the cases, so a new type needs its own case above.
    throw std::out_of_range("there is no such service");
}

// Runs at the start and again after new settings or a consent answer, so it reads both afresh and
// gives the same consent to the events and to the crash reports.
void SetupAnalytics(Container& container) {
    const auto settings = container.Get<GlobalRemoteSettingsProvider>().GetDataModelCopy<AnalyticsSettingsModel>();
    const bool hasConsent = container.Get<GdprService>().GetTermsAndPolicyConsent();
    container.Get<AnalyticsHelper>().OnPlayerChanged();
    container.Get<AnalyticsService>().Setup(*settings, hasConsent);
    container.Get<AdjustTracker>().StartTracking();
    container.Get<CrashLoggingService>().SendReports(hasConsent);
}

// In which variants of the game the player takes part. What ships with it is none.
void SendExperiments(Container& container) {
    std::vector<std::string> labels = container.Get<ContentEngineService>().ContentData().GetExperimentLabels();
    // A match anywhere in the label is enough: of "A" and "Default Settings 2" only "A" stays. If
    // nothing stays, the empty list is sent all the same.
    std::erase_if(labels, [](const std::string& label) {
        return label.find("EmbeddedSettings") != std::string::npos ||
               label.find("Default Settings") != std::string::npos;
    });
    container.Get<engine::SignalBus>().Fire(UserPropertiesSignal{{{"user_experiments", labels}}});
}

// Also when another player takes the place of this one.
void InitAnalytics(Container& container) {
    auto& service = container.Get<AnalyticsService>();
    // The plugins come before the setup below, so that the senders have their keys by then. A
    // later player skips this line once the service is initialised, but goes through everything
    // after it.
    if (!service.IsInitialised()) container.Get<PluginManager>().Initialise(PluginCategory::Analytics);
    SetupAnalytics(container);
    container.Get<PlayerStatistics>().StartPlayTime();
    container.Get<PredictedSpenderTracker>().Begin();
    auto& remoteSettings = container.Get<GlobalRemoteSettingsProvider>();
    // Both hooks are added with the service as their owner, so RemoveAll clears what an earlier
    // run left. Otherwise one change would run the setup twice after a second player.
    remoteSettings.OnRemoteSettingsUpdated.RemoveAll(&service);
    remoteSettings.OnRemoteSettingsUpdated.Add(&service, [&container] {
        SetupAnalytics(container);
        SendExperiments(container);
    });
    auto& answered = container.Get<GdprService>().OnTosConsentTypeSet;
    answered.RemoveAll(&service);
    // An answer about consent doesn't change the experiments, so they aren't sent again here.
    answered.Add(&service, [&container](ConsentType) { SetupAnalytics(container); });
}

void SendPlayerId(Container& container) {
    const auto& backend = container.Get<GameManagerService>();
    if (backend.Id().empty()) return;
    container.Get<engine::SignalBus>().Fire(UserPropertiesSignal{{{"player_id", backend.Id()}}});
    const GMSocialService& social = *backend.SocialService;
    // As a user property the id goes out for each player who has one, but as Amplitude's userId
    // only when Facebook or Apple is linked; one of them is enough. This report goes straight to
    // the sender, past the adapter.
    if (social.IsSocialNetworkLinked(SocialNetwork::Facebook) || social.IsSocialNetworkLinked(SocialNetwork::AppleID))
        container.Get<ReportSenders>().Get(ReportSenders::k_amplitude).Add({{"userId", backend.Id()}});
}

void SupplyStartupWork(Container& container) {
    auto& work = container.Get<StartupWork>();
    work.CallAt("AnalyticsInit", [&container] { InitAnalytics(container); });
    // The id is read when a step is called, so the second step catches one that came after the
    // first.
    for (const char* step : {"SendPlayerId", "SendPlayerIdOnExit"})
        work.CallAt(step, [&container] { SendPlayerId(container); });
    work.CallAt("ExperimentAnalytics", [&container] { SendExperiments(container); });
}

void BindCrashes(Container& container) {
    engine::CrashHandler::SetVersion(BuildManager::Data().ApplicationVersion);
    container
        .Single<CrashLoggingService>([&container](Container&) {
            auto crashes =
                std::make_unique<CrashLoggingService>(container.Get<ReportSenders>().Get(ReportSenders::k_crashes));
            auto& backend = container.Get<GameManagerService>();
            // The event tells of later changes, so the present id is handed over separately on the
            // next line.
            backend.OnIdChanged.Add(crashes.get(), &CrashLoggingService::SetUserId);
            crashes->SetUserId(backend.Id());
            // Hooked before Start, so that reports sent early are heard too. Only crashes are
            // fired as a signal, which then leaves as "crash_account"; other errors end here.
            crashes->OnErrorReportSent.Add(&container, [&container](const ErrorReportData& report) {
                if (report.IsCrash) container.Get<engine::SignalBus>().Fire(CrashAccountSignal{report});
            });
            // The task is not awaited, so the service is handed to the container without waiting
            // for it to finish.
            crashes->Start().Forget();
            return crashes;
        })
        .AtStart();
}

void BindReports(Container& container) {
    container.Single<AnalyticsStorage>();
    container.Single<PlayerStatistics>();
    container.Single<ReportSenders>();
    container.Single<FirebaseService>([](Container&) { return std::make_unique<FirebaseService>(); });
    container.Single<AnalyticsService>([&container](Container&) {
        return std::make_unique<AnalyticsService>(container.Get<AnalyticsStorage>(),
                                                  [&container](auto type) { return MakeProvider(container, type); });
    });
    container.Single<AnalyticsHelper>();
    container.Single<KZRPopupListener>().AtStart();
    container.Single<ProgressionTracker>().AtStart();
    container.Single<DialogueAnalyticsHelper>();
    container.Single<AdjustTracker>();
    BindRecord<PredictedSpenderSettings>(container, "Settings/PredictedSpender");
    container.Single<PredictedSpenderTracker>();
    auto& plugins = container.Get<PluginManager>();
    // Fetched during binding, not later, so ReportSenders must already be registered above. The
    // plugins keep a reference to it.
    auto& senders = container.Get<ReportSenders>();
    plugins.Add(std::make_unique<ReportPluginDefinition>("Amplitude", "2.24.1", senders, ReportSenders::k_amplitude));
    plugins.Add(std::make_unique<ReportPluginDefinition>("Adjust", "4.28.0", senders, ReportSenders::k_adjust));
    BindCrashes(container);
    BindReportSignals(container);
    SupplyStartupWork(container);
}

}  // namespace

REGISTER_INSTALLER(Project, BindReports);

}  // namespace Velmora
