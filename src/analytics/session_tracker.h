#pragma once

#include "analytics/analytics_models.h"
#include "core/persistence/clock/server_synced_time_service.h"

namespace Velmora {

// Counts the player's visits in his save: which one this is, when he was last seen, on how many days he came. A visit
// is over when the game starts anew, or when he was away for longer than a break.
class SessionTracker : public engine::Tracked {
public:
    static constexpr std::chrono::seconds k_longestBreak{900};

    SessionTracker(GameDataModelProvider& gameData, const ServerSyncedTimeService& time)
        : m_gameData(gameData), m_time(time) {}

    // --- his coming and going
    void OnAppLaunched();
    void OnAppResumed() { CheckForSessionTransition(k_longestBreak); }
    // He may not come back: that he was here is saved now.
    void OnAppLeft();
    // With every save: whatever ends the game, this much is known.
    void MarkSeen();

    const SessionData& CurrentSession() const {
        return m_gameData.GetOrRegisterForCurrentPlayer<SessionDataModel>().session;
    }
    // None for players from before this was counted, until they start the game again.
    std::optional<DateTime> FirstLaunchTime() const;

private:
    SessionData& Session() { return m_gameData.GetOrRegisterForCurrentPlayer<SessionDataModel>().session; }
    void LogFirstLaunch();
    void CheckForSessionTransition(std::chrono::seconds longestBreak);

    GameDataModelProvider& m_gameData;
    const ServerSyncedTimeService& m_time;
};

}  // namespace Velmora
