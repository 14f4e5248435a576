#include "economy/economy_bindings.h"

#include "economy/player/player_behaviour_listener.h"
#include "economy/player/unlimited_inventory_items_processor.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "economy/rewards/general_reward_handler.h"
#include "economy/unlockables/unlockable_service.h"

namespace Velmora {

void BindEconomy(engine::Container& container) {
    container.Single<ServerSyncedTimeService>();
    container.Single<ItemManagerProvider>();
    container.Single<UnlimitedInventoryPauseTracker>();
    container.Single<UnlimitedInventoryItemsProcessor>();
    container.Single<UnlockableLibraryLoader>();
    container.Single<UnlockableDataManager>();
    container.Single<UnlockableService>();
    container.Single<UnlockableAchievabilityService>();
    container.Single<PlayerProvider>().As<IPlayerProvider>();
    container.Single<PlayerLivesController>().AtStart();
    container.Single<EnergyController>().AtStart();
    container.Single<PlayerBehaviourListener>().AtStart();
}

}  // namespace Velmora
