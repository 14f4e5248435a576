/*
 * Turns the reason for a failed purchase into the title, text and button that the popup shows; a
 * shop that can't sell and a product that isn't available share one message.
 */
#include "store/purchase/ceremony/purchase_failed_popup.h"

namespace Velmora {

REGISTER_COMPONENT(PurchaseFailedPopup);

void PurchaseFailedPopup::Explain(PurchaseFailureReason reason) {
    switch (reason) {
        case PurchaseFailureReason::PurchasingUnavailable:
        case PurchaseFailureReason::ProductUnavailable: Populate("T[SHOP_CLOSED]", "I[SHOP_CLOSED]", "B[OK]"); break;
        case PurchaseFailureReason::ExistingPurchasePending:
            Populate("T[PURCHASE_PENDING]", "I[PURCHASE_PENDING]", "B[OK]");
            break;
        case PurchaseFailureReason::DuplicateTransaction:
            Populate("T[PURCHASE_OWNED]", "I[PURCHASE_OWNED]", "B[OK]");
            break;
        case PurchaseFailureReason::UserCancelled:
            Populate("T[PURCHASE_FAILED]", "I[PURCHASE_CANCELLED]", "B[OK]");
            break;
        case PurchaseFailureReason::PaymentDeclined:
            Populate("T[PURCHASE_FAILED]", "I[PURCHASE_DECLINED]", "B[OK]");
            break;
        // A reason without a case of its own lands here, so one that is added to the enum later
        // still gets the general message.
        default: Populate("T[PURCHASE_FAILED]", "I[PURCHASE_FAILED]", "B[OK]"); break;
    }
}

}  // namespace Velmora
