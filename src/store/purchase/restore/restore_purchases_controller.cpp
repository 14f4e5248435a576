#include "store/purchase/restore/restore_purchases_controller.h"

#include "analytics/signals/purchase_signals.h"

namespace Velmora {

REGISTER_COMPONENT(RestorePurchaseLoadingPopup);
REGISTER_COMPONENT(RestorePurchaseCompletePopup);

void RestorePurchasesController::RequestRestorePurchases(PopupManager& popups) {
    popups.Push<RestorePurchaseLoadingPopup>([this](RestorePurchaseLoadingPopup& loading) {
        loading.OnIntroFinished.Add(this, [this, &loading] { RestoreProducts(loading); });
    });
}

void RestorePurchasesController::RestoreProducts(RestorePurchaseLoadingPopup& loading) {
    const auto end = [this, shown = engine::Ref(&loading)](bool wasSuccessful) { OnRestored(shown, wasSuccessful); };
    if (!m_purchases.RestoreProducts([end] { end(true); }, [end] { end(false); })) end(false);
}

void RestorePurchasesController::OnRestored(RestorePurchaseLoadingPopup* loading, bool wasSuccessful) {
    if (wasSuccessful) m_signalBus.Fire(PurchasesRestoredSignal{});
    if (!loading || !loading->manager) return;
    if (auto* complete = loading->manager->Make<RestorePurchaseCompletePopup>()) {
        complete->Setup(wasSuccessful);
        loading->manager->SwapCurrentPopup(*complete);
    } else {
        loading->Dismiss();
    }
}

}  // namespace Velmora
