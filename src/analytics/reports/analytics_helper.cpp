/*
 * Adds session time, play time and the current context to events and hands them to the
 * AnalyticsService. The signal handlers get there through LogEvent or Report, some after raising a
 * counter in AnalyticsStorage, so that the sum they tell includes the present signal. What
 * concerns the player goes through SetUserProperties, which drops what is already known. Both ways
 * end in Send, which queues reports while the service isn't set up; Update empties that queue
 * later. Flags and counters live in the player's save, the queue and the known properties in
 * memory alone.
 */
#include "analytics/reports/analytics_helper.h"

#include <array>

#include "analytics/reports/purchase_details.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// The player has typed these, and our privacy text promises that they stay here.
constexpr std::array<std::string_view, 3> k_typedNames{"player_name", "cat_name", "dog_name"};

// Part of a key in the save: under another prefix the counts kept so far would no longer be found.
constexpr const char* k_choiceCounter = "ChoiceSelectionStorage-";

}  // namespace

// Times and context are taken here, not when the service gets the event, so a report that has to
// wait still tells of the moment it happened. The store goes along as a user property;
// SetUserProperties drops it once it is known, until OnPlayerChanged forgets it.
void AnalyticsHelper::LogEvent(const std::string& name, EventProperties properties, std::optional<IAPDetails> details) {
    properties.Add("session_time", TotalSeconds(m_sessions.TimeInSession()));
    properties.Add("in_app_time", m_statistics.GetTimePlayedSeconds());
    properties.Add("context", m_context.GetCurrentSnapshot());
    SetUserProperties({{{"store", "GooglePlay"}}});
    Send({name, std::move(properties), std::move(details), {}});
}

void AnalyticsHelper::Send(Waiting report) {
    if (!m_service.IsInitialised()) return m_waiting.push_back(std::move(report));
    // An empty event name marks a report that holds user properties, so an event without a name
    // would not arrive as one.
    if (report.event.empty()) m_service.SetUserProperties(report.user);
    else m_service.LogEvent(report.event, std::move(report.properties), std::move(report.details));
}

void AnalyticsHelper::Update() {
    if (m_waiting.empty() || !m_service.IsInitialised()) return;
    // The queue is swapped for an empty one first, so that anything Send might put back lands in
    // the new queue and doesn't disturb the loop.
    for (Waiting& report : std::exchange(m_waiting, {})) Send(std::move(report));
}

void AnalyticsHelper::LogOnce(const char* event, const char* flag) {
    // WriteOnce tests and sets the flag in one call, so when the signal comes again the flag is
    // found and nothing is logged.
    if (m_storage.WriteOnce(flag)) LogEvent(event);
}

void AnalyticsHelper::LogFirstLaunch() { LogOnce("first_launch", "first_launch"); }

// Only what is new: some of it is told again and again.
void AnalyticsHelper::SetUserProperties(const UserPropertiesSignal& signal) {
    UserProperties news;
    for (const auto& [name, value] : signal.Properties) {
        const engine::JsonValue* known = m_knownProperties.Find(name);
        if (std::ranges::find(k_typedNames, name) != k_typedNames.end() || (known && *known == value)) continue;
        // Noted as known even if the report has to wait, so the same value isn't queued twice.
        // With coins_in_vault known as 100, another 100 is dropped, and 120 goes out without the
        // properties that stayed the same.
        news[name] = m_knownProperties[name] = value;
    }
    if (!news.empty()) Send({.user = std::move(news)});
}

void AnalyticsHelper::SetSocialLinkingUserProperties(const SocialLinkingSignal& signal) {
    for (const auto& [network, isLinked] : signal.Links) {
        // Both Facebook names write the same property. A network with no branch here is logged as
        // an error, and the loop goes on.
        if (network == "Facebook" || network == "FacebookLimited") SetUserProperties({{{"fb_signed_in", isLinked}}});
        else if (network == "AppleID") SetUserProperties({{{"apple_signed_in", isLinked}}});
        else LogUtils::ErrorLog("Unsupported provider " + network);
    }
}

