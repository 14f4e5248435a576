/*
 * Shows what was counted for this player and the spender tracker's own text, and can fire the
 * spender signal by hand. Statistics and tracker are only read here; the signal bus is the one
 * service that the page acts on.
 */
#include "analytics/reports/criteria/predicted_spender_tracker.h"
#include "analytics/reports/player_statistics.h"
#include "analytics/signals/session_signals.h"
#include "debug/framework/debug_menu_items.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

namespace {

// What the game has counted of this player, and what it makes of it.
class AnalyticsPage : public DebugPage {
public:
    AnalyticsPage(const PlayerStatistics& statistics, const PredictedSpenderTracker& spenders,
                  engine::SignalBus& signals)
        : m_statistics(statistics), m_spenders(spenders), m_signals(signals) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginGrid();
        // Handed over as a function that reads the count when it is called, so no number is fixed
        // while the page is filled.
        items.AddText([this] { return fmt::format("Played: {} s", m_statistics.GetTimePlayedSeconds()); });
        items.AddText([this] { return fmt::format("Replays: {}", m_statistics.GetHOGReplays()); });
        items.AddText([this] { return fmt::format("Purchases: {}", m_statistics.GetIAPCount()); });
        items.AddText([this] { return fmt::format("Adverts: {}", m_statistics.GetAdShownTimes()); });
        // Goes straight to the bus without asking the tracker, so it fires whatever the counts
        // are.
        items.AddButton("Fire `predicted_spender` event",
                        [this] { m_signals.Fire(PredictedSpenderSignal{"DebugMenu"}); });
        items.AddLongText([this] { return m_spenders.GetDebugText(); });
    }

private:
    const PlayerStatistics& m_statistics;
    const PredictedSpenderTracker& m_spenders;
    engine::SignalBus& m_signals;
};
REGISTER_DEBUG_PAGE(AnalyticsPage);

}  // namespace

}  // namespace Velmora
