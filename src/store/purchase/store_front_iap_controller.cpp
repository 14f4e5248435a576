/*
 * Leads one purchase from the tap to its end. Each way out puts waiting shop items back to idle
 * and raises OnPurchaseEnded; failures raise OnPurchaseError after that. Purchases that are turned
 * away before they reach the service end without OnPurchaseInitiated.
 */
#include "store/purchase/store_front_iap_controller.h"

#include "core/utils/log_utils.h"

namespace Velmora {

bool StoreFrontIAPController::InitiatePurchase(const std::string& productId) {
    if (m_purchases.IsPurchaseOrRestoreInProgress()) {
        LogUtils::WarningLog(fmt::format("{} can't be bought while another purchase is under way", productId));
        OnPurchaseCancelled(productId);
        return false;
    }
    if (!m_purchases.IsInitialized()) {
        OnPurchaseFailed({.id = productId}, PurchaseFailureReason::PurchasingUnavailable);
        return true;
    }
    OnPurchaseInitiated.Raise();
    // The answer may come after the scene and this controller are gone; the callbacks then do
    // nothing.
    const engine::Ref self(this);
    const bool hasBegun = m_purchases.PurchaseProduct(
        productId,
        [self](const StoreProduct& product) {
            if (self) self->OnPurchaseComplete(product);
        },
        [self](const StoreProduct& product, PurchaseFailureReason reason) {
            if (self) self->OnPurchaseFailed(product, reason);
        });
    // The purchase didn't begin, so its end is raised here.
    if (!hasBegun) OnPurchaseFailed({.id = productId}, PurchaseFailureReason::ProductUnavailable);
    return true;
}

void StoreFrontIAPController::OnPurchaseComplete(const StoreProduct& product) {
    // Releases all waiting items, whichever product was bought. The map is emptied first, so a
    // callback may register an item again without disturbing the loop.
    for (const auto& [id, returnToIdle] : std::exchange(m_pendingItems, {})) returnToIdle();
    OnPurchaseEnded.Raise(PurchaseEndStatus::Complete, &product);
}

void StoreFrontIAPController::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
    OnPurchaseCancelled(product.id);
    OnPurchaseError.Raise(product, reason);
}

void StoreFrontIAPController::OnPurchaseCancelled(const std::string& productId) {
    // Taken out before it is called, for the same reason. A product without a waiting item still
    // raises the end.
    if (const auto item = m_pendingItems.extract(productId)) item.mapped()();
    OnPurchaseEnded.Raise(PurchaseEndStatus::Cancelled, nullptr);
}

}  // namespace Velmora
