#pragma once

#include "analytics/analytics_models.h"
#include "analytics/signals/advert_signals.h"
#include "core/persistence/clock/server_synced_time_service.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

class PerformanceMonitor;

// Counts the player's visits in his save: which one this is, when he was last seen, on how many days he came, and which
// adverts he saw. A visit is over when the game starts anew, or when he was away for longer than a break.
class SessionTracker : public engine::Tracked {
public:
    static constexpr std::chrono::seconds k_longestBreak{900};

    SessionTracker(GameDataModelProvider& gameData, const ServerSyncedTimeService& time, engine::SignalBus& signals,
                   const PerformanceMonitor* performance)
        : m_gameData(gameData), m_time(time), m_signals(signals), m_performance(performance) {}

    // After each change.
    engine::Event<const SessionData&> SessionDataChanged;

    // --- his coming and going
    void OnAppLaunched();
    void OnAppResumed() { CheckForSessionTransition(k_longestBreak); }
    // A tester has moved the clock.
    void OnAppTimeChanged() { CheckForSessionTransition(k_longestBreak); }
    // He may not come back: that he was here is saved now.
    void OnAppLeft();
    // With every save: whatever ends the game, this much is known.
    void MarkSeen();

    // --- adverts
    void OnAdAvailable(const AdAvailableSignal& signal);
    void OnAdUnavailable(const AdUnavailableSignal& signal);
    void OnAdShown(const AdShownSignal& signal);
    void OnAdSeen(const AdSeenSignal& signal);

    const SessionData& CurrentSession() const {
        return m_gameData.GetOrRegisterForCurrentPlayer<SessionDataModel>().session;
    }
    // None before this start of the game has begun one.
    TimeSpan TimeInSession() const;
    // None for players from before this was counted, until they start the game again.
    std::optional<DateTime> FirstLaunchTime() const;

private:
    SessionData& Session() { return m_gameData.GetOrRegisterForCurrentPlayer<SessionDataModel>().session; }
    void NoteFirstLaunch();
    void CheckForSessionTransition(std::chrono::seconds longestBreak);
    // Whether the visit goes on; counts the day otherwise, too.
    bool GoesOn(SessionData& session, std::chrono::seconds longestBreak) const;
    void BeginSession();
    void TellSessionNumber(const SessionData& session) const;
    void TakeLoadTimes(SessionData& session) const;

    GameDataModelProvider& m_gameData;
    const ServerSyncedTimeService& m_time;
    engine::SignalBus& m_signals;
    const PerformanceMonitor* m_performance;
    std::optional<DateTime> m_begun;  // the visit that this start of the game has begun
};

}  // namespace Velmora
