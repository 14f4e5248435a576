/*
 * Keeps a list of the registered event rewards and asks each of them, for a given level, what it
 * would pay. The list holds bare pointers and owns nothing.
 */
#include "match3/levels/match_complete_event_reward_provider.h"

#include <algorithm>

namespace Velmora::MatchThree {

void MatchCompleteEventRewardProvider::Register(ILevelEventReward& event) {
    // Events are told apart by address. Registering one twice has no effect, as otherwise its
    // promise would appear twice.
    if (!IsRegistered(event)) m_events.push_back(&event);
}

bool MatchCompleteEventRewardProvider::IsRegistered(const ILevelEventReward& event) const {
    return std::ranges::find(m_events, &event) != m_events.end();
}

std::vector<MatchCompleteEventRewardProvider::Promise> MatchCompleteEventRewardProvider::GetPromises(
    LevelKind kind, const std::string& difficulty) const {
    std::vector<Promise> promises;
    for (ILevelEventReward* event : m_events) {
        auto rewards = event->GetRewards(kind, difficulty);
        // Amounts of zero or less go before the check for emptiness, so an event that offers only
        // such items makes no promise at all.
        std::erase_if(rewards, [](const ItemInformation& reward) { return reward.Quantity <= 0; });
        if (!rewards.empty()) promises.push_back({event, std::move(rewards)});
    }
    return promises;
}

}  // namespace Velmora::MatchThree
