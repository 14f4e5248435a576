/*
 * Runs a restore from the request to its result. The loading popup opens first, the end of its
 * intro starts the restore, and OnRestored replaces it with a popup that tells the outcome.
 */
#include "store/purchase/restore/restore_purchases_controller.h"

#include "analytics/signals/purchase_signals.h"

namespace Velmora {

REGISTER_COMPONENT(RestorePurchaseLoadingPopup);
REGISTER_COMPONENT(RestorePurchaseCompletePopup);

void RestorePurchasesController::RequestRestorePurchases(PopupManager& popups) {
    if (m_loading) return;  // two fingers have asked
    m_loading = popups.Push<RestorePurchaseLoadingPopup>([this](RestorePurchaseLoadingPopup& loading) {
        loading.OnIntroFinished.Add(this, &RestorePurchasesController::RestoreProducts);
    });
}

void RestorePurchasesController::RestoreProducts() {
    const auto end = [this](bool wasSuccessful) { OnRestored(wasSuccessful); };
    // If the restore doesn't begin, the end is reported here, or the loading popup would stay
    // open.
    if (!m_purchases.RestoreProducts([end] { end(true); }, [end] { end(false); })) end(false);
}

void RestorePurchasesController::OnRestored(bool wasSuccessful) {
    // Fired before the popup is looked at, so listeners hear of it even when the popup is gone.
    if (wasSuccessful) m_signalBus.Fire(PurchasesRestoredSignal{});
    if (!m_loading) return;
    PopupManager& popups = *m_loading->manager;
    // Another finger may have opened something over it.
    const bool isInFront = popups.CurrentPopup() == &*m_loading;
    auto* complete = popups.Make<RestorePurchaseCompletePopup>();
    if (complete) complete->Setup(wasSuccessful);
    // Swaps only when the loading popup is in front, as the swap would otherwise hit another
    // popup. In the other case the result is queued.
    if (complete && isInFront) return popups.SwapCurrentPopup(*complete);
    m_loading->Dismiss();
    if (complete) popups.EnqueuePopup(*complete);
}

}  // namespace Velmora
