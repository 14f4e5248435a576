#pragma once

#include "match3/game/level_win_account.h"
#include "match3/game/match_complete_reward_tracker.h"
#include "match3/game/match_level_difficulty_breaker_provider.h"
#include "match3/game/match_three_session_model.h"
#include "match3/levels/match_complete_event_reward_provider.h"

namespace Velmora::MatchThree {

// What live events pay for a level, whether the player has won it before or not. What was promised when the level began
// holds, also when an event ends meanwhile.
class EventRewardsAward {
public:
    EventRewardsAward(LevelWinAccount& winAccount, MatchCompleteRewardTracker& rewards,
                      const MatchCompleteEventRewardProvider& events, const MatchDifficultyProvider& difficulty,
                      const LevelConfigurationDataProvider& levelConfiguration);
    ~EventRewardsAward() { m_winAccount.BookWinEvent.RemoveAll(this); }
    EventRewardsAward(const EventRewardsAward&) = delete;
    EventRewardsAward& operator=(const EventRewardsAward&) = delete;

    const std::vector<MatchCompleteEventRewardProvider::Promise>& Promises() const { return m_promises; }
    // Whether giving the level up loses something that the player collects.
    bool IsLosingWorthAWarning() const;
    void AddTo(MatchThreeSessionModel& attempt) const;

private:
    void OnLevelWon();

    LevelWinAccount& m_winAccount;
    MatchCompleteRewardTracker& m_rewards;
    const MatchCompleteEventRewardProvider& m_events;
    const std::vector<MatchCompleteEventRewardProvider::Promise> m_promises;
};

}  // namespace Velmora::MatchThree
