#pragma once

#include "analytics/signals/purchase_signals.h"
#include "engine/base/signal_bus.h"
#include "store/purchase/game_iap_service.h"
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"

namespace Velmora {

// Tells the accounts what each payment has brought, once, when it is granted: at once, much later, or after a restart.
class PurchaseAccounts : public engine::Tracked {
public:
    PurchaseAccounts(GameIapService& purchases, engine::SignalBus& signalBus);

    // One that only waits for its payment is none.
    void TellOfFailure(const StoreProduct& product, PurchaseFailureReason reason);

private:
    void OnGranting(const GrantedPurchase& bought);
    RevenueSignal RevenueOf(const StoreProduct& product) const;

    const GameIapService& m_purchases;
    engine::SignalBus& m_signalBus;
    engine::Inject<PreviewAndApplyWorldBuilderChoicesFromStoreController> m_looks;
};

}  // namespace Velmora
