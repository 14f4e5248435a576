/*
 * Computes the spending value from the purchase history. FocusedPurchases picks the costs that
 * count, within the limits that the settings give for an algorithm's name; the three algorithms
 * then reduce them to one number. With nothing to count, the value is zero.
 */
#include "store/purchase/spending_utils.h"

#include <algorithm>

namespace Velmora {

namespace {

std::vector<Decimal> FocusedPurchases(std::string_view algorithm, const AlgorithmSettings& settings,
                                      const PurchaseHistory& history) {
    const AlgorithmSettingsModel* focus = settings.Find(algorithm);
    std::vector<Decimal> focused;
    if (!focus) return focused;
    const int days = std::min(focus->focusedNumberOfDays, static_cast<int>(history.purchases.size()));
    // Index 0 is the oldest day. Of the oldest days within the limit, the newest is taken first.
    for (int day = days - 1; day >= 0; --day) {
        const auto& costs = history.purchases[day].purchaseCosts;
        const int missing = focus->focusedNumberOfPurchases - static_cast<int>(focused.size());
        // With a limit of 4 purchases and days that hold 2, 1 and 3 costs from the oldest on, this
        // takes 3, then 1, then 0. The lower bound of 0 also guards against a negative limit.
        const int taken = std::clamp(missing, 0, static_cast<int>(costs.size()));
        focused.insert(focused.end(), costs.begin(), costs.begin() + taken);
    }
    return focused;
}

Decimal Highest(std::string_view algorithm, const AlgorithmSettings& settings, const PurchaseHistory& history) {
    const auto purchases = FocusedPurchases(algorithm, settings, history);
    // Never below zero, even if all costs were negative.
    return purchases.empty() ? Decimal() : std::max(Decimal(), std::ranges::max(purchases));
}

Decimal Average(const AlgorithmSettings& settings, const PurchaseHistory& history) {
    const auto purchases = FocusedPurchases("Average", settings, history);
    Decimal sum;
    for (const Decimal cost : purchases) sum += cost;
    return purchases.empty() ? Decimal() : sum / Decimal(static_cast<int>(purchases.size()));
}

Decimal Hybrid(const AlgorithmSettings& settings, const PurchaseHistory& history) {
    if (history.purchases.empty() || history.purchases.back().purchaseCosts.empty()) return Average(settings, history);
    const Decimal latest = history.purchases.back().purchaseCosts.back();
    // The highest is sought within the limits set for "Hybrid", but the average uses those set for
    // "Average". If all costs count, 2, 4, 9 gives 9, while 2, 9, 4 gives the average, 5.
    return latest == Highest("Hybrid", settings, history) ? latest : Average(settings, history);
}

}  // namespace

std::optional<Decimal> SpendingUtils::TierValue(std::string_view algorithm, const AlgorithmSettings& settings,
                                                const PurchaseHistory& history) {
    if (algorithm == "Highest") return Highest(algorithm, settings, history);
    if (algorithm == "Average") return Average(settings, history);
    if (algorithm == "Hybrid") return Hybrid(settings, history);
    return std::nullopt;
}

}  // namespace Velmora
