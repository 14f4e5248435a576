#pragma once

#include "events/live/boards/league_leaderboard_module.h"

namespace Velmora {

struct SavedDataClansLeaderboard {
    static constexpr const char* k_name = "ClansLeaderboard";
    bool RegistrationCompleted = false;
    DESCRIBE(SavedDataClansLeaderboard, (), RegistrationCompleted)
};
struct FetchClansLeaderboardRanksOutput {
    FetchResult Result = FetchResult::Unknown;
    ClanRanksResponse clanRanksModel;
};

// Lets whole clans compete in an event as well, and shows how players rank inside any of them.
class CompetitiveClanLeaderboardModule : public LeagueLeaderboardModule {
public:
    using LeagueLeaderboardModule::LeagueLeaderboardModule;

    SavedDataClansLeaderboard& ClansSavedData() const {
        return ParentEvent().GetSavedDataOfType<SavedDataClansLeaderboard>();
    }

    // False when the backend refused.
    engine::Task<bool> RegisterClan();
    // Ends with what is then to be seen in ClansLeaderboardRanksData.
    engine::Task<> RequestCompetitiveRanks();
    const FetchClansLeaderboardRanksOutput& ClansLeaderboardRanksData() const { return m_clans; }
    engine::Task<FetchLeaderboardRanksOutput> RequestOtherClanRanks(std::string clanId) const {
        return FetchRanks(std::move(clanId));
    }

private:
    engine::Task<bool> JoinLeaderboard();
    engine::Task<> KeepClans();

    FetchClansLeaderboardRanksOutput m_clans;
    engine::Task<bool> m_joiningClans;
    engine::Task<> m_fetchingClans;
};

}  // namespace Velmora
