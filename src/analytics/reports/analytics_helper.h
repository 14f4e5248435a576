#pragma once

#include <deque>
#include <optional>
#include <string>

#include "analytics/navigation_context.h"
#include "analytics/performance_monitor.h"
#include "analytics/reports/analytics_service.h"
#include "analytics/reports/events/event_descriptions.h"
#include "analytics/reports/player_statistics.h"
#include "core/services/user_properties_signal.h"
#include "economy/settings/currency_conversion_service.h"

namespace Velmora {

// Turns what the game tells by its signals into events, and counts in the save what is asked for again, such as how
// often a level was won. What comes before the service is set up waits for it.
class AnalyticsHelper : public engine::IUpdatable {
public:
    AnalyticsHelper(AnalyticsService& service, AnalyticsStorage& storage, PlayerStatistics& statistics,
                    const SessionTracker& sessions, const Core::Context::KZRContextListener& context,
                    const PerformanceMonitor& performance, const CurrencyConversionService& currencies)
        : m_service(service),
          m_storage(storage),
          m_statistics(statistics),
          m_sessions(sessions),
          m_context(context),
          m_performance(performance),
          m_currencies(currencies) {}

    // For signals that are an event as they stand.
    template <class Signal>
    void Report(const char* event, const Signal& signal) {
        LogEvent(event, Describe(signal));
    }

    // --- the player
    void LogFirstLaunch();
    void SetUserProperties(const UserPropertiesSignal& signal);
    void SetSocialLinkingUserProperties(const SocialLinkingSignal& signal);
    void LogRetention(const RetentionSignal& signal);
    void LogSignedUp(const SignedUpSignal& signal);
    void LogRateUs(const RateUsSignal& signal);

    // --- what he plays
    void OnMatchLevel(const MatchLevelSignal& signal) { m_level = signal; }
    void LogMatch3(const MatchThree::Match3AccountSignal& signal);
    void LogHOG(const HiddenObject::HogAccountSignal& signal);
    void OnChoiceSelected(const ChoiceSelectedSignal& signal);
    void OnWorldBuilderSelectElement(const ElementSelectSignal& signal);

    // --- what he spends and watches
    void LogCurrencySpent(const CurrencySpentSignal& signal);
    void LogRevenue(const RevenueSignal& signal);
    void LogStoreInteraction(const StoreInteractionSignal& signal);
    void LogPurchasesRestored(const PurchasesRestoredSignal&) { LogEvent("purchases_restored"); }
    void LogAdWatched(const AdSeenSignal& signal);
    void LogAdRetention(const AdRetentionSignal&);

    // --- events
    void LogVaultEventInfo(const VaultEventSignal& signal);
    void LogTokenAndShopEventInfo(const TokenAndShopEventAnalyticSignal& signal);
    void LogSeasonPassEventInfo(const SeasonPassEventAnalyticSignal& signal);

    void Update() override;
    // What the services were told of the player counts for him alone.
    void OnPlayerChanged() { m_knownProperties.clear(); }

private:
    // Either an event or something about the player.
    struct Waiting {
        std::string event;
        EventProperties properties;
        std::optional<IAPDetails> details;
        UserProperties user;
    };

    void LogEvent(const std::string& name, EventProperties properties = {}, std::optional<IAPDetails> details = {});
    void Send(Waiting report);
    void LogOnce(const char* event, const char* flag);
    void LogIap(const IAPDetails& details);
    std::optional<DollarPrice> PriceInDollars(const RevenueSignal& signal) const;
    void LogWorldInteraction(const WorldInteraction& interaction);
    LevelStatistics CountAttempt(const MatchThree::MatchThreeSessionModel& session);

    AnalyticsService& m_service;
    AnalyticsStorage& m_storage;
    PlayerStatistics& m_statistics;
    const SessionTracker& m_sessions;
    const Core::Context::KZRContextListener& m_context;
    const PerformanceMonitor& m_performance;
    const CurrencyConversionService& m_currencies;
    std::deque<Waiting> m_waiting;
    UserProperties m_knownProperties;
    MatchLevelSignal m_level;
};

}  // namespace Velmora
