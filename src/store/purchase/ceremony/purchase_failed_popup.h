#pragma once

#include "core/purchasing/store_product.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// Tells the player why he has not got what he wanted to buy, and what became of his money.
class PurchaseFailedPopup : public GenericPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/StoreFront/PurchaseFailedPopup";

    void Explain(PurchaseFailureReason reason);
    DESCRIBE(PurchaseFailedPopup, (GenericPopup))
};

}  // namespace Velmora
