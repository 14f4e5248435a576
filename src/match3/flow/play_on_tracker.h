#pragma once

#include <algorithm>
#include <vector>

#include "match3/settings/match_three_game_settings_model.h"

namespace Velmora::MatchThree {

// What it costs to play on after running out of moves: more each time, until the last price, which stays. A new visit
// to a level begins with the first price.
class PlayOnTracker {
public:
    explicit PlayOnTracker(std::vector<PlayOnTier> playOnCostTiers) : m_playOnCostTiers(std::move(playOnCostTiers)) {}

    // Nothing when there are no prices.
    int NextPlayOnCost() const { return m_playOnCostTiers.empty() ? 0 : m_playOnCostTiers[m_paid].value; }
    void PlayOnPaidAndAccepted() {
        m_paid = std::min(m_paid + 1, std::max<std::size_t>(m_playOnCostTiers.size(), 1) - 1);
    }

private:
    std::vector<PlayOnTier> m_playOnCostTiers;
    std::size_t m_paid = 0;
};

}  // namespace Velmora::MatchThree
