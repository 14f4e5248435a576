#include "analytics/plugins/plugin_manager.h"
#include "analytics/reports/analytics_helper.h"
#include "analytics/reports/crashes/crash_logging_service.h"
#include "analytics/reports/criteria/predicted_spender_tracker.h"
#include "analytics/reports/sending/provider_adapters.h"
#include "analytics/reports/sending/report_senders.h"
#include "analytics/reports/trackers/adjust_tracker.h"
#include "analytics/reports/trackers/dialogue_analytics_helper.h"
#include "analytics/reports/trackers/popup_listener.h"
#include "analytics/reports/trackers/progression_tracker.h"
#include "backend/client/game_manager_service.h"
#include "backend/social/gm_social_service.h"
#include "core/lifecycle/app_signals.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "services/consent/gdpr_service.h"

namespace Velmora {

using engine::Container;
using namespace Core::Analytics::Signals;

namespace {

// The key that a service has given out for this game, among the resources.
struct PluginKey {
    std::string ApiKeyProd;
    DESCRIBE(PluginKey, (), ApiKeyProd)
};

class ReportPluginDefinition : public PluginDefinition {
public:
    ReportPluginDefinition(std::string name, std::string version, ReportSenders& senders, const char* sender)
        : PluginDefinition(std::move(name), PluginCategory::Analytics, std::move(version)),
          m_senders(senders),
          m_sender(sender) {}

