/*
 * Keeps the player's leagues in step with the clock, the calendar and the save, and pays out what
 * a finished one has won. The getters for the current and the previous league run KeepUpWithTime,
 * which reads the saved leagues if needed, drops those he let pass and begins the one now due.
 * Each league lives both in m_leagues and as an entry in EoCLeagueModel, and the two must change
 * together. A league is then joined, booked with wins and at last claimed, which destroys it. Its
 * rewards depend on its leaderboard and its settings, so they are worked out before that.
 */
#include "events/league/eoc_league_controller.h"

#include <algorithm>

#include "analytics/signals/event_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/services/user_properties_signal.h"
#include "engine/base/log.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

namespace {
constexpr const char* k_saveString = "EoCLeagueController";
}

EoCLeagueState EoCLeagueInstance::StateAt(const DateTime& time) const {
    // Both bounds belong to Running: at exactly StartDate neither comparison holds, and the same
    // goes for EndDate.
    if (time < m_leaderboard->StartDate()) return EoCLeagueState::ComingSoon;
    return time > m_leaderboard->EndDate() ? EoCLeagueState::Finished : EoCLeagueState::Running;
}

EoCLeagueController::EoCLeagueController(ServerSyncedTimeService& clock, GameDataModelProvider& models,
                                         MatchThree::MatchThreeAvailabilityService& availability,
                                         const GlobalRemoteSettingsProvider& remoteSettings,
                                         KZRPrerequisitesService& prerequisites, LeaderboardService& leaderboards,
                                         EoCLeagueCachedSettingsProvider& leagueSettings,
                                         PlayerProvider& playerProvider, engine::SignalBus& signalBus)
    : m_clock(clock),
      m_models(models),
      m_availability(availability),
      m_remoteSettings(remoteSettings),
      m_prerequisites(prerequisites),
      m_leaderboards(leaderboards),
      m_leagueSettings(leagueSettings),
      m_playerProvider(playerProvider),
      m_signalBus(signalBus) {
    // Another save was loaded.
    models.OnDataModelSetEvent.Add(this, [this](const std::string&, IDataModel& model) {
        // Only marks the leagues as unread. The old instances live on until the next
        // KeepUpWithTime reads the save anew, which frees them.
        if (dynamic_cast<EoCLeagueModel*>(&model) || dynamic_cast<LeaderboardModel*>(&model)) m_areLeaguesRead = false;
    });
}

EoCLeagueSettingsModel EoCLeagueController::Settings() const {
    const auto settings = m_remoteSettings.GetDataModelCopy<EoCLeagueSettingsModel>();
    // With no settings to be had the defaults apply, and there KillEocLeague is true, so the
    // leagues stay hidden.
    return settings ? *settings : EoCLeagueSettingsModel();
}

bool EoCLeagueController::AreLeaguesVisible() const {
    const EoCLeagueSettingsModel settings = Settings();
    return !settings.KillEocLeague && m_prerequisites.AreAllPrerequisitesMet(settings.VisiblePrerequisites);
}

const RepeatedEventScheduler& EoCLeagueController::Schedule() {
    if (!m_schedule) m_schedule.emplace(Settings().Schedules);
    return *m_schedule;
}

template <class Fits>
EoCLeagueInstance* EoCLeagueController::Find(Fits fits) const {
    // Gives the first match in the order of m_leagues. The instances sit behind unique_ptr, so the
    // pointer stays good when the vector grows, but not once DestroyLeague or ReadSavedLeagues has
    // removed its league.
    const auto found = std::ranges::find_if(m_leagues, [&fits](const auto& league) { return fits(*league); });
    return found == m_leagues.end() ? nullptr : found->get();
}

// --- which there are

EoCLeagueInstance* EoCLeagueController::GetCurrentLeague() {
    // Returns before KeepUpWithTime, so asking while the leagues are hidden neither begins nor
    // drops one.
    if (!AreLeaguesVisible()) return nullptr;
    KeepUpWithTime();
    auto* league = Find([this](const auto& one) { return GetCurrentState(one) == EoCLeagueState::Running; });
    // Who has joined goes on, also when new levels have put off the end of the story.
    return league && (league->IsPlayerPresent() || IsPlayerEligibleForHype()) ? league : nullptr;
}

EoCLeagueInstance* EoCLeagueController::GetPreviousLeague() {
    // Only the kill switch counts here, not the visibility prerequisites, so a reward stays within
    // reach when those no longer hold.
    if (Settings().KillEocLeague) return nullptr;
    KeepUpWithTime();
    return Find([this](const auto& one) { return GetCurrentState(one) == EoCLeagueState::Finished; });
}

const ScheduledEvent* EoCLeagueController::GetComingSoonLeague() {
    return AreLeaguesVisible() && IsPlayerEligibleToJoinLeague() ? Schedule().GetNextEventForDate(m_clock.UtcNow())
                                                                 : nullptr;
}

