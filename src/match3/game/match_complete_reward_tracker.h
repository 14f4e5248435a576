#pragma once

#include <string>

#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"

namespace Velmora::MatchThree {

// Adds up what a won level is worth, item by item, for those who show it.
class MatchCompleteRewardTracker {
public:
    void AddReward(const std::string& itemID, int quantity) { m_pendingRewards[itemID] += quantity; }
    void AddReward(const ItemInformation& item) { AddReward(item.ItemID, item.Quantity); }

    const engine::OrderedMap<std::string, int>& GetPendingRewards() const { return m_pendingRewards; }
    int GetNumberPendingRewards(const std::string& itemID) const {
        const int* quantity = m_pendingRewards.Find(itemID);
        return quantity ? *quantity : 0;
    }

private:
    engine::OrderedMap<std::string, int> m_pendingRewards;
};

}  // namespace Velmora::MatchThree
