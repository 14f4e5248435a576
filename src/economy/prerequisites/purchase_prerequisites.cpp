/*
 * These conditions judge the current player's record of real-money purchases, which they all fetch
 * through PurchasesOf. From it they take the purchaser flag, the count for one offer instance, the
 * time of the last purchase, the daily costs or the all-time totals, and compare that with
 * optional bounds. A missing record does not mean the same everywhere: some conditions are then
 * unmet, others go on as if nothing had been bought.
 */
#include "economy/prerequisites/purchase_prerequisites.h"

#include <algorithm>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/player/economy_models.h"

namespace Velmora {

const IAPUserData* PurchasesOf(const PrerequisiteEvaluationService& context) {
    const auto* models = context.Resolve<GameDataModelProvider>();
    return models ? models->TryGetForCurrentPlayer<IAPUserData>() : nullptr;
}

bool PurchaserPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const IAPUserData* purchases = PurchasesOf(context);
    // Without a record this is unmet even when isPurchaser is false.
    return purchases && purchases->Purchaser == isPurchaser;
}

bool IndividualInstancePurchaseCountPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    int count = 0;
    if (const IAPUserData* purchases = PurchasesOf(context)) {
        for (const auto& offer : purchases->InstancedPurchasableDataList) {
            if (offer.Identifier != PurchasableID) continue;
            for (const auto& instance : offer.PurchasableInstances) {
                if (instance.InstanceID == InstanceID) count = instance.IndividualPurchases;
            }
        }
    }
    // Met from MinPurchases up to, but not including, MaxPurchases: with 1 and 3, one or two
    // purchases pass. An offer or instance that isn't found counts as 0, which passes when no
    // minimum is set.
    return count >= MinPurchases.value_or(0) && !(MaxPurchases && count >= *MaxPurchases);
}

bool DaysSinceLastPurchasePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    if (!clock) return false;
    const IAPUserData* purchases = PurchasesOf(context);
    const bool hasPurchased = purchases && purchases->Purchaser;
    // An endless wait satisfies any MinDays but no MaxDays, so a set MaxDays fails here, and
    // LastPurchased is not read.
    if (!hasPurchased) return !MustHavePurchased && !MaxDays;
    const auto days = std::chrono::duration_cast<std::chrono::days>(clock->UtcNow() - purchases->LastPurchased);
    return IsInRange(static_cast<int>(days.count()), MinDays, MaxDays);
}

bool RealWorldCurrencyInDaysPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    const IAPUserData* purchases = PurchasesOf(context);
    if (!clock) return false;
    Decimal total;
    // Today is one of the days: with TimePeriodInDays = 7 the span starts six days ago, and 0 or
    // less is treated as 1, today alone.
    if (purchases) {
        // Each entry stands for a day by the player's own clock.
        const DateTime first = clock->LocalTimeNow().Date() - std::chrono::days(std::max(TimePeriodInDays, 1) - 1);
        for (const auto& day : purchases->purchaseHistory.purchases) {
            if (day.date.Date() < first) continue;
            for (const Decimal cost : day.purchaseCosts) total += cost;
        }
    }
    // Both bounds are inclusive, unlike the maximum of the instance count: with 5 and 10, totals
    // of exactly 5 and exactly 10 pass.
    return !(MinimumCurrencySpent && total < Decimal(*MinimumCurrencySpent)) &&
           !(MaximumCurrencySpent && total > Decimal(*MaximumCurrencySpent));
}

bool TotalIAPSpendPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const IAPUserData* purchases = PurchasesOf(context);
    return purchases && IsInRange(purchases->purchaseHistory.allTimeTotalSpend, Minimum, Maximum);
}

bool AverageIAPSpendPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const IAPUserData* purchases = PurchasesOf(context);
    if (!purchases) return false;
    const auto& history = purchases->purchaseHistory;
    // Avoids dividing by zero: no purchases give an average of 0, which is still tested against
    // the bounds. A spend of 30 over 4 purchases gives 7.5.
    const Decimal average = history.allTimeTotalPurchaseCount > Decimal(0)
                                ? history.allTimeTotalSpend / history.allTimeTotalPurchaseCount
                                : Decimal(0);
    return IsInRange(average, Minimum, Maximum);
}

}  // namespace Velmora
