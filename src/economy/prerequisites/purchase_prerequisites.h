#pragma once

#include <optional>
#include <string>

#include "core/utils/decimal.h"
#include "progression/prerequisite.h"

// What the player spent of his own money.

namespace Velmora {

struct IAPUserData;

// None for a player without any.
const IAPUserData* PurchasesOf(const PrerequisiteEvaluationService& context);

struct PurchaserPrerequisite : PrerequisiteOf<PurchaserPrerequisite, PrerequisiteType::Purchaser> {
    bool isPurchaser = false;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(PurchaserPrerequisite, (), isPurchaser)
};

// How often the player bought one instance of an offer. The upper bound itself is too often: "at most once" asks for 1.
struct IndividualInstancePurchaseCountPrerequisite
    : PrerequisiteOf<IndividualInstancePurchaseCountPrerequisite, PrerequisiteType::IndividualInstancePurchaseCount> {
    std::string PurchasableID;
    std::string InstanceID;
    std::optional<int> MinPurchases;
    std::optional<int> MaxPurchases;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(IndividualInstancePurchaseCountPrerequisite, (), PurchasableID, InstanceID, MinPurchases, MaxPurchases)
};

// Whole days since the last purchase. Whoever never bought anything bought it an eternity ago.
struct DaysSinceLastPurchasePrerequisite
    : PrerequisiteOf<DaysSinceLastPurchasePrerequisite, PrerequisiteType::DaysSinceLastPurchase> {
    std::optional<int> MinDays;
    std::optional<int> MaxDays;
    bool MustHavePurchased = false;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(DaysSinceLastPurchasePrerequisite, (), MinDays, MaxDays, MustHavePurchased)
};

// The money spent over the last days.
struct RealWorldCurrencyInDaysPrerequisite
    : PrerequisiteOf<RealWorldCurrencyInDaysPrerequisite, PrerequisiteType::RealWorldCurrencySpentInDays> {
    int TimePeriodInDays = 0;
    std::optional<int> MinimumCurrencySpent;
    std::optional<int> MaximumCurrencySpent;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(RealWorldCurrencyInDaysPrerequisite, (), TimePeriodInDays, MinimumCurrencySpent, MaximumCurrencySpent)
};

// The money spent in all, and for each purchase.
struct TotalIAPSpendPrerequisite : PrerequisiteOf<TotalIAPSpendPrerequisite, PrerequisiteType::TotalIAPSpend> {
    std::optional<Decimal> Minimum;
    std::optional<Decimal> Maximum;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(TotalIAPSpendPrerequisite, (), Minimum, Maximum)
};
struct AverageIAPSpendPrerequisite : PrerequisiteOf<AverageIAPSpendPrerequisite, PrerequisiteType::AverageIAPSpend> {
    std::optional<Decimal> Minimum;
    std::optional<Decimal> Maximum;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(AverageIAPSpendPrerequisite, (), Minimum, Maximum)
};

}  // namespace Velmora