    void Initialise() override {
        if (engine::Resources::Text(PluginConfig()))
            m_senders.SetKey(m_sender, engine::Resources::Record<PluginKey>(PluginConfig())->ApiKeyProd);
    }

private:
    ReportSenders& m_senders;
    const char* m_sender;
};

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
    throw std::out_of_range("there is no such service");
}

void SetupAnalytics(Container& container) {
    const auto settings = container.Get<GlobalRemoteSettingsProvider>().GetDataModelCopy<AnalyticsSettingsModel>();
    const bool hasConsent = container.Get<GdprService>().GetTermsAndPolicyConsent();
    container.Get<AnalyticsHelper>().OnPlayerChanged();
    container.Get<AnalyticsService>().Setup(*settings, hasConsent);
    container.Get<CrashLoggingService>().SendReports(hasConsent);
}

// Also when another player takes the place of this one.
void InitAnalytics(Container& container) {
    container.Get<PluginManager>().Initialise(PluginCategory::Analytics);
    SetupAnalytics(container);
    container.Get<PredictedSpenderTracker>().Begin();
    auto& remoteSettings = container.Get<GlobalRemoteSettingsProvider>();
    auto& owner = container.Get<AnalyticsService>();
    remoteSettings.OnRemoteSettingsUpdated.RemoveAll(&owner);
    remoteSettings.OnRemoteSettingsUpdated.Add(&owner, [&container] { SetupAnalytics(container); });
}

void SendPlayerId(Container& container) {
    const auto& backend = container.Get<GameManagerService>();
    if (backend.Id().empty()) return;
    container.Get<engine::SignalBus>().Fire(UserPropertiesSignal{{{"player_id", backend.Id()}}});
    const GMSocialService& social = *backend.SocialService;
    if (social.IsSocialNetworkLinked(SocialNetwork::Facebook) || social.IsSocialNetworkLinked(SocialNetwork::AppleID))
        container.Get<ReportSenders>().Get(ReportSenders::k_amplitude).Add({{"userId", backend.Id()}});
}

void SupplyStartupWork(Container& container) {
    auto& work = container.Get<StartupWork>();
    work.CallAt("AnalyticsInit", [&container] { InitAnalytics(container); });
    for (const char* step : {"SendPlayerId", "SendPlayerIdOnExit"})
        work.CallAt(step, [&container] { SendPlayerId(container); });
    work.CallAt("AdjustAnalytics", [&container] { container.Get<AdjustTracker>().StartTracking(); });
}

// --- signals

template <class Signal>
void ReportAs(Container& container, const char* event) {
    container.Get<engine::SignalBus>().Subscribe<Signal>(&container, [&container, event](const Signal& signal) {
        container.Get<AnalyticsHelper>().Report(event, signal);
    });
}

void FollowPlayTime(Container& container) {
    auto& bus = container.Get<engine::SignalBus>();
    bus.Subscribe<AppLaunchedSignal>(&container, [&container](const auto&) {
        auto& statistics = container.Get<PlayerStatistics>();
        container.Get<AnalyticsHelper>().LogFirstLaunch();
        statistics.StartPlayTime();
        auto& saving = container.Get<PlayerProvider>().Player().OnStartUpdatingLocalSaveData;
        saving.RemoveAll(&statistics);
        saving.Add(&statistics, &PlayerStatistics::NotePlayTime);
    });
    bus.Subscribe<AppResumedSignal>(&container,
                                    [&container](const auto&) { container.Get<PlayerStatistics>().StartPlayTime(); });
    const auto onLeft = [&container](const auto&) { container.Get<PlayerStatistics>().StopPlayTime(); };
    bus.Subscribe<AppPausedSignal>(&container, onLeft);
    bus.Subscribe<AppClosedSignal>(&container, onLeft);
}

void FollowSignals(Container& container) {
    ReportAs<SessionCompletedSignal>(container, "session_account");
    ReportAs<GdprPopupShownSignal>(container, "gdpr_popup_shown");
    ReportAs<PopupShownSignal>(container, "popup_shown");
    ReportAs<CrashAccountSignal>(container, "crash_account");
    ReportAs<DialogueLogInfoSignal>(container, "dialogue_account");
    ReportAs<TaskCompletedSignal>(container, "task_completed");
    ReportAs<DlcBlockedSignal>(container, "dlc_blocked");
    ReportAs<ItemReceivedSignal>(container, "item_received");
    ReportAs<EventStartedSignal>(container, "event_started");
    ReportAs<EventRewardClaimedSignal>(container, "event_reward_claimed");
    ReportAs<CrossPromoShownSignal>(container, "xpromo_shown");
    ReportAs<CrossPromoFollowedSignal>(container, "xpromo_followed");
    ReportAs<PredictedSpenderSignal>(container, "predicted_spender");

    auto& bus = container.Get<engine::SignalBus>();
    using Helper = AnalyticsHelper;
    bus.Handle<UserPropertiesSignal>(container, &Helper::SetUserProperties);
    bus.Handle<SocialLinkingSignal>(container, &Helper::SetSocialLinkingUserProperties);
    bus.Handle<RetentionSignal>(container, &Helper::LogRetention);
    bus.Handle<SignedUpSignal>(container, &Helper::LogSignedUp);
    bus.Handle<RateUsSignal>(container, &Helper::LogRateUs);
    bus.Handle<MatchLevelSignal>(container, &Helper::OnMatchLevel);
    bus.Handle<MatchThree::Match3AccountSignal>(container, &Helper::LogMatch3);
    bus.Handle<HiddenObject::HogAccountSignal>(container, &Helper::LogHOG);
    bus.Handle<ChoiceSelectedSignal>(container, &Helper::OnChoiceSelected);
    bus.Handle<ElementSelectSignal>(container, &Helper::OnWorldBuilderSelectElement);
    bus.Handle<CurrencySpentSignal>(container, &Helper::LogCurrencySpent);
    bus.Handle<RevenueSignal>(container, &Helper::LogRevenue);
    bus.Handle<StoreInteractionSignal>(container, &Helper::LogStoreInteraction);
    bus.Handle<PurchasesRestoredSignal>(container, &Helper::LogPurchasesRestored);
    bus.Handle<AdSeenSignal>(container, &Helper::LogAdWatched);
    bus.Handle<AdRetentionSignal>(container, &Helper::LogAdRetention);
    bus.Handle<VaultEventSignal>(container, &Helper::LogVaultEventInfo);
    bus.Handle<TokenAndShopEventAnalyticSignal>(container, &Helper::LogTokenAndShopEventInfo);
    bus.Handle<SeasonPassEventAnalyticSignal>(container, &Helper::LogSeasonPassEventInfo);

    using namespace DialogueSystem;
    bus.Handle<DialogueStartedSignal>(container, &DialogueAnalyticsHelper::OnDialogueStarted);
    bus.Handle<DialogueSegmentStartSignal>(container, &DialogueAnalyticsHelper::OnDialogueSegmentStarted);
    bus.Handle<DialogueSegmentEndSignal>(container, &DialogueAnalyticsHelper::OnDialogueSegmentEnded);
    bus.Handle<DialogueEndedSignal>(container, &DialogueAnalyticsHelper::OnDialogueEnded);
    bus.Handle<CurrentEpisodeSignal>(container, &ProgressionTracker::OnCurrentEpisodeChanged);
    bus.Handle<CurrentChapterSignal>(container, &ProgressionTracker::OnCurrentChapterChanged);
}

void BindCrashes(Container& container) {
    engine::CrashHandler::SetVersion(BuildManager::Data().ApplicationVersion);
    container
        .Single<CrashLoggingService>([&container](Container&) {
            auto crashes =
                std::make_unique<CrashLoggingService>(container.Get<ReportSenders>().Get(ReportSenders::k_crashes));
            auto& backend = container.Get<GameManagerService>();
            backend.OnIdChanged.Add(crashes.get(), &CrashLoggingService::SetUserId);
            crashes->SetUserId(backend.Id());
            crashes->OnErrorReportSent.Add(&container, [&container](const ErrorReportData& report) {
                if (report.IsCrash) container.Get<engine::SignalBus>().Fire(CrashAccountSignal{report});
            });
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
    auto& senders = container.Get<ReportSenders>();
    plugins.Add(std::make_unique<ReportPluginDefinition>("Amplitude", "2.24.1", senders, ReportSenders::k_amplitude));
    plugins.Add(std::make_unique<ReportPluginDefinition>("Adjust", "4.28.0", senders, ReportSenders::k_adjust));
    BindCrashes(container);
    FollowPlayTime(container);
    FollowSignals(container);
    SupplyStartupWork(container);
}

}  // namespace

REGISTER_INSTALLER(Project, BindReports);

}  // namespace Velmora