// The steps don't exclude each other: a player whose first signal comes after 8 days gets D1, D3
// and D7 together, and their flags keep them from coming again. The check-ins go by
// ContinuousDays, not by the time since the first launch.
void AnalyticsHelper::LogRetention(const RetentionSignal& signal) {
    const double days = TotalDays(m_statistics.GetTimeSinceFirstLaunch());
    if (days >= 1) LogOnce("D1_Retained", "retention_d1");
    if (days >= 3) LogOnce("D3_Retained", "retention_d3");
    if (days >= 7) LogOnce("D7_Retained", "retention_d7");
    if (signal.ContinuousDays >= 3) LogOnce("D3_Checkin", "check_in_d3");
    if (signal.ContinuousDays >= 7) LogOnce("D7_Checkin", "check_in_d7");
}

void AnalyticsHelper::LogSignedUp(const SignedUpSignal& signal) {
    // The flag is a note in the save and doesn't hold back the event, unlike in LogOnce: a
    // repeated signal is reported again.
    m_storage.Write("signed_up", true);
    Report("sign_up", signal);
}

void AnalyticsHelper::LogRateUs(const RateUsSignal& signal) {
    m_storage.Write("rate_us", true);
    Report("rate_us", signal);
}

// Raises the counter that fits the result and just reads the other three, so it must run once per
// session or the attempt counts twice. A level with 2 won and 1 lost that is now lost again gives
// won 2, lost 2, and 0 for what has no entry yet.
LevelStatistics AnalyticsHelper::CountAttempt(const MatchThree::MatchThreeSessionModel& session) {
    using Outcome = MatchThree::MatchThreeSessionModel::Outcome;
    const auto count = [&](const char* way, Outcome outcome) {
        const std::string key = session.LevelName + way;
        return static_cast<int>(session.Result == outcome ? m_storage.Increase(key) : m_storage.Read(key));
    };
    return {.won = count("_stats_won", Outcome::Won),
            .lost = count("_stats_lost", Outcome::Lost),
            .quit = count("_stats_quit", Outcome::Quit),
            .retried = count("_stats_retried", Outcome::Retried)};
}

void AnalyticsHelper::LogMatch3(const MatchThree::Match3AccountSignal& signal) {
    SetUserProperties({{{"difficulty_breakers_applied", signal.DifficultyBreakersAppliedAllLevels}}});
    LogEvent("level_account", Describe(signal.Session, CountAttempt(signal.Session)));
}

void AnalyticsHelper::LogHOG(const HiddenObject::HogAccountSignal& signal) {
    if (signal.m_replay) m_storage.Increase("hog_replays");
    // Unlike CountAttempt, this touches one counter, and the other number is told as 0 whatever
    // the save holds: a third win of a scene gives 3 and 0.
    const auto times =
        static_cast<int>(m_storage.Increase(signal.m_sceneId + (signal.m_won ? "_stats_won" : "_stats_quit")));
    LogEvent("hog_account", Describe(signal, signal.m_won ? times : 0, signal.m_won ? 0 : times));
}

void AnalyticsHelper::LogWorldInteraction(const WorldInteraction& interaction) {
    EventProperties properties = Describe(interaction);
    // The load time and frame rate are those measured for the k_wbScene scene, whichever plot or
    // element the interaction names.
    const auto performance = m_performance.GetScenePerformance(PerformanceDefs::k_wbScene);
    AddPerformance(properties, performance.loadTime, performance.frameRate);
    LogEvent("world_interaction", std::move(properties));
}

void AnalyticsHelper::OnChoiceSelected(const ChoiceSelectedSignal& signal) {
    // Reads the counter without raising it, because OnWorldBuilderSelectElement does the counting.
    // After three selections told as 1, 2 and 3, the final choice is told with 3.
    LogWorldInteraction({.PlotID = signal.PlotID,
                         .ElementID = signal.ElementID,
                         .ElementChosen = signal.ElementChosen,
                         .IsBought = signal.Purchased,
                         .TimesSelected = m_storage.Read(k_choiceCounter + signal.ElementChosen),
                         .Cost = signal.Cost});
}

void AnalyticsHelper::OnWorldBuilderSelectElement(const ElementSelectSignal& signal) {
    LogWorldInteraction({.PlotID = signal.PlotID,
                         .ElementID = signal.ElementID,
                         .ElementChosen = signal.ElementChosen,
                         .TimesSelected = m_storage.Increase(k_choiceCounter + signal.ElementChosen)});
}

