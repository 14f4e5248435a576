/*
 * Pays for a new win of a standard level: one star, then the rewards that the loader has for the
 * level's tag.
 */
#include "match3/game/star_award.h"

namespace Velmora::MatchThree {

StarAward::StarAward(LevelWinAccount& winAccount, const MatchGameController& matchGameController,
                     MatchCompleteRewardTracker& rewards, const RewardsLoader& rewardsLoader)
    : m_winAccount(winAccount),
      m_matchGameController(matchGameController),
      m_rewards(rewards),
      m_rewardsLoader(rewardsLoader) {
    winAccount.BookWinEvent.Add(this, &StarAward::OnLevelWon);
}

void StarAward::OnLevelWon(const LevelWin& win) {
    // Repeated wins and other kinds of level pay nothing here.
    if (win.Kind != LevelKind::Standard || !win.IsNew) return;
    m_rewards.Grant({ItemBankTypes::k_star, 1});
    const auto& tags = m_matchGameController.RawLevelData().tags;
    const auto tag = tags.find("rewardTag");
    // The star is granted by now, so a level without the tag still pays it.
    if (tag == tags.end()) return;
    for (const ItemInformation& reward : m_rewardsLoader.GetRewardForTag(tag->second)) m_rewards.Grant(reward);
}

}  // namespace Velmora::MatchThree
