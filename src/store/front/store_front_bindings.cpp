#include "engine/scene/scene.h"
#include "store/front/store_scene_launch_helper.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "store/purchase/practice/practice_shop.h"

namespace Velmora {

namespace {

void BindShopDoor(engine::Container& container) {
    if (container.Get<PracticeShop>().settings.isReachable) container.Single<StoreSceneLaunchHelper>().As<IShopDoor>();
}
REGISTER_INSTALLER(WorldBuilder, BindShopDoor);
REGISTER_INSTALLER(MatchGame, BindShopDoor);
REGISTER_INSTALLER(HiddenObject, BindShopDoor);

REGISTER_INSTALLER(StoreFront, BindPurchaseCeremony);

}  // namespace

}  // namespace Velmora
