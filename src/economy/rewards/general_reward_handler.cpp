#include "economy/rewards/general_reward_handler.h"

#include "core/utils/log_utils.h"
#include "economy/rewards/reward_handling_strategies.h"

namespace Velmora {

GeneralRewardHandler::GeneralRewardHandler(engine::Container& container) {
    // An id that would suit several goes to the first.
    m_strategies.push_back(container.Make<CurrencyRewardHandlingStrategy>());
    m_strategies.push_back(container.Make<UnlockableRewardHandlingStrategy>());
    m_strategies.push_back(container.Make<PreGameBoostRewardHandlingStrategy>());
    m_strategies.push_back(container.Make<InGameBoostRewardHandlingStrategy>());
    m_strategies.push_back(container.Make<RewardablePreGameBoostRewardHandlingStrategy>());
}

bool GeneralRewardHandler::TryHandleReward(const ItemInformation& item, bool silent) {
    for (const auto& strategy : m_strategies) {
        try {
            if (strategy->TryHandle(item, silent)) return true;
        } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, "granting " + item.ToString()); }
    }
    LogUtils::WarningLog(fmt::format("Reward {} {} not handled", item.Quantity, item.ItemID));
    return false;
}

std::vector<ItemInformation> GeneralRewardHandler::TryHandleRewards(const std::vector<ItemInformation>& items,
                                                                    bool silent) {
    std::vector<ItemInformation> handled;
    for (const auto& item : items) {
        if (TryHandleReward(item, silent)) handled.push_back(item);
    }
    return handled;
}

}  // namespace Velmora
