/*
 * Decides two conditions from the player's stored purchases: how many were made, and how high the
 * spending value is. Both read IAPUserData through the evaluation context and compare one number
 * with a range. They differ when there is no such data: the count is then 0 and is still compared,
 * while the spending condition fails.
 */
#include "store/purchase/purchase_conditions.h"

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "core/utils/log_utils.h"
#include "economy/player/economy_models.h"
#include "economy/prerequisites/purchase_prerequisites.h"
#include "store/purchase/iap_settings_model.h"
#include "store/purchase/spending_utils.h"

namespace Velmora {

namespace {

// Empty, with a warning, when nothing of this name is sold.
std::string ProductOf(const PrerequisiteEvaluationService& context, const std::string& purchasableId) {
    const auto* provider = context.Resolve<GlobalRemoteSettingsProvider>();
    const auto settings = provider ? provider->GetDataModelCopy<IAPSettingsModel>() : nullptr;
    // Each lookup may come back empty, and all of those cases end in the same warning.
    const auto* purchasable = settings ? settings->TryGet(purchasableId) : nullptr;
    if (purchasable) return purchasable->storeIDs.IdFor(k_currentStore);
    LogUtils::WarningLog(fmt::format("PurchaseCount asks for {}, which nobody sells", purchasableId));
    return {};
}

}  // namespace

bool PurchaseCountPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    // PurchasableID wins when both names are given; IAPID is then ignored.
    const std::string product = PurchasableID.empty() ? IAPID : ProductOf(context, PurchasableID);
    // What nobody sells was never bought.
    const bool asksForAnything = PurchasableID.empty() && IAPID.empty();
    int count = 0;
    if (const IAPUserData* purchases = PurchasesOf(context)) {
        const IAPInfo* bought = purchases->IAPInfos.TryGet(product);
        if (asksForAnything) count = static_cast<int>(purchases->purchaseHistory.allTimeTotalPurchaseCount.ToDouble());
        else if (bought) count = bought->PurchaseCount;
    }
    return IsInRange(count, MinPurchases, MaxPurchases);
}

bool RealWorldSpendTierPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const IAPUserData* purchases = PurchasesOf(context);
    if (!purchases) return false;
    const auto value = SpendingUtils::TierValue(Algorithm, AlgorithmSettings, purchases->purchaseHistory);
    if (!value) LogUtils::ErrorLog(fmt::format("Given algorithm {} is not valid.", Algorithm));
    // An unknown algorithm gives -1, which lies below the default Minimum of 0. Both bounds belong
    // to the range: with 5 to 20, a value of 20 still passes.
    const auto spent = value ? static_cast<float>(value->ToDouble()) : -1.0f;
    return spent >= Minimum && spent <= Maximum;
}

}  // namespace Velmora
