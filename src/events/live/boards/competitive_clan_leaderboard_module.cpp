/*
 * Registers clans for an event's clan leaderboard and fetches the clans' ranks. Each public
 * request gives AskOnce its own task slot and a private coroutine that asks the backend and stores
 * the answer. Registration ends up in the event's saved data, the ranks only in the module.
 */
#include "events/live/boards/competitive_clan_leaderboard_module.h"

#include "backend/client/game_manager_service.h"
#include "backend/services/clans/gm_clans_leaderboards_service.h"

namespace Velmora {

engine::Task<bool> CompetitiveClanLeaderboardModule::RegisterClan() {
    return AskOnce(m_joiningClans, [this] { return JoinLeaderboard(); });
}

engine::Task<bool> CompetitiveClanLeaderboardModule::JoinLeaderboard() {
    const engine::Ref<CompetitiveClanLeaderboardModule> self(this);
    const auto asking = Backend().ClansLeaderboardsService->PostRegisterClanToLeaderboard(
        ParentEvent().PlayerData().ClansLeaderboardUrl);
    const SimpleResponse registered = co_await asking;
    // The module may be gone when the wait ends, hence the test. A refusal is stored too, so false
    // replaces an earlier true. The caller gets his answer either way, as it comes from the local
    // response.
    if (self) {
        ClansSavedData().RegistrationCompleted = !registered.WasError;
        ParentEvent().NoteProgress();
    }
    co_return !registered.WasError;
}

engine::Task<> CompetitiveClanLeaderboardModule::RequestCompetitiveRanks() {
    return AskOnce(m_fetchingClans, [this] { return KeepClans(); });
}

engine::Task<> CompetitiveClanLeaderboardModule::KeepClans() {
    const engine::Ref<CompetitiveClanLeaderboardModule> self(this);
    const auto asking = Backend().ClansLeaderboardsService->GetClansLeaderboardRanks(
        ParentEvent().PlayerData().ClansLeaderboardUrl, k_recordsSizeMaxValue);
    const ClanRanksResponse clans = co_await asking;
    if (!self) co_return;
    // A failed request also drops the ranks kept before.
    m_clans = clans.WasError ? FetchClansLeaderboardRanksOutput{FetchResult::Failed, {}}
                             : FetchClansLeaderboardRanksOutput{FetchResult::Succeeded, clans};
}

}  // namespace Velmora
