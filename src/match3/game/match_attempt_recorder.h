#pragma once

#include "analytics/performance_monitor.h"
#include "engine/base/signal_bus.h"
#include "match3/boosts/pre_game_boosts_manager.h"
#include "match3/game/event_rewards_award.h"
#include "match3/game/match_results.h"
#include "match3/game/match_three_session_model.h"
#include "match3/levels/level_library.h"

namespace Velmora::MatchThree {

// Levels that are won and whose celebration is still on. Who ends the game meanwhile has won them all the same: they
// are told at the next start.
struct UntoldWinsModel : DataModel<UntoldWinsModel> {
    std::vector<MatchThreeSessionModel> Wins;
    DESCRIBE(UntoldWinsModel, (), Wins)

    static void Tell(GameDataModelProvider& models, engine::SignalBus& signalBus);
};

// Writes down what happens in an attempt at a level, and hands the record out when the attempt ends.
class MatchAttemptRecorder {
public:
    using Outcome = MatchThreeSessionModel::Outcome;

    MatchAttemptRecorder(MatchGameController& matchGameController, LevelWinAccount& winAccount, MatchResults& results,
                         const MatchCompleteRewardTracker& rewards, const EventRewardsAward& eventRewards,
                         const PerformanceMonitor* performance, LevelConfigurationDataProvider& levelConfiguration,
                         PreGameBoostsManager& preGameBoosts, PlayerLivesController& livesController,
                         const MatchLevelDifficultyBreakerProvider& difficultyBreaker,
                         GameDataModelProvider& gameDataModelProvider, EventNotifier& eventNotifier,
                         engine::SignalBus& signalBus);
    ~MatchAttemptRecorder();
    MatchAttemptRecorder(const MatchAttemptRecorder&) = delete;
    MatchAttemptRecorder& operator=(const MatchAttemptRecorder&) = delete;

    // Before the record is handed out: events add what the level has given for them.
    static engine::Event<MatchThreeSessionModel&>& AccountingEvent();

    const MatchThreeSessionModel& Session() const { return m_session; }
    // A win is told when its celebration is over.
    void TriggerAccountEvent(Outcome outcome);

private:
    void OnNewGrid();
    void OnResolutionComplete();
    void OnPlaybackComplete();
    void OnBoostUsed(const std::string& boostID);
    void OnWinBooked();
    void Account(Outcome outcome);
    int GetObjectivesPercentageCompleted() const;

    MatchGameController& m_matchGameController;
    LevelWinAccount& m_winAccount;
    MatchResults& m_results;
    const MatchCompleteRewardTracker& m_rewards;
    const EventRewardsAward& m_eventRewards;
    const PerformanceMonitor* m_performance;
    PreGameBoostsManager& m_preGameBoosts;
    PlayerLivesController& m_livesController;
    const MatchLevelDifficultyBreakerProvider& m_difficultyBreaker;
    GameDataModelProvider& m_gameDataModelProvider;
    EventNotifier& m_eventNotifier;
    engine::SignalBus& m_signalBus;
    MatchThreeSessionModel m_session;
};

}  // namespace Velmora::MatchThree