void AnalyticsHelper::LogCurrencySpent(const CurrencySpentSignal& signal) {
    // A negative amount would lower the sum, and zero would ask for a save for nothing. The event
    // goes out in either case.
    if (signal.SpentQuantity > 0) m_storage.Increase("currency_spent_" + signal.SpentCurrencyId, signal.SpentQuantity);
    CurrencySpentSignal told = signal;
    // The gaps are filled one by one from the latest OnMatchLevel, on a copy since the signal is
    // const: a signal with LevelId 0 but a mode of its own keeps its mode and takes the level.
    if (told.LevelId == 0) told.LevelId = m_level.LevelIndex;
    if (told.Mode.empty()) told.Mode = m_level.Mode;
    LogEvent("currency_spent", Describe(told));
}

std::optional<DollarPrice> AnalyticsHelper::PriceInDollars(const RevenueSignal& signal) const {
    const auto converted =
        m_currencies.ConvertCurrency(signal.CurrencyCode, signal.Price, CurrencyConversionService::CurrencyCode_USD);
    // Without a conversion the price stays empty, and the revenue is reported all the same.
    return converted ? std::optional(DollarPrice{converted->Value, converted->Rate}) : std::nullopt;
}

void AnalyticsHelper::LogRevenue(const RevenueSignal& signal) {
    const auto dollars = PriceInDollars(signal);
    // A failed purchase is told without IAPDetails and leaves before LogIap, so it doesn't add to
    // iap_count.
    if (signal.FailReason) {
        LogEvent("revenue", Describe(signal, dollars));
        return LogUtils::WarningLog(fmt::format("LogIap - purchase failed: {}", engine::EnumName(*signal.FailReason)));
    }
    const IAPDetails details = PurchaseDetailsOf(signal, dollars);
    LogEvent("revenue", Describe(signal, dollars), details);
    if (signal.Status == RevenueSignal::EndStatus::Complete) LogIap(details);
}

void AnalyticsHelper::LogIap(const IAPDetails& details) {
    LogEvent("IAP_Made", {}, details);
    constexpr int k_second = 2;
    // Compared for equality, so the event marks the second completed purchase and the third no
    // longer raises it.
    if (m_storage.Increase("iap_count") == k_second) LogEvent("IAP_Repeat");
}

void AnalyticsHelper::LogStoreInteraction(const StoreInteractionSignal& signal) {
    // Whole seconds are added up; the cast cuts off the rest, so a visit of 59.9 seconds adds 59.
    m_storage.Increase("store_time", static_cast<std::int64_t>(TotalSeconds(signal.TimeSpent())));
    Report("store_interaction", signal);
}

void AnalyticsHelper::LogAdWatched(const AdSeenSignal& signal) {
    Report("ad_watched", signal);
    // The count grows by one at a time and so meets 5 and 15 exactly once, which is why equality
    // is enough and no flag is needed.
    const std::int64_t times = m_storage.Increase("ad_shown_times");
    if (times == 5) LogEvent("ad_watch_5");
    if (times == 15) LogEvent("ad_watch_15");
}

void AnalyticsHelper::LogAdRetention(const AdRetentionSignal&) { LogOnce("Ad_Watcher", "ad_watcher"); }

void AnalyticsHelper::LogVaultEventInfo(const VaultEventSignal& signal) {
    // Can be called with the full state each time: if just the coins have changed,
    // SetUserProperties sends the coins alone.
    SetUserProperties({{{"vault_tier", signal.VaultTier},
                        {"coins_in_vault", signal.CoinsInVault},
                        {"vault_capacity_starting", signal.VaultCapacityStarting},
                        {"vault_capacity_min", signal.VaultCapacityMin},
                        {"vault_capacity_max", signal.VaultCapacityMax}}});
}

void AnalyticsHelper::LogTokenAndShopEventInfo(const TokenAndShopEventAnalyticSignal& signal) {
    SetUserProperties({{{"current_event_tokens", signal.CurrentEventTokens}}});
}

void AnalyticsHelper::LogSeasonPassEventInfo(const SeasonPassEventAnalyticSignal& signal) {
    SetUserProperties(
        {{{"season_pass_owned", signal.IsSeasonPassOwned}, {"season_pass_level", signal.SeasonPassLevel}}});
}

}  // namespace Velmora
