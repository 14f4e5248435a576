#include "economy/prerequisites/offer_prerequisites.h"

#include "economy/unlockables/unlockable_service.h"
#include "progression/parameter_provider.h"
#include "progression/unlock_sources.h"

namespace Velmora {

bool SeasonPassTierRewardCollectedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    // A look is owned for good; its season may be over, and other tiers may have come before this one.
    const auto* parameters = context.Resolve<ParameterProvider>();
    const std::string* choice = parameters ? parameters->TryGetStringParameter(ParameterProvider::k_choiceID) : nullptr;
    const auto* unlockables = choice ? context.Resolve<UnlockableService>() : nullptr;
    if (unlockables) return unlockables->IsOwned("WorldBuilder.Collections.*.*." + *choice);
    const auto* events = context.Resolve<ISeasonPassEvents>();
    return events && events->IsTierRewardCollected(InstanceID, TierIndex, CheckFreeReward);
}

}  // namespace Velmora
