#pragma once

#include <optional>
#include <string>

#include "progression/prerequisite.h"

// What the player has, and what he used up lately.

namespace Velmora {

struct ItemTypeInInventoryCountPrerequisite
    : PrerequisiteOf<ItemTypeInInventoryCountPrerequisite, PrerequisiteType::ItemTypeInInventoryCount> {
    std::string ItemID;
    std::optional<int> MaxCount;
    std::optional<int> MinCount;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(ItemTypeInInventoryCountPrerequisite, (), ItemID, MaxCount, MinCount)
};

// All boosts together; those that are unlimited for a time don't count.
struct TotalBoostInInventoryCountPrerequisite
    : PrerequisiteOf<TotalBoostInInventoryCountPrerequisite, PrerequisiteType::TotalBoostInInventoryCount> {
    std::optional<int> MaxCount;
    std::optional<int> MinCount;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TotalBoostInInventoryCountPrerequisite, (), MaxCount, MinCount)
};

// How often one boost, or any, was used. The last 24 hours count as day 0.
struct BoostUsedInDaysPrerequisite : PrerequisiteOf<BoostUsedInDaysPrerequisite, PrerequisiteType::BoostUsedInDays> {
    std::string BoostID;
    int TimePeriodInDays = 0;
    std::optional<int> MinimumBoostsUsed;
    std::optional<int> MaximumBoostsUsed;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(BoostUsedInDaysPrerequisite, (), BoostID, TimePeriodInDays, MinimumBoostsUsed, MaximumBoostsUsed)
};

struct CoinsSpentInDaysPrerequisite : PrerequisiteOf<CoinsSpentInDaysPrerequisite, PrerequisiteType::CoinsSpentInDays> {
    int TimePeriodInDays = 0;
    std::optional<int> MinimumCoinsSpent;
    std::optional<int> MaximumCoinsSpent;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(CoinsSpentInDaysPrerequisite, (), TimePeriodInDays, MinimumCoinsSpent, MaximumCoinsSpent)
};

}  // namespace Velmora
