/*
 * Makes up a leaderboard's opponents from its ID and ranks them with the player at a given time.
 */
#include "events/league/fake_leaderboard.h"

#include <algorithm>

#include "content/packs/hash_utils.h"

namespace Velmora {

FakeLeaderboard::FakeLeaderboard(Data data, const FakeLeaderboardsSettingsModel& settings)
    : m_data(std::move(data)), m_scorePerAction(settings.ScorePerAction) {
    // The same ID gives the same seed, so with unchanged settings the opponents come out alike
    // whenever the board is built.
    RandomNumberProvider random(Content::HashUtils::CreateIntSeedFromString(m_data.ID));
    m_bots = FakeLeaderboardBotBuilder(random).CreateBots(StartDate(), EndDate(), settings.Bots);
}

std::vector<LeaderboardEntry> FakeLeaderboard::EntriesAt(const DateTime& time) const {
    std::vector<LeaderboardEntry> entries;
    // He goes in first and the sort is stable, which puts him ahead on equal scores: with 30
    // against bots at 45 and 30 his index is 1.
    if (IsPlayerPresent()) entries.push_back({.Score = PlayerScore(), .IsCurrentPlayer = true});
    const DateTime counted = std::min(time, EndDate());
    for (const FakeLeaderboardBot& bot : m_bots)
        entries.push_back({.Name = bot.Name, .Score = bot.ActionsUntil(counted) * m_scorePerAction});
    std::ranges::stable_sort(entries, std::ranges::greater(), &LeaderboardEntry::Score);
    return entries;
}

std::optional<int> FakeLeaderboard::PlayerIndexAt(const DateTime& time) const {
    const auto entries = EntriesAt(time);
    const auto player = std::ranges::find(entries, true, &LeaderboardEntry::IsCurrentPlayer);
    if (player == entries.end()) return {};
    return static_cast<int>(player - entries.begin());
}

}  // namespace Velmora
