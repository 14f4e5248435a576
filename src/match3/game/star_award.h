#pragma once

#include "match3/game/level_win_account.h"
#include "match3/game/match_complete_reward_tracker.h"
#include "match3/levels/rewards_loader.h"

namespace Velmora::MatchThree {

// What the story pays for a level: a star, and whatever else the level promises.
class StarAward {
public:
    StarAward(LevelWinAccount& winAccount, const MatchGameController& matchGameController,
              MatchCompleteRewardTracker& rewards, const RewardsLoader& rewardsLoader);
    ~StarAward() { m_winAccount.BookWinEvent.RemoveAll(this); }
    StarAward(const StarAward&) = delete;
    StarAward& operator=(const StarAward&) = delete;

private:
    void OnLevelWon(const LevelWin& win);

    LevelWinAccount& m_winAccount;
    const MatchGameController& m_matchGameController;
    MatchCompleteRewardTracker& m_rewards;
    const RewardsLoader& m_rewardsLoader;
};

}  // namespace Velmora::MatchThree
