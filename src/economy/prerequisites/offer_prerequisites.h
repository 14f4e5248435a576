#pragma once

#include <string>

#include "progression/prerequisite.h"

// What the player buys in an offer, or earns in a live event.

namespace Velmora {

// Stands where buying an offer would unlock something: what was bought is owned, and other conditions ask for that. So
// this one is never met, and only leads the player to the offer.
struct SpecialOfferIsPurchasedPrerequisite
    : PrerequisiteOf<SpecialOfferIsPurchasedPrerequisite, PrerequisiteType::SpecialOfferIsPurchased> {
    std::string OfferID;

    bool IsMet(const PrerequisiteEvaluationService&) override { return false; }
    DESCRIBE(SpecialOfferIsPurchasedPrerequisite, (), OfferID)
};

struct SeasonPassTierRewardCollectedPrerequisite
    : PrerequisiteOf<SeasonPassTierRewardCollectedPrerequisite, PrerequisiteType::SeasonPassTierRewardCollected> {
    std::string InstanceID;
    int TierIndex = 0;
    bool CheckFreeReward = false;  // instead of the premium one

    bool IsMet(const PrerequisiteEvaluationService& context) override;
    DESCRIBE(SeasonPassTierRewardCollectedPrerequisite, (), InstanceID, TierIndex, CheckFreeReward)
};

}  // namespace Velmora
