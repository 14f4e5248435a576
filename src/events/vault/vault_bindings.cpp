/*
 * Installs the vault objects in three scopes: tiers and controller for the whole project, popup
 * steps and coin counting for the home world, payment for levels. The latter two take the
 * controller by reference, so the project has to provide it to them.
 */
#include "engine/scene/scene.h"
#include "events/vault/vault_bonus_payer.h"
#include "events/vault/vault_event_ui_action.h"
#include "events/vault/vault_state_prerequisite.h"
#include "progression/prerequisite_provider.h"

namespace Velmora {

namespace {

void BindVaults(engine::Container& container) {
    container.Single<VaultTierManager>();
    container.Single<VaultEventController>().AtStart();
    container.Get<PrerequisiteProvider>().Add<VaultStatePrerequisite>();
}
REGISTER_INSTALLER(Project, BindVaults);

void BindVaultsAtHome(engine::Container& container) { container.Single<VaultEventUIAction>().AtStart(); }
REGISTER_INSTALLER(WorldBuilder, BindVaultsAtHome);

void BindVaultsInLevels(engine::Container& container) { container.Single<VaultBonusPayer>().AtStart(); }
REGISTER_INSTALLER(MatchGame, BindVaultsInLevels);

}  // namespace

}  // namespace Velmora
