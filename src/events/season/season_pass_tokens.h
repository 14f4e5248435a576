/*
 * Plugs the season's tokens into the rewards for completed levels, for as long as the object
 * lives.
 */
#pragma once

#include "events/season/season_pass_event_controller.h"
#include "match3/levels/match_complete_event_reward_provider.h"

namespace Velmora {

// The tokens that each won level brings, until the season's last tier is reached.
class SeasonPassTokens : public MatchThree::ILevelEventReward {
public:
    SeasonPassTokens(const SeasonPassEventController& seasons, MatchThree::MatchCompleteEventRewardProvider& levels)
        : m_seasons(seasons), m_levels(levels) {
        // The provider is given this very object, so it has to outlive it: the destructor still
        // calls it.
        levels.Register(*this);
    }
    ~SeasonPassTokens() override { m_levels.UnRegister(*this); }
    // A copy would never have been registered, yet its destructor would unregister it.
    SeasonPassTokens(const SeasonPassTokens&) = delete;
    SeasonPassTokens& operator=(const SeasonPassTokens&) = delete;

    std::vector<ItemInformation> GetRewards(LevelKind kind, const std::string& difficulty) const override;
    void Credit(const std::vector<ItemInformation>& rewards) override;
    void AddTo(MatchThree::MatchThreeSessionModel& attempt, const ItemInformation& promised, int won) const override;

private:
    const SeasonPassEventController& m_seasons;
    MatchThree::MatchCompleteEventRewardProvider& m_levels;
};

}  // namespace Velmora
