#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "events/league/leaderboard_service.h"
#include "match3/levels/match_three_availability_service.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

enum class EoCLeagueState { ComingSoon, Running, Finished };

// One league: its leaderboard, and how many of its levels the player has won. It ends with the leaderboard.
class EoCLeagueInstance : public engine::Tracked {
public:
    EoCLeagueInstance(int index, std::string id, std::unique_ptr<FakeLeaderboard> leaderboard, int progress = 0)
        : MasteryLevelProgress(progress), m_index(index), m_id(std::move(id)), m_leaderboard(std::move(leaderboard)) {}

    int MasteryLevelProgress;
    std::optional<int> LastSeenPlace = {};  // where the player saw himself on the board, since the game was started

    int Index() const { return m_index; }
    const std::string& ID() const { return m_id; }
    FakeLeaderboard& Leaderboard() { return *m_leaderboard; }
    const FakeLeaderboard& Leaderboard() const { return *m_leaderboard; }
    bool IsPlayerPresent() const { return m_leaderboard->IsPlayerPresent(); }
    // At the very end it is still running.
    EoCLeagueState StateAt(const DateTime& time) const;

private:
    int m_index;
    std::string m_id;
    std::unique_ptr<FakeLeaderboard> m_leaderboard;
};

// Knows which league is on for the player, which one has ended and still owes him something, and when the next one
// begins. Leagues come by their calendar. The player sees them when he nears the end of the story's levels, and joins
// when he is there.
class EoCLeagueController : public engine::Tracked {
public:
    EoCLeagueController(ServerSyncedTimeService& clock, GameDataModelProvider& models,
                        MatchThree::MatchThreeAvailabilityService& availability,
                        const GlobalRemoteSettingsProvider& remoteSettings, KZRPrerequisitesService& prerequisites,
                        LeaderboardService& leaderboards, EoCLeagueCachedSettingsProvider& leagueSettings,
                        PlayerProvider& playerProvider, engine::SignalBus& signalBus);

    // The player has joined a league, or taken what one has brought him.
    engine::Event<> OnLeagueChanged;

    // --- which there are; hold them with engine::Ref
    EoCLeagueInstance* GetCurrentLeague();
    // Ended, and the player has not taken his reward yet; the oldest of them.
    EoCLeagueInstance* GetPreviousLeague();
    // For who may join it.
    const ScheduledEvent* GetComingSoonLeague();
    std::optional<DateTime> GetStartDateOfNextEvent();

    // --- how far the player is from them
    int M3LevelForHype() const;
    int M3LevelForJoin() const;
    bool IsPlayerEligibleForHype() const;
    bool IsPlayerEligibleToJoinLeague() const;

    // --- what he does in them
    EoCLeagueState GetCurrentState(const EoCLeagueInstance& league) const { return league.StateAt(m_clock.UtcNow()); }
    // The best first.
    std::vector<LeaderboardEntry> GetEntries(const EoCLeagueInstance& league) const {
        return league.Leaderboard().EntriesAt(m_clock.UtcNow());
    }
    // The player's; the first is 1.
    int GetPlace(const EoCLeagueInstance& league) const {
        return league.Leaderboard().PlayerIndexAt(m_clock.UtcNow()).value_or(0) + 1;
    }
    void JoinCurrentPlayerToLeague(EoCLeagueInstance& league);
    // A won level: so many trophies, and the league's next level.
    void BookWin(EoCLeagueInstance& league, int trophies);
    // Places count from 0. Empty when the place wins nothing.
    std::vector<ItemInformation> GetRewardsForPosition(const EoCLeagueInstance& league, int position);
    std::vector<ItemInformation> GetRewardsForCurrentPosition(const EoCLeagueInstance& league);
    // Gives the player what he has won, and forgets the league.
    std::vector<ItemInformation> ClaimRewardsForFinishedLeague(EoCLeagueInstance& league);

private:
    using Leagues = std::vector<std::unique_ptr<EoCLeagueInstance>>;

    EoCLeagueSettingsModel Settings() const;
    bool AreLeaguesVisible() const;
    const RepeatedEventScheduler& Schedule();

    void KeepUpWithTime();
    void ReadSavedLeagues();
    void BeginRunningLeague();
    void SaveLeague(const EoCLeagueInstance& league);
    void DestroyLeague(const EoCLeagueInstance& league);
    template <class Fits>
    EoCLeagueInstance* Find(Fits fits) const;

    ServerSyncedTimeService& m_clock;
    GameDataModelProvider& m_models;
    MatchThree::MatchThreeAvailabilityService& m_availability;
    const GlobalRemoteSettingsProvider& m_remoteSettings;
    KZRPrerequisitesService& m_prerequisites;
    LeaderboardService& m_leaderboards;
    EoCLeagueCachedSettingsProvider& m_leagueSettings;
    PlayerProvider& m_playerProvider;
    engine::SignalBus& m_signalBus;

    std::optional<RepeatedEventScheduler> m_schedule;  // a changed one counts from the next start on
    Leagues m_leagues;                                 // the running one, and those that owe something
    bool m_areLeaguesRead = false;
};

}  // namespace Velmora
