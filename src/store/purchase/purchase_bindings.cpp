/*
 * Registers the purchase services with the project's container, and puts the start of purchase
 * processing into the startup work. Binding comes first; EnableIAPProcessing runs later as a named
 * step and fetches the services from the same container.
 */
#include "core/utils/startup_work.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/scene/scene.h"
#include "progression/prerequisite_provider.h"
#include "store/purchase/practice/practice_shop.h"
#include "store/purchase/price_point_extrapolator.h"
#include "store/purchase/product_information_provider.h"
#include "store/purchase/purchase_accounts.h"
#include "store/purchase/purchase_conditions.h"
#include "store/purchase/restore/restore_purchases_controller.h"

namespace Velmora {

namespace {

void EnableIAPProcessing(engine::Container& container) {
    engine::Log::Info("Enabling IAP Processing...");
    // Without it nobody can tell what a purchase unlocks.
    container.Get<UnlockableDataManager>().Initialize();
    // Fills the service's product list before the pending purchases are confirmed below, as a
    // grant carries the product's information and contents.
    container.Get<KZRIAPProductInformationProvider>().Initialize();
    auto& purchases = container.Get<GameIapService>();
    // Set before the pending purchases are taken up, so that they are no longer processed as
    // pending.
    purchases.ProcessPurchaseAsPending = false;
    purchases.ConfirmPendingPurchasesManually();
    engine::Log::Info("IAP Processing Enabled");
}

void AddPrerequisites(PrerequisiteProvider& provider) {
    provider.Add<PurchaseCountPrerequisite, RealWorldSpendTierPrerequisite>();
}

void BindPurchases(engine::Container& container) {
    // A real platform's shop takes its place here.
    container.Single<PracticeShop>().As<IPurchasePlatform>();
    container.Single<StoreService>();
    container.Single<GameIapService>().AtStart();
    // Its constructor subscribes to the purchase service's events, so it has to exist before the
    // first purchase is granted.
    container.Single<PurchaseAccounts>().AtStart();
    container.Single<KZRIAPProductInformationProvider>();
    container.Single<KZRIAPPricePointExtrapolator>();
    container.Single<RestorePurchasesController>();
    AddPrerequisites(container.Get<PrerequisiteProvider>());
    // The step holds the container by reference, so the container must outlive the startup work.
    container.Get<StartupWork>().CallAt("EnableIAPProcessing", [&container] { EnableIAPProcessing(container); });
}
REGISTER_INSTALLER(Project, BindPurchases);

}  // namespace

}  // namespace Velmora
