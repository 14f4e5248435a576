/*
 * These conditions judge what the player holds and what was recently used up, each ending in a
 * number that is tested against an optional lower and upper bound. The inventory conditions read
 * quantities from the current player. The two conditions over a span of days get their records
 * from RecentTransactions, which filters the noted behaviour by kind and age; one counts them, the
 * other adds up the numbers in their text.
 */
#include "economy/prerequisites/player_prerequisites.h"

#include <charconv>

#include "core/utils/log_utils.h"
#include "economy/player/player.h"
#include "economy/player/player_behaviour_listener.h"
#include "economy/player/player_models.h"

namespace Velmora {

namespace {

// What was noted about each deed of one kind over the last days.
std::vector<std::string> RecentTransactions(const PrerequisiteEvaluationService& context, const char* type, int days) {
    // Stays empty when the behaviour data or the clock is missing, so the callers judge a count or
    // sum of zero instead of failing outright.
    std::vector<std::string> recent;
    const auto* models = context.Resolve<GameDataModelProvider>();
    const auto* clock = context.Resolve<ServerSyncedTimeService>();
    const auto* behaviour = models ? models->TryGetForCurrentPlayer<PlayerBehaviourDataModel>() : nullptr;
    if (!behaviour || !clock) return recent;
    for (const auto& [time, transaction] : behaviour->GetTransactionsByType(type)) {
        // The cast drops the started day: a deed 47 hours old has age 1 and still passes with days
        // = 1, one 48 hours old has age 2 and does not.
        const auto age = std::chrono::duration_cast<std::chrono::days>(clock->UtcNow() - time);
        if (age.count() <= days) recent.push_back(transaction.Data);
    }
    return recent;
}

}  // namespace

bool ItemTypeInInventoryCountPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    auto* players = context.Resolve<PlayerProvider>();
    const auto quantity = players ? players->Player().Inventory().TryGetItemQuantity(ItemID) : std::nullopt;
    // An item held zero times is tested against the bounds; only an unknown quantity skips them
    // and leaves the condition unmet.
    if (quantity) return IsInRange(*quantity, MinCount, MaxCount);
    LogUtils::WarningLog(fmt::format("Couldn't get inventory item quantity for {}; returning false", ItemID));
    return false;
}

bool TotalBoostInInventoryCountPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    auto* players = context.Resolve<PlayerProvider>();
    int total = 0;
    for (const std::string_view boost : ItemBankTypes::k_limitedBoostTypes) {
        // A boost the inventory has no quantity for adds nothing, so one unknown type does not
        // spoil the total.
        if (players) total += players->Player().Inventory().TryGetItemQuantity(std::string(boost)).value_or(0);
    }
    return IsInRange(total, MinCount, MaxCount);
}

bool BoostUsedInDaysPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    int count = 0;
    for (const std::string& boost :
         RecentTransactions(context, PlayerBehaviourListener::k_onBoostUsed, TimePeriodInDays)) {
        // An empty BoostID lets uses of different boosts count together.
        if (BoostID.empty() || boost == BoostID) ++count;
    }
    return IsInRange(count, MinimumBoostsUsed, MaximumBoostsUsed);
}

bool CoinsSpentInDaysPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    int sum = 0;
    for (const std::string& text :
         RecentTransactions(context, PlayerBehaviourListener::k_onCoinsSpent, TimePeriodInDays)) {
        int coins = 0;
        // Text that does not begin with a number, or holds one too large for an int, leaves coins
        // at 0 and so adds nothing.
        std::from_chars(text.data(), text.data() + text.size(), coins);
        if (coins > 0) sum += coins;
    }
    return IsInRange(sum, MinimumCoinsSpent, MaximumCoinsSpent);
}

}  // namespace Velmora
