/*
 * Joins the player to the current league, picks the league level he plays next, and books the
 * trophies of a won one. The level comes from a list that is rebuilt on each call and indexed with
 * the league's MasteryLevelProgress, so no list is kept here. As an ILevelEventReward registered
 * with the reward provider, it names the trophy in GetRewards and books it in Credit.
 */
#include "events/league/zeve_event_controller.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "content/packs/hash_utils.h"
#include "core/utils/list_utils.h"
#include "core/utils/log_utils.h"
#include "match3/game/match_three_session_model.h"

namespace Velmora {

ZeVEEventController::ZeVEEventController(EoCLeagueController& leagues, EoCLeagueCachedSettingsProvider& leagueSettings,
                                         MatchThree::MatchThreeAvailabilityService& availability,
                                         const GlobalRemoteSettingsProvider& remoteSettings,
                                         MatchThree::MatchCompleteEventRewardProvider& levelRewards)
    : m_leagues(leagues),
      m_leagueSettings(leagueSettings),
      m_availability(availability),
      m_remoteSettings(remoteSettings),
      m_levelRewards(levelRewards) {
    // The provider is given this very object and the destructor takes it back, so the provider
    // must outlive it.
    levelRewards.Register(*this);
}

bool ZeVEEventController::IsJoinedOrTryJoinCurrentLeague() {
    EoCLeagueInstance* league = m_leagues.GetCurrentLeague();
    if (!league) return false;
    if (!league->IsPlayerPresent() && m_leagues.IsPlayerEligibleToJoinLeague())
        m_leagues.JoinCurrentPlayerToLeague(*league);
    // Asked anew rather than assumed, since he may not be eligible or the joining may not have
    // worked.
    return league->IsPlayerPresent();
}

std::optional<int> ZeVEEventController::GetPlayersCurrentScore() {
    const EoCLeagueInstance* league = m_leagues.GetCurrentLeague();
    if (!league || !league->IsPlayerPresent()) return {};
    return league->Leaderboard().PlayerScore();
}

// --- its levels

std::vector<int> ZeVEEventController::BuildMasteryLevelList(const EoCLeagueInstance& league) {
    // A copy, because the erasing and shuffling below must not change the pool in the settings.
    std::vector<int> levels = m_leagueSettings.GetSettings(league.ID())->MasterLevelPool;
    // Only those that everybody in it has won.
    std::erase_if(levels, [end = m_leagues.M3LevelForHype()](int level) { return level < 1 || level >= end; });
    // The seed comes from the league's ID, so each call shuffles the same levels into the same
    // order. With a random seed, the progress would point to another level each time.
    RandomNumberProvider random(Content::HashUtils::CreateIntSeedFromString(league.ID()));
    ListUtils::Shuffle(levels, random);
    return levels;
}

std::optional<LevelRequest> ZeVEEventController::GetCurrentMasteryLevel() {
    const EoCLeagueInstance* league = m_leagues.GetCurrentLeague();
    const std::vector<int> levels = league ? BuildMasteryLevelList(*league) : std::vector<int>();
    if (levels.empty()) return {};
    const int progress = league->MasteryLevelProgress;
    // The progress runs on past the end of the list while the index wraps: with 3 levels and a
    // progress of 4, this is levels[1], shown as number 5.
    LevelRequest request{.level = levels[static_cast<std::size_t>(progress) % levels.size()],
                         .kind = LevelKind::ZuvodoReZozovuRazevirure,
                         .number = progress + 1,
                         .titleKey = "T[CUP_LEVEL_NUMBER]"};
    const auto settings = m_remoteSettings.GetDataModelCopy<EoCLeagueSettingsModel>();
    if (!settings) return request;
    const auto& changes = settings->MasteryLevelOverrides;
    const auto change = std::ranges::find(changes, request.level, &MasteryLevelOverride::LevelIndex);
    // An override without a moves limit sets 0 here, whatever its MovesOverride says. A level
    // without an override keeps the default of the request.
    if (change != changes.end()) request.moves = change->HasMovesLimit ? change->MovesOverride : 0;
    return request;
}

// --- what a won level of the league brings

std::vector<ItemInformation> ZeVEEventController::GetRewards(LevelKind kind, const std::string&) const {
    if (kind != LevelKind::ZuvodoReZozovuRazevirure) return {};
    return {{ItemBankTypes::k_zeveTrophy, 1}};
}

// A level that was begun in time counts, also when the league has ended meanwhile.
void ZeVEEventController::Credit(const std::vector<ItemInformation>& rewards) {
    EoCLeagueInstance* league = m_leagues.GetCurrentLeague();
    // The current league comes first if he is in it; otherwise the win goes to the previous one.
    if (!league || !league->IsPlayerPresent()) league = m_leagues.GetPreviousLeague();
    if (!league) return LogUtils::WarningLog("A level of the league was won, but there is no league");
    for (const ItemInformation& trophies : rewards) m_leagues.BookWin(*league, trophies.Quantity);
}

// Its trophies stand on the leaderboard, not in the accounts.
void ZeVEEventController::AddTo(MatchThree::MatchThreeSessionModel& attempt, const ItemInformation&, int) const {
    attempt.AddEvent(AnalyticsEventIdentifiers::k_eocLeague);
}

}  // namespace Velmora