std::optional<DateTime> EoCLeagueController::GetStartDateOfNextEvent() {
    // Asks the calendar alone, whatever the player's level, unlike GetComingSoonLeague.
    const ScheduledEvent* next = Schedule().GetNextEventForDate(m_clock.UtcNow());
    return next ? std::optional(next->StartDate) : std::nullopt;
}

// A league that the player has not joined is kept only as long as he can.
void EoCLeagueController::KeepUpWithTime() {
    // SaveLeague, DestroyLeague and ReadSavedLeagues leave the saved entries and m_leagues equally
    // many, so a differing count means that the save is not the one they were read from.
    const auto& saved = m_models.GetOrRegisterForCurrentPlayer<EoCLeagueModel>().CachedLeagueModels;
    // Another player has no leagues yet.
    if (!m_areLeaguesRead || saved.size() != m_leagues.size()) ReadSavedLeagues();
    // The search starts afresh after each removal, as DestroyLeague changes m_leagues; each pass
    // takes one league away, so the loop ends. A league that he joined stays after its end, until
    // it is claimed.
    const auto isGone = [this](const EoCLeagueInstance& league) {
        return !league.IsPlayerPresent() && GetCurrentState(league) != EoCLeagueState::Running;
    };
    while (const EoCLeagueInstance* gone = Find(isGone)) DestroyLeague(*gone);
    // Looked up after the clearing. A joined league whose own dates still run keeps a new one from
    // beginning, even if the calendar says otherwise by now.
    const bool isRunning = Find([this](const auto& one) { return GetCurrentState(one) == EoCLeagueState::Running; });
    if (!isRunning && IsPlayerEligibleForHype()) BeginRunningLeague();
}

// Their dates stand with their leaderboards: the calendar may have changed since.
void EoCLeagueController::ReadSavedLeagues() {
    // Frees the instances, so LastSeenPlace, which is not saved, starts out empty again.
    m_leagues.clear();
    auto& saved = m_models.GetOrRegisterForCurrentPlayer<EoCLeagueModel>().CachedLeagueModels;
    std::vector<std::string> lost;
    for (const auto& [id, league] : saved) {
        if (auto leaderboard = m_leaderboards.GetLeaderboard(league.LeaderboardID)) {
            m_leagues.push_back(std::make_unique<EoCLeagueInstance>(league.Index, id, std::move(leaderboard),
                                                                    league.MasteryLevelProgress));
            continue;
        }
        engine::Log::Error("[ZeVE] Could not retrieve leaderboard {} for league {} - skipping league.",
                           league.LeaderboardID, id);
        // Erased only after the loop, so that the map is not changed while it is walked. Left in,
        // such an entry would keep the counts apart, and KeepUpWithTime would read the save again
        // on each call.
        lost.push_back(id);
    }
    for (const std::string& id : lost) saved.erase(id);
    m_areLeaguesRead = true;
}

void EoCLeagueController::BeginRunningLeague() {
    const ScheduledEvent* event = Schedule().GetActiveScheduledEventForDate(m_clock.UtcNow());
    if (!event) return;
    // With Index 7 the league is EoCLeague_7 and its board EoCLeague_7_Leaderboard.
    // FakeLeaderboard draws its opponents from the board's ID, so another pattern here would bring
    // other opponents.
    const std::string id = fmt::format("EoCLeague_{}", event->Index);
    // In a new calendar it may have the name of one that still owes the player something.
    if (Find([&id](const auto& league) { return league.ID() == id; })) return;
    auto leaderboard = m_leaderboards.CreateLeaderboard({.ID = id + "_Leaderboard",
                                                         .StartDate = event->StartDate,
                                                         .EndDate = event->EndDate,
                                                         .ScoreType = m_leagueSettings.GetSettings(id)->ScoreType});
    m_leagues.push_back(std::make_unique<EoCLeagueInstance>(event->Index, id, std::move(leaderboard)));
    SaveLeague(*m_leagues.back());
}

void EoCLeagueController::SaveLeague(const EoCLeagueInstance& league) {
    // Adds the entry or overwrites the one with the same ID, so it serves a new league as well as
    // changed progress. The player's score is not part of it; that is saved with the board.
    m_models.GetOrRegisterForCurrentPlayer<EoCLeagueModel>().CachedLeagueModels[league.ID()] = {
        league.Index(), league.ID(), league.Leaderboard().ID(), league.MasteryLevelProgress};
    m_models.RequestWriteProgressSaveDataToExternal(k_saveString);
}

// The instance must go last: the calls before it still read their IDs from it, and erase_if frees
// it together with its board. The reference is dead on return.
void EoCLeagueController::DestroyLeague(const EoCLeagueInstance& league) {
    m_models.GetOrRegisterForCurrentPlayer<EoCLeagueModel>().CachedLeagueModels.erase(league.ID());
    m_leaderboards.RemoveLeaderboard(league.Leaderboard().ID());
    m_leagueSettings.DestroyCachedSettings(league.ID());
    std::erase_if(m_leagues, [&league](const auto& one) { return one.get() == &league; });
}

// --- how far the player is from them

