/*
 * Gives three kinds of scene a door to the shop, and the shop's own scene its purchase ceremony
 * and an input service. The door is bound where the shop is opened from, the rest where it is
 * shown.
 */
#include "core/input/input_service.h"
#include "engine/scene/scene.h"
#include "store/front/store_scene_launch_helper.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"

namespace Velmora {

namespace {

void BindShopDoor(engine::Container& container) { container.Single<StoreSceneLaunchHelper>().As<IShopDoor>(); }
REGISTER_INSTALLER(WorldBuilder, BindShopDoor);
REGISTER_INSTALLER(MatchGame, BindShopDoor);
REGISTER_INSTALLER(HiddenObject, BindShopDoor);

REGISTER_INSTALLER(StoreFront, BindPurchaseCeremony);
// What lies below hears nothing while the shop is open.
void BindShopInput(engine::Container& container) { container.Single<InputService>(); }
REGISTER_INSTALLER(StoreFront, BindShopInput);

}  // namespace

}  // namespace Velmora
