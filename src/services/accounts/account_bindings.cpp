/*
 * Registers the account services in two groups: the sign-in SDK, the linking flow and a
 * prerequisite for rewards go in with the whole project, the controller that gives the rewards
 * only with WorldBuilder.
 */
#include "backend/transport/connectivity_service.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/utils/startup_work.h"
#include "engine/base/signal_bus.h"
#include "engine/scene/scene.h"
#include "progression/prerequisite_provider.h"
#include "services/accounts/linking/social_linking_flow.h"
#include "services/accounts/reward/social_log_in_reward_controller.h"
#include "services/accounts/sign_in/practice_sign_in.h"

namespace Velmora {

namespace {

void BindAccounts(engine::Container& container) {
    // A real network's library takes its place here.
    container.Single<PracticeSignIn>().As<IFacebookSdk>();
    container.Single<SocialLinkingFlow>();
    container.Get<PrerequisiteProvider>().Add<EligibleForSignInRewards>();
}
REGISTER_INSTALLER(Project, BindAccounts);

// Where this installer hasn't run, the controller has to be looked up with Find and may be
// missing, as AccountButton expects.
void BindAccountsAtHome(engine::Container& container) { container.Single<SocialLogInRewardController>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindAccountsAtHome);

}  // namespace

}  // namespace Velmora
