/*
 * Works out which linked accounts are still unrewarded, by setting the backend's links against the
 * flags in the player's SocialLoginModel. The prerequisite asks the same for its one network.
 */
#include "services/accounts/reward/link_rewards_due.h"

namespace Velmora {

LinkRewardsDue::LinkRewardsDue(const GameDataModelProvider& models, const GameManagerBridge& backend) {
    const auto* given = models.TryGetForCurrentPlayer<SocialLoginModel>();
    // A player without the model has claimed nothing yet.
    apple = backend.IsAppleIDLinked() && !(given && given->HasAlreadyLinkedWithApple);
    facebook = backend.IsFacebookLinked() && !(given && given->HasAlreadyLinkedWithFacebook);
}

bool EligibleForSignInRewards::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* models = context.Resolve<GameDataModelProvider>();
    const auto* backend = context.Resolve<GameManagerBridge>();
    if (!models || !backend) return false;
    const LinkRewardsDue due(*models, *backend);
    return LinkedNetwork == SocialNetwork::AppleID ? due.apple : due.facebook;
}

}  // namespace Velmora
