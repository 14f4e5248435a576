/*
 * Connects signals on the bus with the objects that report them, in three ways. Launch, resume,
 * pause and close drive the play clock in PlayerStatistics; some signals are passed on under a
 * fixed event name; the others go to a method of the helper or of a tracker. The lambdas here look
 * up their target when a signal arrives, not while binding, so those targets need to be registered
 * by then but not before this code runs.
 */
#include "analytics/reports/report_signals.h"

#include "analytics/reports/analytics_helper.h"
#include "analytics/reports/trackers/dialogue_analytics_helper.h"
#include "analytics/reports/trackers/progression_tracker.h"
#include "core/lifecycle/app_signals.h"

namespace Velmora {

using engine::Container;
using namespace Core::Analytics::Signals;

namespace {

// The event name is kept as a bare pointer for as long as the subscription lives, so it must be a
// literal or something else that lasts as long.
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
        // Removing first leaves a single handler if the launch signal comes more than once.
        // Through it the time played so far is put into storage as the local save data begins to
        // be updated, so that the save can include it.
        saving.RemoveAll(&statistics);
        saving.Add(&statistics, &PlayerStatistics::NotePlayTime);
    });
    // A fresh mark on return keeps the time away out of the total: 60 seconds of play, a pause of
    // 300 and 30 more seconds of play add 90.
    bus.Subscribe<AppResumedSignal>(&container,
                                    [&container](const auto&) { container.Get<PlayerStatistics>().StartPlayTime(); });
    const auto onLeft = [&container](const auto&) { container.Get<PlayerStatistics>().StopPlayTime(); };
    // Closing after a pause adds nothing twice: the first stop has cleared the mark, so the second
    // finds zero seconds to note.
    bus.Subscribe<AppPausedSignal>(&container, onLeft);
    bus.Subscribe<AppClosedSignal>(&container, onLeft);
}

void FollowSignals(Container& container) {
    // These share one path through ReportAs, so a further signal takes one line and no new method,
    // as long as Report accepts its type.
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
    // No event name is passed from here on, so what is reported depends on the method that gets
    // the signal.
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
    // The four dialogue steps go to DialogueAnalyticsHelper, while DialogueLogInfoSignal above
    // goes out by name through AnalyticsHelper.
    bus.Handle<DialogueStartedSignal>(container, &DialogueAnalyticsHelper::OnDialogueStarted);
    bus.Handle<DialogueSegmentStartSignal>(container, &DialogueAnalyticsHelper::OnDialogueSegmentStarted);
    bus.Handle<DialogueSegmentEndSignal>(container, &DialogueAnalyticsHelper::OnDialogueSegmentEnded);
    bus.Handle<DialogueEndedSignal>(container, &DialogueAnalyticsHelper::OnDialogueEnded);
    bus.Handle<HogLevelSignal>(container, &ProgressionTracker::OnPictureEntered);
    bus.Handle<CurrentEpisodeSignal>(container, &ProgressionTracker::OnCurrentEpisodeChanged);
    bus.Handle<CurrentChapterSignal>(container, &ProgressionTracker::OnCurrentChapterChanged);
}

}  // namespace

void BindReportSignals(Container& container) {
    FollowPlayTime(container);
    FollowSignals(container);
}

}  // namespace Velmora
