/*
 * Keeps what was paid ahead in the save until the thing has come or the price goes back. TryPay
 * records the price under the thing, Redeem drops the record, and Refund returns the goods first.
 * Paying and refunding each hold a JointWrite, so that inventory and record are written together.
 */
#include "economy/player/advance_payments.h"

#include "core/persistence/serialization/saved_models.h"
#include "core/utils/log_utils.h"
#include "economy/player/player.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

REGISTER_SAVED_MODEL(AdvancePaymentsModel);

bool AdvancePayments::TryPay(const std::string& thing, const std::vector<ItemInformation>& price, bool fireViewEvents) {
    const engine::JointWrite together;
    if (!m_playerProvider.Player().Inventory().TryExchange(price, {}, fireViewEvents)) return false;
    auto& paid = m_dataModels.GetOrRegisterForCurrentPlayer<AdvancePaymentsModel>().Prices[thing];
    // Appended, not replaced: after paying 5 and then 3 for the same thing, one Refund returns
    // both.
    paid.insert(paid.end(), price.begin(), price.end());
    Save();
    return true;
}

void AdvancePayments::Redeem(const std::string& thing) {
    if (m_dataModels.GetOrRegisterForCurrentPlayer<AdvancePaymentsModel>().Prices.erase(thing) > 0) Save();
}

void AdvancePayments::Refund(const std::string& thing) {
    auto& prices = m_dataModels.GetOrRegisterForCurrentPlayer<AdvancePaymentsModel>().Prices;
    const auto* paid = prices.Find(thing);
    if (!paid) return;
    const engine::JointWrite together;
    // On failure the record stays, so a later refund can try again.
    if (!m_playerProvider.Player().Inventory().TryExchange({}, *paid))
        return LogUtils::ErrorLog(fmt::format("The price of {}, which never came, could not be given back", thing));
    prices.erase(thing);
    Save();
}

void AdvancePayments::RefundAll() {
    // A copy, because Refund erases from the live map during the loop.
    const auto prices = m_dataModels.GetOrRegisterForCurrentPlayer<AdvancePaymentsModel>().Prices;
    for (const auto& [thing, paid] : prices) Refund(thing);
}

void AdvancePayments::Save() { m_dataModels.RequestWriteProgressSaveDataToExternal("Advance Payments"); }

}  // namespace Velmora
