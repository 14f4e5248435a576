#pragma once

#include <optional>
#include <string>

#include "progression/prerequisite.h"
#include "store/purchase/store_settings_model.h"

namespace Velmora {

// How often the player has bought one thing for real money, or anything at all. A purchasable of the settings may be
// named instead of the store's product.
struct PurchaseCountPrerequisite : PrerequisiteOf<PurchaseCountPrerequisite, PrerequisiteType::PurchaseCount> {
    std::string PurchasableID;
    std::string IAPID;
    std::optional<int> MinPurchases;
    std::optional<int> MaxPurchases;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(PurchaseCountPrerequisite, (), PurchasableID, IAPID, MinPurchases, MaxPurchases)
};

// How much the player spends, as one of SpendingUtils' algorithms weighs it. Without bounds it asks for nothing spent.
struct RealWorldSpendTierPrerequisite
    : PrerequisiteOf<RealWorldSpendTierPrerequisite, PrerequisiteType::RealWorldSpendTier> {
    std::string Algorithm;
    Velmora::AlgorithmSettings AlgorithmSettings;
    float Minimum = 0;
    float Maximum = 0;

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(RealWorldSpendTierPrerequisite, (), Algorithm, AlgorithmSettings, Minimum, Maximum)
};

}  // namespace Velmora