int EoCLeagueController::M3LevelForHype() const {
    // With 500 as the last level and a HypeLevelOffset of 20 this gives 480. If new levels raise
    // the last one to 540 it moves to 520, so a player at 490 is out of reach again.
    return m_availability.GetLastLevelAvailable() - Settings().HypeLevelOffset;
}
int EoCLeagueController::M3LevelForJoin() const {
    // With 500 as the last level and a JoinLevelOffset of 5 this gives 495.
    return m_availability.GetLastLevelAvailable() - Settings().JoinLevelOffset;
}

bool EoCLeagueController::IsPlayerEligibleForHype() const {
    return m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex >=
           M3LevelForHype();
}

bool EoCLeagueController::IsPlayerEligibleToJoinLeague() const {
    const auto& progress = m_models.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // The last level stays the current one when it is won.
    if (Settings().JoinLevelOffset == 0) return progress.EndOfContentReached;
    // Reaching the level is enough, it need not be won: with M3LevelForJoin at 495, an index of
    // 495 passes.
    return progress.CurrentLevelIndex >= M3LevelForJoin();
}

// --- what he does in them

void EoCLeagueController::JoinCurrentPlayerToLeague(EoCLeagueInstance& league) {
    // Only the league's state is checked here. Whether his level lets him join is for the caller
    // to ask, with IsPlayerEligibleToJoinLeague.
    if (GetCurrentState(league) != EoCLeagueState::Running)
        return engine::Log::Error("[ZeVE] Tried to join player to league {}, but it is not Running", league.ID());
    // Only that there is one counts: the board is his own, and he needs no account for it.
    league.Leaderboard().JoinPlayer(m_playerProvider.Player().Identifier());
    // Saved before the signal and the event go out, so listeners find him already joined.
    m_leaderboards.Save(league.Leaderboard());
    m_signalBus.Fire(EventStartedSignal{AnalyticsEventIdentifiers::k_eocLeague});
    OnLeagueChanged.Raise();
}

void EoCLeagueController::BookWin(EoCLeagueInstance& league, int trophies) {
    // The score belongs to the board and the progress to the league's entry, so each is saved on
    // its own. At 12 trophies a win of 3 makes 15, while MasteryLevelProgress goes up by one
    // whatever the number.
    FakeLeaderboard& leaderboard = league.Leaderboard();
    leaderboard.SetPlayerScore(leaderboard.PlayerScore() + trophies);
    m_leaderboards.Save(leaderboard);
    ++league.MasteryLevelProgress;
    SaveLeague(league);
    m_signalBus.Fire(UserPropertiesSignal{{{"eoc_league_trophies", leaderboard.PlayerScore()}}});
    // Worked out after the new score is set, so it takes this win into account. It counts from 0,
    // whereas GetPlace counts from 1.
    m_signalBus.Fire(
        UserPropertiesSignal{{{"eoc_league_position", leaderboard.PlayerIndexAt(m_clock.UtcNow()).value_or(0)}}});
}

std::vector<ItemInformation> EoCLeagueController::GetRewardsForPosition(const EoCLeagueInstance& league, int position) {
    // The settings are found by the league's ID, so this has to run before DestroyLeague drops the
    // cached ones.
    const auto settings = m_leagueSettings.GetSettings(league.ID());
    const RewardBanding* band = settings->GetRewardBandingForPosition(position);
    return band ? band->Rewards : std::vector<ItemInformation>();
}

// A place alone wins nothing.
std::vector<ItemInformation> EoCLeagueController::GetRewardsForCurrentPosition(const EoCLeagueInstance& league) {
    if (league.Leaderboard().PlayerScore() < 1) return {};
    // The board counts its opponents only up to EndDate, so after the end the place is the same
    // however late he claims. There is none if he never joined.
    const auto position = league.Leaderboard().PlayerIndexAt(m_clock.UtcNow());
    return position ? GetRewardsForPosition(league, *position) : std::vector<ItemInformation>();
}

// A league that is not finished is left alone and gives nothing. A finished one is destroyed even
// when its place won nothing, and the caller must not touch it afterwards.
std::vector<ItemInformation> EoCLeagueController::ClaimRewardsForFinishedLeague(EoCLeagueInstance& league) {
    if (GetCurrentState(league) != EoCLeagueState::Finished) return {};
    std::vector<ItemInformation> rewards;
    {
        // A game that is killed has given the reward and forgotten the league, or neither.
        const engine::JointWrite together;
        // The rewards are looked up while the board and the cached settings still exist;
        // DestroyLeague then removes both.
        rewards = m_playerProvider.Player().AddRewards(GetRewardsForCurrentPosition(league), false);
        DestroyLeague(league);
        m_models.RequestWriteProgressSaveDataToExternal(k_saveString);
    }
    // Comes after the block, so the joint write is over and the league gone from m_leagues before
    // listeners ask again. Nothing from here on may use league.
    m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_eocLeague,
                                              .RewardsCollected = rewards,
                                              .EventItemsInTier = static_cast<int>(rewards.size())});
    OnLeagueChanged.Raise();
    return rewards;
}

}  // namespace Velmora
