#pragma once

#include <optional>
#include <string>
#include <vector>

#include "events/event_progress_models.h"
#include "events/league/fake_leaderboard_bot.h"

namespace Velmora {

// A row of a leaderboard.
struct LeaderboardEntry {
    std::string Name;  // of an opponent; RandomBotNameProvider::Localised makes it readable
    int Score = 0;
    bool IsCurrentPlayer = false;
};

// A leaderboard on which the player competes with opponents who are made up on this device. Its id and its settings say
// all about them, so only the player's own score is saved: whenever somebody looks, they stand where they must.
class FakeLeaderboard {
public:
    using Data = LeaderboardModel::LeaderboardData;

    FakeLeaderboard(Data data, const FakeLeaderboardsSettingsModel& settings);

    const Data& SavedData() const { return m_data; }
    const std::string& ID() const { return m_data.ID; }
    const DateTime& StartDate() const { return m_data.StartDate; }
    const DateTime& EndDate() const { return m_data.EndDate; }

    bool IsPlayerPresent() const { return !m_data.PlayerID.empty(); }
    int PlayerScore() const { return m_data.PlayerScore; }
    void JoinPlayer(const std::string& playerID) { m_data.PlayerID = playerID; }
    void SetPlayerScore(int score) { m_data.PlayerScore = score; }

    // The best first; the player stands above those who are as good. After the end nothing moves any more.
    std::vector<LeaderboardEntry> EntriesAt(const DateTime& time) const;
    // Counted from 0; none before he has joined.
    std::optional<int> PlayerIndexAt(const DateTime& time) const;

private:
    Data m_data;
    int m_scorePerAction;
    std::vector<FakeLeaderboardBot> m_bots;
};

}  // namespace Velmora
