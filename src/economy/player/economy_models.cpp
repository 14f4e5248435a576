/*
 * Registers the economy's saved models and keeps their books: spending by day, purchase counters
 * that are made when first asked for, and times as Unix seconds.
 */
#include "economy/player/economy_models.h"

#include <algorithm>

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(IAPUserData);
REGISTER_SAVED_MODEL(PlayerLivesStatusModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(EnergyStatusModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(DailyRewardDataModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(RewardAdDataModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(UnlimitedInventoryTrackerDataModel, SavedAs::Trace);

void PurchaseHistory::AddPurchase(Decimal amount) {
    const DateTime now = DateTime::Now();
    // Only a later date opens a new day. If the clock was set back, the purchase joins the last
    // day, which keeps the list in order.
    if (purchases.empty() || now.Date() > purchases.back().date.Date()) purchases.push_back({{}, now});
    allTimeTotalSpend += amount;
    allTimeTotalPurchaseCount += 1;
    purchases.back().purchaseCosts.push_back(amount);
}

void PurchaseHistory::ClampHistoryDays(PurchaseHistory& history) {
    // AddPurchase doesn't call this, so the list grows until someone does. One call turns 11 days
    // into 10, but 12 only into 11.
    if (history.purchases.size() > k_maximumDays) history.purchases.erase(history.purchases.begin());
}

IAPInfo& IAPUserData::GetOrCreateIAPInfo(const std::string& productId) {
    IAPInfo* known = IAPInfos.TryGet(productId);
    return known ? *known : IAPInfos.Add(IAPInfo{productId});
}

PurchasableDataInstance& IAPUserData::GetOrCreatePurchasableDataInstance(const std::string& purchasableId,
                                                                         const std::string& instanceId) {
    auto& purchasables = InstancedPurchasableDataList;
    auto purchasable = std::ranges::find(purchasables, purchasableId, &InstancedPurchasableData::Identifier);
    // Inserting at the end appends and yields a valid iterator. The reference returned below
    // points into a vector, so it must not be kept across a call that may add an instance.
    if (purchasable == purchasables.end()) purchasable = purchasables.insert(purchasable, {purchasableId});
    auto& instances = purchasable->PurchasableInstances;
    auto instance = std::ranges::find(instances, instanceId, &PurchasableDataInstance::InstanceID);
    if (instance == instances.end()) instance = instances.insert(instance, {.InstanceID = instanceId});
    return *instance;
}

void IAPUserData::IncrementPurchaseCount(const std::string& purchasableId, const std::string& instanceId) {
    PurchasableDataInstance& instance = GetOrCreatePurchasableDataInstance(purchasableId, instanceId);
    // Both counters rise together, but ResetIndividualPurchaseCount clears only the individual
    // one.
    ++instance.GlobalPurchases;
    ++instance.IndividualPurchases;
}

std::int64_t ResourceStatusModel::ToUnixSeconds(DateTime utc) {
    // Rounds down before 1970 too: half a second before it gives -1, where a plain cast would give
    // 0.
    return std::chrono::floor<std::chrono::seconds>(utc - DateTime(1970, 1, 1)).count();
}

DateTime ResourceStatusModel::FromUnixSeconds(std::int64_t seconds) {
    return DateTime(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc) + std::chrono::seconds(seconds);
}

}  // namespace Velmora
