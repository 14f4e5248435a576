/*
 * Hands each reward to a chain of strategies until one reports that it has granted it. Those added
 * are asked in the order of adding, and the inventory strategy is held apart so that it stays last
 * whatever is added later. Failures are logged and show in the result instead of reaching the
 * caller as exceptions.
 */
#include "economy/rewards/general_reward_handler.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "economy/rewards/reward_handling_strategies.h"

namespace Velmora {

GeneralRewardHandler::GeneralRewardHandler(engine::Container& container)
    : m_container(container), m_lastStrategy(container.Make<InventoryRewardHandlingStrategy>()) {
    // An id that would suit several goes to the first.
    Add<CurrencyRewardHandlingStrategy>();
    Add<UnlockableRewardHandlingStrategy>();
    Add<UnlimitedLivesRewardHandlingStrategy>();
    Add<RewardablePreGameBoostRewardHandlingStrategy>();
}

bool GeneralRewardHandler::CanHandle(const ItemInformation& item) const {
    // Asks about the id only and grants nothing, so a later attempt may still fail.
    const auto takes = [&item](const auto& strategy) { return strategy->CanHandleID(item.ItemID); };
    return std::ranges::any_of(m_strategies, takes) || takes(m_lastStrategy);
}

bool GeneralRewardHandler::TryHandleReward(const ItemInformation& item, bool silent) {
    const auto takes = [&](const auto& strategy) { return TryStrategy(*strategy, item, silent); };
    // The search stops at the first success, so no reward is granted twice. A strategy must
    // therefore return false only if it has given nothing.
    if (std::ranges::any_of(m_strategies, takes) || takes(m_lastStrategy)) return true;
    LogUtils::WarningLog(fmt::format("Reward {} {} not handled", item.Quantity, item.ItemID));
    return false;
}

// One that fails leaves the reward to those behind it.
bool GeneralRewardHandler::TryStrategy(IRewardHandlingStrategy& strategy, const ItemInformation& item,
                                       bool silent) const {
    try {
        return strategy.TryHandle(item, silent);
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "granting " + item.ToString());
        return false;
    }
}

std::vector<ItemInformation> GeneralRewardHandler::TryHandleRewards(const std::vector<ItemInformation>& items,
                                                                    bool silent) {
    std::vector<ItemInformation> handled;
    // One refusal doesn't stop the rest: if the second of three fails, the first and third are
    // returned.
    for (const auto& item : items) {
        if (TryHandleReward(item, silent)) handled.push_back(item);
    }
    return handled;
}

}  // namespace Velmora
