#pragma once

#include <string>

#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"

namespace Velmora::MatchThree {

// Adds up what a won level is worth, item by item, for those who show it.
class MatchCompleteRewardTracker {
public:
    void AddReward(const ItemInformation& item) { m_pendingRewards[item.ItemID] += item.Quantity; }

    const engine::OrderedMap<std::string, int>& GetPendingRewards() const { return m_pendingRewards; }

private:
    engine::OrderedMap<std::string, int> m_pendingRewards;
};

}  // namespace Velmora::MatchThree
