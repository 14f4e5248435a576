#pragma once

#include "backend/client/game_manager_bridge.h"
#include "backend/models/social_models.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "progression/prerequisite.h"
#include "services/records/service_models.h"

namespace Velmora {

// For which accounts the player hasn't been rewarded yet. Each counts once in a progress, however often it is linked.
struct LinkRewardsDue {
    LinkRewardsDue(const GameDataModelProvider& models, const GameManagerBridge& backend);

    bool IsAny() const { return apple || facebook; }
    // The one that comes first.
    SocialNetwork Network() const { return apple ? SocialNetwork::AppleID : SocialNetwork::Facebook; }

    bool apple = false, facebook = false;
};

// The player has linked this network, and nothing was given for it yet.
class EligibleForSignInRewards
    : public PrerequisiteOf<EligibleForSignInRewards, PrerequisiteType::EligibleForSignInRewards> {
public:
    bool IsMet(const PrerequisiteEvaluationService& context) override;

private:
    SocialNetwork LinkedNetwork = SocialNetwork::Facebook;
    DESCRIBE(EligibleForSignInRewards, (), LinkedNetwork)
};

}  // namespace Velmora
