#pragma once

#include <string>

#include "analytics/reports/analytics_storage.h"
#include "analytics/reports/sending/report_senders.h"
#include "core/services/user_properties_signal.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

// Through what the player has found the game, as the attribution service knows it.
struct AdjustTrackingInfo {
    std::string trackerToken, trackerName, network, campaign, adgroup, creative;
    DESCRIBE(AdjustTrackingInfo, (), trackerToken, trackerName, network, campaign, adgroup, creative)
};

// Tells the attribution service of a new player, and notes with him what it answers.
class AdjustTracker : public engine::Tracked {
public:
    AdjustTracker(ReportSenders& senders, AnalyticsStorage& storage, engine::SignalBus& signals)
        : m_senders(senders), m_storage(storage), m_signals(signals) {}

    // The service hears of a player once, as soon as he has agreed to it.
    void StartTracking();
    // What the player was promised to find in the game when he found it; the answer may bring it with the rest.
    engine::Event<const std::string&> DeeplinkChanged;
    const std::string& LastReceivedDeepLink() const { return m_lastReceivedDeepLink; }

private:
    void OnAnswered(const engine::JsonValue& answer);

    ReportSenders& m_senders;
    AnalyticsStorage& m_storage;
    engine::SignalBus& m_signals;
    std::string m_lastReceivedDeepLink;
};

}  // namespace Velmora
