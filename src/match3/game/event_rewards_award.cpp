/*
 * Pays what live events promised for a level. The promises are fetched once, in the constructor,
 * for the level's kind and difficulty; a booked win then credits them and adds them to the match
 * rewards, and AddTo writes them into the account of the attempt. Each of these passes over a
 * promise whose event is not registered at that moment.
 */
#include "match3/game/event_rewards_award.h"

#include <algorithm>

namespace Velmora::MatchThree {

EventRewardsAward::EventRewardsAward(LevelWinAccount& winAccount, MatchCompleteRewardTracker& rewards,
                                     const MatchCompleteEventRewardProvider& events,
                                     const MatchDifficultyProvider& difficulty,
                                     const LevelConfigurationDataProvider& levelConfiguration)
    : m_winAccount(winAccount),
      m_rewards(rewards),
      m_events(events),
      m_promises(events.GetPromises(levelConfiguration.Request().kind, difficulty.GetCurrentLevelDifficulty())) {
    winAccount.BookWinEvent.Add(this, &EventRewardsAward::OnLevelWon);
}

void EventRewardsAward::OnLevelWon() {
    for (const auto& [event, rewards] : m_promises) {
        if (!m_events.IsRegistered(*event)) continue;
        // The event books the whole list, while the tracker takes the same rewards one by one.
        event->Credit(rewards);
        for (const ItemInformation& reward : rewards) m_rewards.AddReward(reward);
    }
}

bool EventRewardsAward::IsLosingWorthAWarning() const {
    return std::ranges::any_of(m_promises, [this](const auto& promise) {
        return m_events.IsRegistered(*promise.event) && promise.event->IsWorthAWarning();
    });
}

void EventRewardsAward::AddTo(MatchThreeSessionModel& attempt) const {
    attempt.EventId.clear();  // an attempt that goes on with bought moves is accounted for again
    for (const auto& [event, rewards] : m_promises) {
        if (!m_events.IsRegistered(*event)) continue;
        // A lost attempt still names each event and reward, with a quantity of 0.
        for (const ItemInformation& reward : rewards)
            event->AddTo(attempt, reward, attempt.Passed() ? reward.Quantity : 0);
    }
}

}  // namespace Velmora::MatchThree
