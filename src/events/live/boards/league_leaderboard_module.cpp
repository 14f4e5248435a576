/*
 * Puts the player into an event's league and fetches his team's ranks and the league's times.
 * Registering comes first: it saves the address of the team's leaderboard, which HasJoined and
 * FetchRanks read. The results kept in the module are replaced after each answer, so a failure
 * overwrites an earlier success. Coroutines that touch the module after a wait hold a reference
 * and test it, because the module may be destroyed meanwhile.
 */
#include "events/live/boards/league_leaderboard_module.h"

#include "backend/client/game_manager_service.h"
#include "backend/services/community/gm_leaderboard_service.h"
#include "backend/services/community/gm_leagues_service.h"
#include "events/live/event_log.h"
#include "events/live/event_times.h"

namespace Velmora {

namespace {

// The first score of that type counts. Without one the rank is still returned, with no value
// rather than zero.
LeaderboardScore ScoreOf(const LeaderboardRanksModel::Rank& rank, const std::string& scoreId) {
    for (const ScoreModel& score : rank.publicScores) {
        if (score.type == scoreId) return {rank, score.value};
    }
    return {rank, {}};
}

}  // namespace

engine::Task<bool> LeagueLeaderboardModule::Register() {
    return AskOnce(m_joining, [this] { return JoinLeague(); });
}

engine::Task<bool> LeagueLeaderboardModule::JoinLeague() {
    const engine::Ref<LeagueLeaderboardModule> self(this);
    // Service and address are copied because the second request is made before the reference is
    // tested.
    const auto leagues = m_backend.LeaguesService;
    const std::string league = m_parentEvent.PlayerData().LeagueUrl;
    const auto registering = leagues->PutRegistration(league + "/registration");
    const SimpleResponse registered = co_await registering;
    if (registered.WasError) co_return false;
    const auto asking = leagues->GetMyTeam(league + "/my-team");
    const MyTeamResponse team = co_await asking;
    const std::string* leaderboard = team.WasError ? nullptr : FindLink(team.links, "team-leaderboard");
    // A missing count passes here as 1 and is then saved as k_unknownCount; a count of 0 ends the
    // joining. Nothing is saved on failure, so the player can register again.
    if (!self || !leaderboard || leaderboard->empty() || team.participantsAtStartNumber.value_or(1) < 1)
        co_return false;
    TeamSavedData() = {*leaderboard, team.participantsAtStartNumber.value_or(SavedDataTeamLeaderboard::k_unknownCount)};
    m_parentEvent.NoteProgress();
    co_return true;
}

engine::Task<> LeagueLeaderboardModule::RequestRanks() {
    return AskOnce(m_fetchingRanks, [this] { return KeepRanks(); });
}

engine::Task<> LeagueLeaderboardModule::KeepRanks() {
    if (!HasJoined()) co_return;
    const engine::Ref<LeagueLeaderboardModule> self(this);
    const auto fetching = FetchRanks();
    auto ranks = co_await fetching;
    if (self) m_ranks = std::move(ranks);
}

// The clan's id is taken by value since a coroutine can outlive its caller's arguments. Score id
// and address are copied before the wait, so no member is read after it.
engine::Task<FetchLeaderboardRanksOutput> LeagueLeaderboardModule::FetchRanks(std::string clanId) const {
    const std::string scoreId = PlayerScoreId(), address = TeamSavedData().LeaderboardUrl;
    FetchLeaderboardRanksOutput output{.Result = FetchResult::Failed};
    if (address.empty()) co_return output;
    // The first field is true for an address such as "teams/7" and false for "teams/7/ranks".
    const auto asking = m_backend.LeaderboardService->GetLeaderboardRanks(
        address, {!address.ends_with("/ranks"), k_recordsSizeMaxValue, std::move(clanId)});
    const auto response = co_await asking;
    if (response.WasError) co_return output;
    output.Result = FetchResult::Succeeded;
    for (const auto& rank : response.Data.scores) {
        output.scores.push_back(ScoreOf(rank, scoreId));
        if (rank.currentPlayer) output.currentPlayerScore = output.scores.back();
    }
    co_return output;
}

engine::Task<> LeagueLeaderboardModule::RequestLeagueLeaderboardData() {
    return AskOnce(m_fetchingLeague, [this] { return KeepLeague(); });
}

engine::Task<> LeagueLeaderboardModule::KeepLeague() {
    const std::string address = m_parentEvent.PlayerData().LeagueUrl;
    if (address.empty()) co_return;
    const engine::Ref<LeagueLeaderboardModule> self(this);
    const auto asking = m_backend.LeaguesService->GetLeague(address);
    const LeagueResponse league = co_await asking;
    if (!self) co_return;
    const auto start = ParseEventTime(league.startAt), end = ParseEventTime(league.endAt);
    // One valid time isn't enough: it is kept, but the result is Failed. Only an answer with bad
    // times is logged here, not a refused request.
    const bool isWhole = !league.WasError && start && end;
    if (!league.WasError && !isWhole) {
        EventLog().ErrorFormat("[EventService] The league {} has no valid times: '{}' to '{}'", address, league.startAt,
                               league.endAt);
    }
    m_league = {isWhole ? FetchResult::Succeeded : FetchResult::Failed, start.value_or(DateTime()),
                end.value_or(DateTime())};
}

}  // namespace Velmora
