#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "backend/models/leaderboard_models.h"
#include "events/live/event_module.h"
#include "events/live/kzr_event.h"

namespace Velmora {

class GameManagerService;

// What became of a question to the backend.
enum class FetchResult { Unknown, Succeeded, Failed };
DESCRIBE_ENUM(FetchResult, Unknown, Succeeded, Failed)

struct SavedDataTeamLeaderboard {
    static constexpr const char* k_name = "TeamLeaderboard";
    static constexpr int k_unknownCount = std::numeric_limits<int>::min();

    std::string LeaderboardUrl;
    int ParticipantsCount = k_unknownCount;
    DESCRIBE(SavedDataTeamLeaderboard, (), LeaderboardUrl, ParticipantsCount)
};

struct LeaderboardScore {
    LeaderboardRanksModel::Rank scoreModel;
    std::optional<int> scoreValue;  // none when he has no score in this event
};
struct FetchLeaderboardRanksOutput {
    FetchResult Result = FetchResult::Unknown;
    std::vector<LeaderboardScore> scores;  // in the backend's order
    std::optional<LeaderboardScore> currentPlayerScore;
};
struct FetchLeagueDataOutput {
    FetchResult Result = FetchResult::Unknown;
    DateTime StartAt, EndAt;
};

// Gives an event a league: the player joins it, is put into a team, and sees how he ranks there. Nothing is fetched
// unless somebody asks. Until the player has joined, his event stays in its loading state.
class LeagueLeaderboardModule : public EventModule, public engine::Tracked {
public:
    static constexpr int k_recordsSizeMaxValue = 100;

    LeagueLeaderboardModule(KZREvent& parentEvent, GameManagerService& backend, std::string scoreType)
        : ScoreType(std::move(scoreType)), m_parentEvent(parentEvent), m_backend(backend) {}
    std::type_index GetBaseType() const override { return typeid(LeagueLeaderboardModule); }

    std::string ScoreType;  // what is compared
    // The name under which the backend files the scores of this event's players.
    const std::string& PlayerScoreId() const { return m_parentEvent.PlayerData().CollectableItemId; }
    SavedDataTeamLeaderboard& TeamSavedData() const {
        return m_parentEvent.GetSavedDataOfType<SavedDataTeamLeaderboard>();
    }
    bool HasJoined() const { return !TeamSavedData().LeaderboardUrl.empty(); }

    // False when the backend refused.
    engine::Task<bool> Register();
    // Ends with what is then to be seen in LeaderboardRanksData. Before the player has joined nothing is asked.
    engine::Task<> RequestRanks();
    engine::Task<> RequestLeagueLeaderboardData();
    const FetchLeaderboardRanksOutput& LeaderboardRanksData() const { return m_ranks; }
    const FetchLeagueDataOutput& LeagueLeaderboardData() const { return m_league; }

protected:
    KZREvent& ParentEvent() const { return m_parentEvent; }
    GameManagerService& Backend() const { return m_backend; }
    // Of the player's team; of a clan when one is named.
    engine::Task<FetchLeaderboardRanksOutput> FetchRanks(std::string clanId = {}) const;

private:
    engine::Task<bool> JoinLeague();
    engine::Task<> KeepRanks();
    engine::Task<> KeepLeague();

    KZREvent& m_parentEvent;
    GameManagerService& m_backend;
    FetchLeaderboardRanksOutput m_ranks;
    FetchLeagueDataOutput m_league;
    engine::Task<bool> m_joining;
    engine::Task<> m_fetchingRanks, m_fetchingLeague;
};

}  // namespace Velmora
