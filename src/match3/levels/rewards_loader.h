#pragma once

#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/base/ordered_map.h"

namespace Velmora::MatchThree {

struct RawRewardInfo {
    std::string itemID;
    int amount = 0;
    std::string parameters;
    DESCRIBE(RawRewardInfo, (), itemID, amount, parameters)
};

// What the levels promise besides their star: a level file names a tag, and RewardsList.json tells what it stands for.
struct RewardsLoader {
    static constexpr const char* k_rewardsFilePath = "RewardsList";

    std::vector<RawRewardInfo> DefaultReward;  // for tags that the map does not know
    engine::OrderedMap<std::string, std::vector<RawRewardInfo>> RewardMap;

    std::vector<ItemInformation> GetRewardForTag(const std::string& rewardTag) const;

    DESCRIBE(RewardsLoader, (), DefaultReward, RewardMap)
};

}  // namespace Velmora::MatchThree
