#pragma once

#include <string>

#include "economy/player/player.h"
#include "engine/base/ordered_map.h"

namespace Velmora::MatchThree {

// Gives the player what a won level is worth, and adds it up, item by item, for those who show it.
class MatchCompleteRewardTracker {
public:
    explicit MatchCompleteRewardTracker(PlayerProvider& playerProvider) : m_playerProvider(playerProvider) {}

    void Grant(const ItemInformation& item) {
        for (const ItemInformation& granted : m_playerProvider.Player().AddRewards({item}, false)) AddReward(granted);
    }
    // For what the player has already, such as the trophies that a league counts itself.
    void AddReward(const ItemInformation& item) { m_pendingRewards[item.ItemID] += item.Quantity; }

    const engine::OrderedMap<std::string, int>& GetPendingRewards() const { return m_pendingRewards; }

private:
    PlayerProvider& m_playerProvider;
    engine::OrderedMap<std::string, int> m_pendingRewards;
};

}  // namespace Velmora::MatchThree
