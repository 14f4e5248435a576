#pragma once

#include "core/popups/popup_manager.h"
#include "engine/base/signal_bus.h"
#include "store/purchase/game_iap_service.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// Lies over everything while the platform looks for what the player has bought before.
class RestorePurchaseLoadingPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/RestorePurchaseLoading";
    DESCRIBE(RestorePurchaseLoadingPopup, (AbstractPopupController))
};

// Tells whether that worked.
class RestorePurchaseCompletePopup : public GenericPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/RestorePurchaseComplete";

    void Setup(bool wasSuccessful) {
        Populate("T[RESTORE_PURCHASES]", wasSuccessful ? "I[PURCHASES_RESTORED]" : "I[PURCHASES_NOT_RESTORED]",
                 "B[OK]");
    }
    DESCRIBE(RestorePurchaseCompletePopup, (GenericPopup))
};

// Brings back what the player has bought for good, on another device or before he installed the game anew. Then fires
// PurchasesRestoredSignal, for whoever still offers it.
class RestorePurchasesController : public engine::Tracked {
public:
    RestorePurchasesController(GameIapService& purchases, engine::SignalBus& signalBus)
        : m_purchases(purchases), m_signalBus(signalBus) {}

    void RequestRestorePurchases(PopupManager& popups);

private:
    void RestoreProducts();
    void OnRestored(bool wasSuccessful);

    GameIapService& m_purchases;
    engine::SignalBus& m_signalBus;
    engine::Ref<RestorePurchaseLoadingPopup> m_loading;  // while it is open
};

}  // namespace Velmora
