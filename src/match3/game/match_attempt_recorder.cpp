/*
 * Follows one attempt at a level in m_session and sends it out as a Match3AccountSignal. The
 * game's events fill the session in as play goes on, and Account adds what is known only at the
 * end. A win is put into UntoldWinsModel as soon as it is booked, and taken out when
 * TriggerAccountEvent tells it; one that was never told, because the program ended first, is left
 * for UntoldWinsModel::Tell.
 */
#include "match3/game/match_attempt_recorder.h"

#include <algorithm>

#include "core/persistence/serialization/saved_models.h"
#include "match3/boosts/boost_signals.h"

namespace Velmora::MatchThree {

REGISTER_SAVED_MODEL(UntoldWinsModel, SavedAs::Trace);

namespace {

// The difficulty breaker total is read when the signal goes out, so a win told late carries the
// player's number of that moment.
void Tell(const MatchThreeSessionModel& attempt, GameDataModelProvider& models, engine::SignalBus& signalBus) {
    const auto& statistics = models.GetOrRegisterForCurrentPlayer<Match3LevelStatsDataModel>();
    signalBus.Fire(Match3AccountSignal{attempt, statistics.DifficultyBreakersAppliedAllLevels});
}

}  // namespace

void UntoldWinsModel::Tell(GameDataModelProvider& models, engine::SignalBus& signalBus) {
    auto& untold = models.GetOrRegisterForCurrentPlayer<UntoldWinsModel>().Wins;
    // The list is emptied before the first signal goes out, so a listener that leads back here
    // finds nothing to tell twice. The qualified name is needed because the member Tell hides the
    // free function.
    for (const MatchThreeSessionModel& win : std::exchange(untold, {})) MatchThree::Tell(win, models, signalBus);
}

// The tests run from high to low, so each needs only its lower edge. The edges differ: 90 is still
// a close_fail, but 80 is already a bad_fail and 50 a complete_fail.
const char* MatchThreeSessionModel::ObjectiveBand() const {
    const int percentage = ObjectivePercentageCompleted;
    if (percentage > 100) return "overkill";
    if (percentage == 100) return "pass";
    if (percentage >= 90) return "close_fail";
    if (percentage > 80) return "fail";
    if (percentage > 50) return "bad_fail";
    if (percentage > 0) return "complete_fail";
    return "no_progress";
}

MatchAttemptRecorder::MatchAttemptRecorder(MatchGameController& matchGameController, LevelWinAccount& winAccount,
                                           MatchResults& results, const MatchCompleteRewardTracker& rewards,
                                           const EventRewardsAward& eventRewards, const PerformanceMonitor* performance,
                                           LevelConfigurationDataProvider& levelConfiguration,
                                           PreGameBoostsManager& preGameBoosts, PlayerLivesController& livesController,
                                           const MatchLevelDifficultyBreakerProvider& difficultyBreaker,
                                           GameDataModelProvider& gameDataModelProvider, EventNotifier& eventNotifier,
                                           engine::SignalBus& signalBus)
    : m_matchGameController(matchGameController),
      m_winAccount(winAccount),
      m_results(results),
      m_rewards(rewards),
      m_eventRewards(eventRewards),
      m_performance(performance),
      m_preGameBoosts(preGameBoosts),
      m_livesController(livesController),
      m_difficultyBreaker(difficultyBreaker),
      m_gameDataModelProvider(gameDataModelProvider),
      m_eventNotifier(eventNotifier),
      m_signalBus(signalBus) {
    // What the level request knows is copied now; the facts that need a board wait for OnNewGrid.
    m_session.LevelStarted = DateTime::UtcNow();
    m_session.Mode = levelConfiguration.Request().Mode();
    m_session.LevelId = levelConfiguration.Request().Number();
    m_session.LevelName = levelConfiguration.LevelID();
    m_session.LevelFilename = levelConfiguration.LevelFileName();
    matchGameController.OnNewGridEvent.Add(this, &MatchAttemptRecorder::OnNewGrid);
    matchGameController.OnResolutionCompleteEvent.Add(this, &MatchAttemptRecorder::OnResolutionComplete);
    matchGameController.OnResolutionPlaybackCompleteEvent.Add(this, &MatchAttemptRecorder::OnPlaybackComplete);
    winAccount.WinBookedEvent.Add(this, &MatchAttemptRecorder::OnWinBooked);
    preGameBoosts.OnPreGameBoostUsed.Add(this, &MatchAttemptRecorder::OnBoostUsed);
    // Boosts are reported in two ways, by the event for those chosen before the game and by this
    // signal; both end in OnBoostUsed.
    signalBus.Subscribe<ConsumeBoostSignal>(this,
                                            [this](const ConsumeBoostSignal& signal) { OnBoostUsed(signal.BoostID); });
}

// Takes back each subscription of the constructor. One that is added there needs its counterpart
// here, or its source would call a recorder that is gone. For the same reason the sources must
// outlive the recorder.
MatchAttemptRecorder::~MatchAttemptRecorder() {
    m_matchGameController.OnNewGridEvent.RemoveAll(this);
    m_matchGameController.OnResolutionCompleteEvent.RemoveAll(this);
    m_matchGameController.OnResolutionPlaybackCompleteEvent.RemoveAll(this);
    m_winAccount.WinBookedEvent.RemoveAll(this);
    m_preGameBoosts.OnPreGameBoostUsed.RemoveAll(this);
    m_signalBus.Unsubscribe<ConsumeBoostSignal>(this);
}

// The first board tells what the level is like.
void MatchAttemptRecorder::OnNewGrid() {
    // A filled LevelType marks the level as described, so later boards of the attempt change
    // nothing. Objectives of types A and B give "A_B".
    if (!m_session.LevelType.empty()) return;
    const GameStateModel& game = *m_matchGameController.StateModel();
    for (const auto& objective : game.ObjectiveModel().Objectives()) {
        if (!m_session.LevelType.empty()) m_session.LevelType += '_';
        m_session.LevelType += objective->Type();
    }
    // A level without a move count has no limit.
    m_session.HasMovesLimit = game.MoveCount() != nullptr;
    m_session.MovesLimit = m_session.MovesRemaining = game.MovesRemaining();
    m_session.NumberColoursDistributed =
        m_matchGameController.Resolver()->RuleContainer().GetNumberDistributedColouredTokens();
}

void MatchAttemptRecorder::OnResolutionComplete() {
    const auto& stages = m_matchGameController.Resolver()->AllResolutionStages();
    // Counts stages and not tokens: a shuffle that moves 40 tokens in one stage adds 1. This
    // stands before the hero mode check, so shuffles there count too.
    m_session.NumShuffles += static_cast<int>(std::ranges::count_if(stages, [](const auto& stage) {
        return std::ranges::any_of(stage->MovedEntities(), [](const auto& movement) {
            return movement->cause == Grid::EntityMovementCause::Shuffle;
        });
    }));
    // Hero mode turns the moves that are left into specials. Going on would bring MovesRemaining
    // down with them, where it should keep what the player had left at the win.
    if (m_matchGameController.IsHeroModeActive()) return;
    const Grid::GridResolutionStage& first = *stages.front();
    // The first stage holds the player's input. A move that did not succeed, or the use of a
    // boost, costs no move here.
    if (first.SuccessfulPlayerInput && first.ActiveBoost.empty()) ++m_session.MovesUsed;
    m_session.MovesRemaining = m_matchGameController.StateModel()->MovesRemaining();
}

// A win forgets how often the player was helped, so that is read before.
void MatchAttemptRecorder::OnPlaybackComplete() {
    // A tier below 0 means that none was noted yet, so the first reading stays for the whole
    // attempt.
    if (m_session.DifficultyBreakerTier >= 0 || !m_difficultyBreaker.WasApplied()) return;
    m_session.DifficultyBreakerTier = m_difficultyBreaker.TierIndex();
    m_session.NumberDifficultyBreakerTiersApplied = m_results.DifficultyBreakersApplied();
}

void MatchAttemptRecorder::OnBoostUsed(const std::string& boostID) {
    m_session.IncreaseBoostUsed(boostID);
    EventNotifierArgs args{"onBoostUsed", {}};
    args.Parameters["BoostID"] = boostID;
    m_eventNotifier.NotifyListeners(args);
}

int MatchAttemptRecorder::GetObjectivesPercentageCompleted() const {
    const Grid::GridResolver* resolver = m_matchGameController.Resolver();
    const GameObjectiveModel* model = resolver ? resolver->ObjectiveModel() : nullptr;
    // No board, no model or no objectives all count as 0, which ObjectiveBand calls no_progress.
    if (!model || !model->Any()) return 0;
    int sum = 0;
    for (const auto& objective : model->Objectives()) sum += objective->PercentageComplete();
    // The plain mean, rounded down: 100, 100 and 50 give 250 / 3, so 83.
    return sum / static_cast<int>(model->Objectives().size());
}

// One event for all recorders, made at its first use. Listeners get the session itself and may add
// to it before it is stored or sent. They stay subscribed when a recorder goes.
engine::Event<MatchThreeSessionModel&>& MatchAttemptRecorder::AccountingEvent() {
    static engine::Event<MatchThreeSessionModel&> event;
    return event;
}

// May run more than once for an attempt, as when a win is booked and later told. It therefore sets
// values and does not add to them, and its listeners must bear a repeated call too.
void MatchAttemptRecorder::Account(Outcome outcome) {
    m_session.Result = outcome;
    m_session.LevelFinished = DateTime::UtcNow();
    m_session.ObjectivePercentageCompleted = GetObjectivesPercentageCompleted();
    m_session.CoinsPostHero = m_matchGameController.HeroModeCoins();
    const int* stars = m_rewards.GetPendingRewards().Find(ItemBankTypes::k_star);
    m_session.StarsEarned = stars ? *stars : 0;
    m_session.LivesLeft = m_livesController.TryGetItemQuantityForResource().value_or(0);
    // The monitor may be missing; load time and frame rate then stay as they were.
    if (m_performance) {
        const auto performance = m_performance->GetScenePerformance(PerformanceDefs::k_m3Scene);
        m_session.LoadTime = performance.loadTime;
        m_session.FrameRate = performance.frameRate;
    }
    m_eventRewards.AddTo(m_session);
    // Raised last, so that listeners see a session that is otherwise complete.
    AccountingEvent().Raise(m_session);
}

void MatchAttemptRecorder::OnWinBooked() {
    // Read once, at the booking. Account reads CoinsPostHero again when the attempt is told, so
    // the two together show what hero mode added.
    m_session.CoinsPreHero = m_matchGameController.HeroModeCoins();
    Account(Outcome::Won);
    // Runs inside the joint write of LevelWinAccount, so the untold win is stored along with the
    // progress it belongs to. The list gets a copy; later changes to m_session do not reach it.
    m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<UntoldWinsModel>().Wins.push_back(m_session);
}

void MatchAttemptRecorder::TriggerAccountEvent(Outcome outcome) {
    Account(outcome);
    auto& untold = m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<UntoldWinsModel>().Wins;
    // The newest entry is the one that OnWinBooked added. It goes before the signal is sent, for
    // UntoldWinsModel::Tell would otherwise tell the same win again. The list can be empty by now,
    // as that function clears it.
    if (m_session.Passed() && !untold.empty()) untold.pop_back();
    Tell(m_session, m_gameDataModelProvider, m_signalBus);
}

}  // namespace Velmora::MatchThree
