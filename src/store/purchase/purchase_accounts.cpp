/*
 * Turns the purchase service's events into RevenueSignals on the signal bus. A grant becomes a
 * completed signal with its payouts, a refusal one with a reason. Both start from RevenueOf, which
 * fills in what the store product itself tells.
 */
#include "store/purchase/purchase_accounts.h"

namespace Velmora {

PurchaseAccounts::PurchaseAccounts(GameIapService& purchases, engine::SignalBus& signalBus)
    : m_purchases(purchases), m_signalBus(signalBus) {
    purchases.GrantingEvent.Add(this, &PurchaseAccounts::OnGranting);
    // Late refusals take the same path as failures that a caller reports through TellOfFailure.
    purchases.RefusedLateEvent.Add(this, &PurchaseAccounts::TellOfFailure);
}

RevenueSignal PurchaseAccounts::RevenueOf(const StoreProduct& product) const {
    // A product that the settings don't list is still reported, with an empty game identifier.
    const auto* information = m_purchases.FindProductInformation(product.id);
    return {.ProductStoreId = product.id,
            .ProductGameId = information ? information->purchaseableIdentifier : std::string(),
            .CurrencyCode = product.isoCurrencyCode,
            .Price = product.localizedPrice.ToDouble(),
            .TransactionId = product.transactionID,
            .Receipt = product.receipt};
}

void PurchaseAccounts::OnGranting(const GrantedPurchase& bought) {
    // It was paid for long ago.
    if (bought.isRestored) return;
    RevenueSignal revenue = RevenueOf(bought.product);
    revenue.Status = RevenueSignal::EndStatus::Complete;
    revenue.Payouts = bought.information.contentList;
    // Without the preview controller the signal still goes out, only without the world items.
    if (m_looks) {
        for (const auto& look : m_looks->PreviewOf(revenue.Payouts, {}).items)
            revenue.WorldItemsAdded.push_back(look.ChoiceID);
    }
    m_signalBus.Fire(revenue);
}

void PurchaseAccounts::TellOfFailure(const StoreProduct& product, PurchaseFailureReason reason) {
    if (reason == PurchaseFailureReason::ExistingPurchasePending) return;
    RevenueSignal revenue = RevenueOf(product);
    revenue.FailReason = reason;
    m_signalBus.Fire(revenue);
}

}  // namespace Velmora
