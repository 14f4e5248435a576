/*
 * Turns a reward tag into the items it stands for, falling back on the default reward.
 */
#include "match3/levels/rewards_loader.h"

namespace Velmora::MatchThree {

std::vector<ItemInformation> RewardsLoader::GetRewardForTag(const std::string& rewardTag) const {
    const auto found = RewardMap.find(rewardTag);
    std::vector<ItemInformation> items;
    // Only a tag missing from the map gets the default; one listed without rewards yields nothing.
    for (const RawRewardInfo& reward : found == RewardMap.end() ? DefaultReward : found->second) {
        items.push_back({reward.itemID, reward.amount});
    }
    return items;
}

}  // namespace Velmora::MatchThree
