#pragma once

#include <optional>
#include <string_view>

#include "economy/player/economy_models.h"
#include "store/purchase/store_settings_model.h"

namespace Velmora {

// Turns what a player has spent into one value in dollars, by which the shop and conditions choose. Of the days that
// are kept, the oldest count: the value follows a player slowly.
class SpendingUtils {
public:
    // "Highest", "Average" or "Hybrid": the last purchase if it was the highest, else the average. None for other
    // names.
    static std::optional<Decimal> TierValue(std::string_view algorithm, const AlgorithmSettings& settings,
                                            const PurchaseHistory& history);
};

}  // namespace Velmora
