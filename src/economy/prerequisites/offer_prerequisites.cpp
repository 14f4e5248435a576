#include "economy/prerequisites/offer_prerequisites.h"

#include "progression/unlock_sources.h"

namespace Velmora {

bool SeasonPassTierRewardCollectedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* events = context.Resolve<ISeasonPassEvents>();
    return events && events->IsTierRewardCollected(InstanceID, TierIndex, CheckFreeReward);
}

}  // namespace Velmora
