/*
 * Registers the player's saved models and keeps the dated log of what the player did, where adding
 * an entry also drops outdated ones.
 */
#include "economy/player/player_models.h"

#include <algorithm>

#include "core/persistence/serialization/saved_models.h"
#include "core/utils/log_utils.h"

namespace Velmora {

REGISTER_SAVED_MODEL(PlayerProfileDataModel);
REGISTER_SAVED_MODEL(OnboardingModel);
REGISTER_SAVED_MODEL(PlayerBehaviourDataModel, SavedAs::Trace);

void PlayerBehaviourDataModel::AddTransaction(DateTime time, const std::string& type, const std::string& data) {
    const auto isKept = [oldest = time - k_kept](const auto& entry) { return entry.first >= oldest; };
    // Cuts off the front up to the first entry that is at most 90 days old, so it counts on the
    // oldest standing first. When all are older, all go.
    m_transactions.erase(m_transactions.begin(), std::ranges::find_if(m_transactions, isKept));
    for (int i = 0; i < k_maxFindSlotLoopTime; ++i, time += std::chrono::seconds(1)) {
        // With 12:00:00 and 12:00:01 taken, an entry for 12:00:00 lands on 12:00:02. After 100
        // taken times it is dropped and only logged.
        if (m_transactions.emplace(time, TransactionDataModel{type, data}).second) return;
    }
    LogUtils::ErrorLog(fmt::format("[PlayerBehaviour] Couldn't find a slot for {} - {} after {} iterations",
                                   time.ToText(), type, k_maxFindSlotLoopTime));
}

std::vector<std::pair<DateTime, TransactionDataModel>> PlayerBehaviourDataModel::GetTransactionsByType(
    const std::string& type) const {
    std::vector<std::pair<DateTime, TransactionDataModel>> found;
    for (const auto& [time, transaction] : m_transactions) {
        if (transaction.Type == type) found.emplace_back(time, transaction);
    }
    return found;
}

}  // namespace Velmora
